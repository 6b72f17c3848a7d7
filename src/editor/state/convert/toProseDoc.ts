import type { Node } from "prosemirror-model";
import type { BlockContent, Document } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { schema } from "../../schema/schema";
import { rememberBlocks, rememberDocument } from "./blockOrigins";
import {
  joinWithPageBreaks,
  paragraphHasPageBreak,
  splitAtPageBreaks,
  withAttrs,
} from "./pageBreaks";
import { convertModelParagraph, inheritedFormatting } from "./paragraphToNode";
import { type BreakType, type BreakTypes, breakTypesOf } from "./sectionBreaks";
import { resolverOf, type StyleResolver } from "./styleResolver";
import { convertModelTable } from "./tableToNode";
import { convertTextBox, extractTextBoxesFromParagraph } from "./textBoxToNode";

type ConversionOptions = Readonly<{ styles?: StyleDefinitions | undefined }>;

/** The editing document of a document's body. */
export const toProseDoc = (document: Document, { styles }: ConversionOptions = {}): Node =>
  convertBlocks(document.package.document.content, styles, {
    splitsPages: true,
    breakTypes: breakTypesOf(document),
  });

/** The editing document of a header or footer, in which page breaks mean nothing. */
export const headerFooterToProseDoc = (
  blocks: readonly BlockContent[],
  { styles }: ConversionOptions = {},
): Node => convertBlocks(blocks, styles, { splitsPages: false, breakTypes: new Map() });

export const createEmptyDoc = (): Node =>
  schema.nodes.doc.create(null, schema.nodes.paragraph.create());

function convertBlocks(
  blocks: readonly BlockContent[],
  styles: StyleDefinitions | undefined,
  { splitsPages, breakTypes }: Readonly<{ splitsPages: boolean; breakTypes: BreakTypes }>,
): Node {
  if (blocks.length === 0) return rememberDocument(createEmptyDoc(), blocks);
  const resolver = styles && resolverOf(styles);
  const lastEnds = lastCommentEnds(blocks);
  const openComments = new Set<number>();
  const nodes = rememberBlocks(
    blocks.map((block, index) => {
      if (block.type === "table") return { block, nodes: [convertModelTable(block, resolver)] };
      const isSplit = splitsPages && paragraphHasPageBreak(block);
      const nodes = isSplit
        ? joinWithPageBreaks(
            splitAtPageBreaks(block).map((part) => convertPart(part, resolver, openComments)),
          )
        : convertPart(block, resolver, openComments);
      for (const id of openComments) {
        // A range that never ends would mark the rest of the book.
        if ((lastEnds.get(id) ?? 0) <= index) openComments.delete(id);
      }
      return {
        block,
        nodes: withBreakType(nodes, breakTypes.get(block)),
        inherited: inheritedFormatting(block, resolver),
      };
    }),
  );
  return rememberDocument(schema.nodes.doc.create(null, nodes), blocks);
}

/** The last block in which the range of each comment ends. */
function lastCommentEnds(blocks: readonly BlockContent[]): ReadonlyMap<number, number> {
  const ends = new Map<number, number>();
  for (const [index, block] of blocks.entries()) {
    if (block.type !== "paragraph") continue;
    for (const item of block.content) if (item.type === "commentRangeEnd") ends.set(item.id, index);
  }
  return ends;
}

/** A paragraph's node with its text boxes behind it. */
const convertPart = (
  paragraph: Paragraph,
  resolver: StyleResolver | undefined,
  openComments: Set<number>,
): [Node, ...Node[]] => [
  convertModelParagraph(paragraph, resolver, undefined, openComments),
  ...extractTextBoxesFromParagraph(paragraph).map((box) => convertTextBox(box, resolver)),
];

const withBreakType = (nodes: readonly Node[], type: BreakType | undefined) =>
  type
    ? nodes.map((node) =>
        node.attrs.sectionProperties ? withAttrs(node, { sectionBreakType: type }) : node,
      )
    : nodes;
