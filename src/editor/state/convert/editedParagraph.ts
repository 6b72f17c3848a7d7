import type { Node, NodeType } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import { formattingEquals } from "../../../model/formattingEquals";
import { isCommentRangeMarker, type Paragraph } from "../../../model/paragraph";
import { rememberSources } from "../../../model/source";
import { type Strand, takeApart } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import type { ParagraphOrigin, PlacedNode } from "./blockFamilies";
import { measure, type SourceStrand } from "./compareContent";
import type { Conversion } from "./conversion";
import { isTextBox } from "./drawingToNode";
import { numberAsInDocument, withoutListIndents } from "./editorLists";
import { commentIdOf, inlineNodesOf } from "./inlineNodes";
import { contentOf } from "./nodeToParagraph";
import { createPageBreakParagraph, isPageBreak } from "./pageBreaks";
import { paragraphAttrsToFormatting } from "./paragraphFormatting";
import { sectionOf } from "./sectionBreaks";
import type { ParagraphContext } from "./updateStrand";
import { weaveContent } from "./weaveContent";

type PlacedParagraph = Readonly<{ block: Paragraph; index: number }>;

/**
 * What the author has made of a paragraph: several when he divided it, one with page breaks inside
 * when it had them before. `joined` are the paragraphs behind it that are gone; some of their text
 * may stand here now. The block of a copy stands elsewhere too.
 */
export function convertEditedParagraph(
  origin: ParagraphOrigin,
  joined: readonly ParagraphOrigin[],
  nodes: readonly PlacedNode[],
  conversion: Conversion,
  isCopy = false,
): PlacedParagraph[] {
  const { resolver } = conversion;
  const loaded = attrsOf(origin.nodes);
  const formattingOf = (attrs: ParagraphAttrs) =>
    numberAsInDocument(
      paragraphAttrsToFormatting(attrs, resolver, loaded),
      attrs,
      conversion.lists,
    );
  const groups = groupByParagraph(nodes, (a, b) =>
    formattingEquals(formattingOf(a), formattingOf(b)),
  );
  const sources = [origin, ...joined];
  const after = groups.map((group) => contentNodes(group.nodes));
  const isGone = (comment: Readonly<{ id: number; isWhole: boolean }>) =>
    !hasComment(after.flat(), comment.id) &&
    (comment.isWhole || !conversion.isCommentShown(comment.id));
  const contents = weaveContent(
    {
      source: divide(
        sources.map((source) => strandsOf(source, isGone, isCopy)),
        PARAGRAPH_END,
      ),
      before: divide(
        sources.map((source) => contentNodes(source.nodes)),
        null,
      ),
      after: divide(after, null),
    },
    groups.map((group): ParagraphContext => {
      const styleId = attrsOf(group.nodes)?.styleId;
      const inherited =
        styleId === loaded?.styleId
          ? origin.inherited
          : resolver?.resolveParagraphStyle(styleId).runFormatting;
      return { isMove: conversion.isMove, resolver, inherited };
    }),
  );

  const known = sources.flatMap((source) => source.block.content);
  const isKnown = ({ id }: Readonly<{ id: number }>) =>
    known.some((item) => item.type === "bookmarkStart" && item.id === id);
  const blocks = sources.map((source) => source.block);
  return groups.map((group, place) => {
    const attrs = attrsOf(group.nodes);
    if (!attrs) return { index: group.index, block: createPageBreakParagraph() };
    const { block } = origin;
    const bookmarks = attrs.bookmarks?.filter((bookmark) => !isKnown(bookmark)) ?? [];
    const formatting = formattingOf(attrs);
    const paragraph: Paragraph = {
      type: "paragraph",
      formatting,
      content: contentOf(contents[place] ?? [], bookmarks, conversion),
      sectionProperties: sectionOf(attrsOf(group.nodes.toReversed()) ?? attrs),
      listRendering: attrs.listMarker === loaded?.listMarker ? block.listRendering : undefined,
    };
    // Only one takes the place of the old paragraph, with the ids that must be unique.
    if (place > 0 || isCopy) {
      // Its formatting is a record of its own, since that tells paragraphs apart.
      const ownFormatting = withoutListIndents(formatting, conversion.lists);
      const own = { ...paragraph, formatting: ownFormatting && { ...ownFormatting } };
      return { index: group.index, block: rememberSources(definedFields<Paragraph>(own), blocks) };
    }
    const { paraId, textId } = attrs;
    const ids = { paraId: paraId || undefined, textId: textId || undefined };
    return {
      index: group.index,
      block: rememberSources(updateRecord(block, { ...paragraph, ...ids }), blocks),
    };
  });
}

const attrsOf = (nodes: readonly Node[]): ParagraphAttrs | undefined => {
  const node = nodes.find(({ type }) => type === schema.nodes.paragraph);
  return node && paragraphAttrs(node);
};

type NodeGroup = { index: number; nodes: Node[] };

/** Joins what stands on both sides of a page break, as in the file, unless it is formatted apart. */
function groupByParagraph(
  nodes: readonly PlacedNode[],
  isFormattedAlike: (a: ParagraphAttrs, b: ParagraphAttrs) => boolean,
): NodeGroup[] {
  const groups: NodeGroup[] = [];
  for (const [place, { node, index }] of nodes.entries()) {
    const previous = nodes[place - 1];
    const group = groups.at(-1);
    const [before, after] = [attrsOf(group?.nodes ?? []), attrsOf([node])];
    const isBesideBreak = [previous?.node, node].some(
      (one) => one?.type === schema.nodes.pageBreak,
    );
    const continues =
      previous?.index === index - 1 &&
      isBesideBreak &&
      (!before || !after || isFormattedAlike(before, after));
    if (group && continues) group.nodes.push(node);
    else groups.push({ index, nodes: [node] });
  }
  return groups;
}

const PARAGRAPH_END: SourceStrand = { strand: null, length: 1 };

const divide = <Item, End>(lists: readonly (readonly Item[])[], end: End): (Item | End)[] =>
  lists.flatMap((list, index): readonly (Item | End)[] => (index > 0 ? [end, ...list] : list));

/** Inline nodes and page breaks; text boxes are paragraphs of their own. */
const contentNodes = (nodes: readonly Node[]): Node[] =>
  nodes.flatMap((node) => {
    if (node.type === schema.nodes.paragraph) return inlineNodesOf(node);
    return node.type === schema.nodes.pageBreak ? node : [];
  });

const hasComment = (nodes: readonly Node[], id: number) =>
  nodes.some((node) => commentIdOf(node) === id);

/**
 * The content as read, but for what belongs to text boxes or to comments that are gone, and in a
 * copy for what must stand only once. `isWhole` says that a comment begins and ends here.
 */
function strandsOf(
  { block, nodes, inherited }: ParagraphOrigin,
  isGone: (comment: Readonly<{ id: number; isWhole: boolean }>) => boolean,
  isCopy: boolean,
): SourceStrand[] {
  const shown = contentNodes(nodes);
  const holds = (type: NodeType) => nodes.some((node) => node.type === type);
  const [hasBreaks, hasBoxes] = [holds(schema.nodes.pageBreak), holds(schema.nodes.textBox)];
  const strands = takeApart(block.content).filter((strand) => {
    if (strand.run) {
      return !(hasBoxes && strand.part.type === "shape" && isTextBox(strand.part.shape));
    }
    const { item } = strand;
    if (isCopy) return !("id" in item);
    if (!isCommentRangeMarker(item)) return true;
    const { id } = item;
    const ends = block.content.filter(
      (one) => "id" in one && one.id === id && one.type.startsWith("comment"),
    );
    return !hasComment(shown, id) || !isGone({ id, isWhole: ends.length > 1 });
  });

  let isBehindBreak = false;
  return strands.map((strand) => {
    const isBreak = hasBreaks && isOwnPageBreak(strand);
    // Breaks in a row are one node.
    const length = isBreak ? Number(!isBehindBreak) : measure(strand);
    if (length > 0) isBehindBreak = isBreak;
    return { strand, length, inherited };
  });
}

const isOwnPageBreak = (strand: Strand) =>
  strand.run !== undefined && !strand.link && !strand.change && isPageBreak(strand.part);
