import type { Node } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import type { BlockContent, Document } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import { pauseIfDue } from "../../../model/pauseIfDue";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { addArrivingText } from "../../schema/base/arrivingText";
import { schema } from "../../schema/schema";
import { type ConvertedBlock, rememberBlocks, untouchedDocs } from "./blockOrigins";
import {
  joinWithPageBreaks,
  joinWithSectionBreak,
  paragraphHasPageBreak,
  splitAtPageBreaks,
  withAttrs,
} from "./pageBreaks";
import { convertModelParagraph, inheritedFormatting, prepareParagraph } from "./paragraphToNode";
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

/** To be called before a document is converted, where the page must not be held up. */
export async function prepareText({ package: { document, styles } }: Document): Promise<void> {
  for (const block of document.content) {
    if (block.type === "paragraph") await prepareParagraph(block, styles && resolverOf(styles));
  }
}

/**
 * Converts what follows the beginning of a text, in steps between which the author can write. The
 * function that comes back puts it behind the text as it is by then.
 */
export async function convertRest(
  rest: Document,
  { styles }: ConversionOptions = {},
): Promise<(state: EditorState) => Transaction> {
  const { content } = rest.package.document;
  const convert = createBlockConverter(content, styles, {
    splitsPages: true,
    breakTypes: breakTypesOf(rest),
  });
  const converted: ConvertedBlock[] = [];
  for (const [index, block] of content.entries()) {
    if (block.type === "paragraph") await prepareParagraph(block, styles && resolverOf(styles));
    converted.push(convert(block, index));
    const pause = pauseIfDue();
    if (pause) await pause;
  }
  return (state) => addArrivingText(state, rememberBlocks(converted, state.doc));
}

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
  pages: PageOptions,
): Node {
  const nodes = rememberBlocks(blocks.map(createBlockConverter(blocks, styles, pages)));
  const doc = nodes.length > 0 ? schema.nodes.doc.create(null, nodes) : createEmptyDoc();
  untouchedDocs.set(doc, blocks);
  return doc;
}

type PageOptions = Readonly<{ splitsPages: boolean; breakTypes: BreakTypes }>;

/** To be called with all of the blocks, in order. */
function createBlockConverter(
  blocks: readonly BlockContent[],
  styles: StyleDefinitions | undefined,
  { splitsPages, breakTypes }: PageOptions,
): (block: BlockContent, index: number) => ConvertedBlock {
  const resolver = styles && resolverOf(styles);
  const lastEnds = lastCommentEnds(blocks);
  const openComments = new Set<number>();
  return (block, index) => {
    if (block.type === "table") return { block, nodes: [convertModelTable(block, resolver)] };
    const isSplit = splitsPages && paragraphHasPageBreak(block);
    const nodes = isSplit
      ? joinWithPageBreaks(
          splitAtPageBreaks(block).map((part) => convertPart(part, resolver, openComments)),
          block,
        )
      : convertPart(block, resolver, openComments);
    for (const id of openComments) {
      // A range that never ends would mark the rest of the book.
      if ((lastEnds.get(id) ?? 0) <= index) openComments.delete(id);
    }
    return {
      block,
      nodes: joinWithSectionBreak(withBreakType(nodes, breakTypes.get(block))),
      inherited: inheritedFormatting(block, resolver),
    };
  };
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
