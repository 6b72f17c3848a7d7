/*
 * Turns the edited nodes of one paragraph back into paragraphs of the model. The nodes are first
 * grouped into the paragraphs they will form. Then the content as read, the nodes as they were and
 * the nodes as they are now go to `weaveContent` as three lists, which gives each group its
 * content. The first group carries on the old record unless it is a copy or has no paragraph node;
 * the others become new records.
 */
import type { Node, NodeType } from "prosemirror-model";
import { definedFields } from "../../model/definedFields";
import { formattingEquals } from "../../model/formattingEquals";
import type { Paragraph } from "../../model/paragraph";
import { type ParagraphAttrs, paragraphAttrs } from "../schema/nodeAttrs";
import { schema } from "../schema/schema";
import { paragraphAttrsToFormatting } from "./attrsToFormatting";
import type { ParagraphOrigin, PlacedNode } from "./blockFamilies";
import { measure, type SourceStrand } from "./compareContent";
import type { Conversion } from "./conversion";
import { createPageBreakParagraph } from "./createRuns";
import { isTextBox } from "./drawingToNode";
import { numberAsInDocument } from "./editorLists";
import { commentIdOf, inlineNodesOf } from "./inlineNodes";
import { contentOf } from "./nodeToParagraph";
import { isPageBreak } from "./pageBreaks";
import { sectionOf } from "./sectionBreaks";
import { type Strand, takeApart } from "./strands";
import { updateRecord } from "./updateRecord";
import type { ParagraphContext } from "./updateStrand";
import { weaveContent } from "./weaveContent";

export type PlacedParagraph = Readonly<{ block: Paragraph; index: number }>;

/**
 * What the author has made of a paragraph: several when he divided it, one with page breaks inside
 * when it had them before. `joined` are the paragraphs behind it that are gone; some of their text
 * may stand here now. A copy of a paragraph that stands elsewhere too gets no ids that must be unique.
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
  // Serves both to compare neighbours for grouping and to write the result, so two paragraphs are
  // joined by the same formatting that would be saved.
  const formattingOf = (attrs: ParagraphAttrs) =>
    numberAsInDocument(
      paragraphAttrsToFormatting(attrs, resolver, loaded),
      attrs,
      conversion.lists,
    );
  const groups = groupByParagraph(nodes, (a, b) =>
    formattingEquals(formattingOf(a), formattingOf(b)),
  );
  // `source` and `before` are both built from this list, so their paragraphs stand in the same
  // order.
  const sources = [origin, ...joined];
  const contents = weaveContent(
    {
      source: divide(
        sources.map((source) => strandsOf(source, conversion, isCopy)),
        PARAGRAPH_END,
      ),
      before: divide(
        sources.map((source) => contentNodes(source.nodes)),
        null,
      ),
      after: divide(
        groups.map((group) => contentNodes(group.nodes)),
        null,
      ),
    },
    groups.map((group): ParagraphContext => {
      const styleId = attrsOf(group.nodes)?.styleId;
      // With the style unchanged, what the origin inherited still holds; another style is resolved
      // anew.
      const inherited =
        styleId === loaded?.styleId
          ? origin.inherited
          : resolver?.resolveParagraphStyle(styleId).runFormatting;
      return { counts: conversion, resolver, inherited };
    }),
  );

  const { block } = origin;
  // Bookmarks that start in one of the source paragraphs are already in their content; only the
  // others are handed to `contentOf`.
  const known = sources.flatMap((source) => source.block.content);
  return groups.map((group, place) => {
    const attrs = attrsOf(group.nodes);
    // A group without a paragraph node has no attributes to read, so its woven content is not
    // used.
    if (!attrs) return { index: group.index, block: createPageBreakParagraph() };
    const bookmarks = attrs.bookmarks?.filter(
      ({ id }) => !known.some((item) => item.type === "bookmarkStart" && item.id === id),
    );
    const formatting = formattingOf(attrs);
    // In a group joined across page breaks the section is taken from the last paragraph node, the
    // other attributes from the first. The old list rendering is kept only while the marker is the
    // same.
    const paragraph: Paragraph = {
      type: "paragraph",
      formatting,
      content: contentOf(contents[place] ?? [], bookmarks ?? [], conversion),
      sectionProperties: sectionOf(attrsOf(group.nodes.toReversed()) ?? attrs),
      listRendering: attrs.listMarker === loaded?.listMarker ? block.listRendering : undefined,
    };
    // Only one result may carry on the record and its ids. Later parts of a divided paragraph, and
    // copies, are built without `paraId` and `textId`.
    const isSuccessor = place === 0 && !isCopy;
    return {
      index: group.index,
      block: isSuccessor
        ? updateRecord(block, {
            ...paragraph,
            paraId: attrs.paraId || undefined,
            textId: attrs.textId || undefined,
          })
        : definedFields<Paragraph>({ ...paragraph, formatting: formatting && { ...formatting } }),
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
  // Paragraph, page break, paragraph with indexes 4, 5, 6 become one group with index 4 if both
  // paragraphs are formatted alike. If not, the second one opens a group with index 6.
  const groups: NodeGroup[] = [];
  for (const [place, { node, index }] of nodes.entries()) {
    const previous = nodes[place - 1];
    const group = groups.at(-1);
    const [before, after] = [attrsOf(group?.nodes ?? []), attrsOf([node])];
    const isBesideBreak = [previous?.node, node].some(
      (one) => one?.type === schema.nodes.pageBreak,
    );
    // A gap in the indexes means that something else stands between, so the group ends there. Two
    // paragraphs without a break between them stay apart too. Formatting counts only once both
    // sides have a paragraph.
    const continues =
      previous?.index === index - 1 &&
      isBesideBreak &&
      (!before || !after || isFormattedAlike(before, after));
    if (group && continues) group.nodes.push(node);
    else groups.push({ index, nodes: [node] });
  }
  return groups;
}

/**
 * Has length 1 because it answers to the single null that `divide` puts between paragraphs in the
 * list of nodes.
 */
const PARAGRAPH_END: SourceStrand = { strand: null, length: 1 };

/**
 * Puts `end` between the lists, not after the last: [a, b] and [c] give a, b, end, c.
 */
const divide = <Item>(lists: readonly (readonly Item[])[], end: Item): Item[] =>
  lists.flatMap((list, index) => (index > 0 ? [end, ...list] : list));

/** Inline nodes and page breaks; text boxes are paragraphs of their own. */
const contentNodes = (nodes: readonly Node[]): (Node | null)[] =>
  nodes.flatMap((node) => {
    if (node.type === schema.nodes.paragraph) return inlineNodesOf(node);
    return node.type === schema.nodes.pageBreak ? node : [];
  });

/** The content as read, but for what belongs to deleted comments, to text boxes or to a copy. */
function strandsOf(
  { block, nodes, inherited }: ParagraphOrigin,
  conversion: Conversion,
  isCopy: boolean,
): SourceStrand[] {
  // A comment that was not shown before cannot have been deleted in the editor, so its range stays
  // in the content.
  const shownBefore = new Set(contentNodes(nodes).map((node) => node && commentIdOf(node)));
  const isGone = (commentId: number) =>
    shownBefore.has(commentId) && !conversion.isCommentShown?.(commentId);
  const holds = (type: NodeType) => nodes.some((node) => node.type === type);
  // Breaks and text boxes get special treatment only if the origin has them as nodes of their own;
  // otherwise they stay ordinary content.
  const [hasBreaks, hasBoxes] = [holds(schema.nodes.pageBreak), holds(schema.nodes.textBox)];

  // Carried from one strand to the next, so the strands must be measured in their order.
  let isBehindBreak = false;
  return takeApart(block.content)
    .filter((strand) => {
      if (strand.run)
        return !(hasBoxes && strand.part.type === "shape" && isTextBox(strand.part.shape));
      const { item } = strand;
      if (item.type === "commentRangeStart" || item.type === "commentRangeEnd") {
        return !isCopy && !isGone(item.id);
      }
      // A copy loses each item outside the runs that has an id.
      return !isCopy || !("id" in item);
    })
    .map((strand) => {
      const isBreak = hasBreaks && isOwnPageBreak(strand);
      // Breaks in a row are one node.
      const length = isBreak ? Number(!isBehindBreak) : measure(strand);
      // Strands of length 0 do not end a row of breaks. Break, break, text of length 3, break
      // measure 1, 0, 3, 1.
      if (length > 0) isBehindBreak = isBreak;
      return { strand, length, inherited };
    });
}

/**
 * A break inside a link or a change does not count as a node of its own.
 */
const isOwnPageBreak = (strand: Strand) =>
  strand.run !== undefined && !strand.link && !strand.change && isPageBreak(strand.part);
