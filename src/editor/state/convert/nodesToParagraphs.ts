import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import { formattingEquals } from "../../../model/formattingEquals";
import {
  isCommentRangeMarker,
  type Paragraph,
  type ParagraphContent,
} from "../../../model/paragraph";
import { withSources } from "../../../model/source";
import { putTogether, type Strand, takeApart } from "../../../model/strands";
import { updateRecord } from "../../../model/updateRecord";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import type { BlockFamily, FamilyNode } from "./blockFamilies";
import type { ParagraphOrigin } from "./blockOrigins";
import { insertCommentRanges } from "./commentRanges";
import { type PresentParagraph, type SourceStrand, showStrands } from "./compareContent";
import type { Conversion } from "./conversion";
import { isTextBox } from "./drawingToNode";
import { numberAsInDocument, withoutListIndents } from "./editorLists";
import { commentIdOf, inlineNodesOf } from "./inlineNodes";
import { createPageBreakParagraph } from "./pageBreaks";
import { paragraphAttrsToFormatting } from "./paragraphFormatting";
import { sectionOf } from "./sectionBreaks";
import { weaveContent } from "./weaveContent";

type ParagraphOfFamily = Readonly<{ offset: number; block: Paragraph }>;

/** Paragraphs and page breaks of a family; `origins` are the paragraphs that they came of. */
type TextFamily = Pick<BlockFamily, "nodes" | "isCopy"> &
  Readonly<{ origins: readonly ParagraphOrigin[] }>;

/**
 * What the author has written, or made of some paragraphs: several when he divided one, one with page
 * breaks inside when it had them before.
 */
export function convertParagraphs(
  { origins, nodes, isCopy }: TextFamily,
  conversion: Conversion,
): ParagraphOfFamily[] {
  const { resolver, lists, isRepeatedId } = conversion;
  const [origin] = origins;
  const loaded = origin && attrsOf(origin.nodes);
  const formattingOf = (attrs: ParagraphAttrs) =>
    numberAsInDocument(paragraphAttrsToFormatting(attrs, resolver, loaded), attrs, lists);
  const groups = groupByParagraph(nodes, (a, b) =>
    formattingEquals(formattingOf(a), formattingOf(b)),
  );
  const present = groups.map(({ offset, nodes: group }) => {
    const attrs = attrsOf(group);
    const isStyledAsRead = origin && attrs?.styleId === loaded?.styleId;
    const inherited = isStyledAsRead
      ? origin.inherited
      : resolver?.resolveParagraphStyle(attrs?.styleId).runFormatting;
    const section = sectionOf(attrsOf(group.toReversed()));
    return { ...conversion, inherited, nodes: contentNodes(group), offset, attrs, section };
  });
  const contents = weaveContents(origins, present, conversion, isCopy);
  const sources = origins.map(({ block }) => block);
  return present.map(({ offset, attrs, section, ...text }, index): ParagraphOfFamily => {
    if (!attrs) return { offset, block: createPageBreakParagraph() };
    // Only one takes the place of the old paragraph, with the ids that must be unique.
    const isFirst = index === 0 && !isCopy;
    const replaced = isFirst ? origin?.block : undefined;
    const hasIds = isFirst && (replaced || !isRepeatedId(attrs.paraId));
    // What the next text would look like only counts as long as there is none.
    const isNewText = !origin && text.nodes.length > 0 && !attrs._originalFormatting;
    const formatting = formattingOf(
      isNewText ? { ...attrs, defaultTextFormatting: text.inherited ?? null } : attrs,
    );
    const paragraph: Paragraph = {
      type: "paragraph",
      paraId: (hasIds && attrs.paraId) || undefined,
      textId: (hasIds && attrs.textId) || undefined,
      formatting: replaced ? formatting : withoutListIndents(formatting, lists),
      content: withNewBookmarks(contents[index] ?? [], attrs, sources),
      sectionProperties: section,
      listRendering:
        attrs.listMarker === loaded?.listMarker ? origin?.block.listRendering : undefined,
    };
    const block = replaced ? updateRecord(replaced, paragraph) : definedFields(paragraph);
    return { offset, block: withSources(block, sources) };
  });
}

/** What each of the paragraphs holds now. */
function weaveContents(
  origins: readonly ParagraphOrigin[],
  present: readonly PresentParagraph[],
  conversion: Conversion,
  isCopy: boolean,
): ParagraphContent[][] {
  const shown = origins.flatMap((source) => contentNodes(source.nodes));
  const source = strandsOf(origins, present, conversion, isCopy);
  return weaveContent(source, shown, present).map((strands) => {
    const newComments = strands.flatMap(({ commentId }) => commentId ?? []);
    for (const id of newComments) conversion.changedComments.add(id);
    return putTogether(insertCommentRanges(strands));
  });
}

const attrsOf = (nodes: readonly Node[]): ParagraphAttrs | undefined => {
  const node = nodes.find(({ type }) => type === schema.nodes.paragraph);
  return node && paragraphAttrs(node);
};

type NodeGroup = { offset: number; nodes: Node[] };

/** Joins what stands on both sides of a page break, as in the file, unless it is formatted apart. */
function groupByParagraph(
  nodes: readonly FamilyNode[],
  isFormattedAlike: (a: ParagraphAttrs, b: ParagraphAttrs) => boolean,
): NodeGroup[] {
  const groups: NodeGroup[] = [];
  for (const [place, { node, offset }] of nodes.entries()) {
    const previous = nodes[place - 1];
    const group = groups.at(-1);
    const [before, after] = [attrsOf(group?.nodes ?? []), attrsOf([node])];
    const breaks = [previous?.node, node].filter((one) => one?.type === schema.nodes.pageBreak);
    const continues =
      previous?.offset === offset - 1 &&
      breaks.length === 1 &&
      (!before || !after || isFormattedAlike(before, after));
    if (group && continues) group.nodes.push(node);
    else groups.push({ offset, nodes: [node] });
  }
  return groups;
}

/** With those bookmarks around it that the paragraph did not have when it was read. */
function withNewBookmarks(
  content: readonly ParagraphContent[],
  { bookmarks }: ParagraphAttrs,
  sources: readonly Paragraph[],
): readonly ParagraphContent[] {
  const isKnown = (id: number) =>
    sources.some((source) =>
      source.content.some((item) => item.type === "bookmarkStart" && item.id === id),
    );
  const added = bookmarks?.filter(({ id }) => !isKnown(id)) ?? [];
  return [
    ...added.map(({ id, name }) => ({ type: "bookmarkStart", id, name }) as const),
    ...content,
    ...added.map(({ id }) => ({ type: "bookmarkEnd", id }) as const),
  ];
}

/** Inline nodes and page breaks; text boxes are paragraphs of their own. */
const contentNodes = (nodes: readonly Node[]): Node[] =>
  nodes.flatMap((node) => {
    if (node.type === schema.nodes.paragraph) return inlineNodesOf(node);
    return node.type === schema.nodes.pageBreak ? node : [];
  });

const hasComment = (nodes: readonly Node[], id: number) =>
  nodes.some((node) => commentIdOf(node) === id);

/**
 * The content as read, but for what belongs to text boxes or to comments that are gone, and in a copy for
 * what must stand only once.
 */
const strandsOf = (
  origins: readonly ParagraphOrigin[],
  present: readonly PresentParagraph[],
  { isCommentShown }: Conversion,
  isCopy: boolean,
): SourceStrand[] =>
  origins.flatMap(({ block, nodes, inherited }) => {
    const shown = contentNodes(nodes);
    const hasBoxes = nodes.some(({ type }) => type === schema.nodes.textBox);
    const isGone = (id: number) => {
      const isHere = present.some((paragraph) => hasComment(paragraph.nodes, id));
      const ends = block.content.filter((item) => isCommentRangeMarker(item) && item.id === id);
      return hasComment(shown, id) && !isHere && (ends.length > 1 || !isCommentShown(id));
    };
    const isLeftOut = ({ run, thing }: Strand) => {
      if (thing.type === "shape") return hasBoxes && isTextBox(thing.shape);
      if (isCopy) return !run && "id" in thing;
      return isCommentRangeMarker(thing) && isGone(thing.id);
    };
    const strands = takeApart(block.content).filter((strand) => !isLeftOut(strand));
    return showStrands(strands, shown, inherited);
  });
