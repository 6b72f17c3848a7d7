/*
 * Writes edited paragraphs back with as much as possible of the records they were read from. The
 * nodes are first grouped into paragraphs, then the old content is matched with the nodes it was
 * shown as and merged with what each group holds now, and last each group gets its record. The
 * first group takes the place of the first old paragraph unless it is a copy; others are new
 * records. Comments found in the merged content are added to the conversion's shared set of
 * changed ones.
 */
import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import { formattingEquals } from "../../../model/formattingEquals";
import { flattenContent, type Inline, nestContent } from "../../../model/inlines";
import {
  type Change,
  isCommentRangeMarker,
  type Paragraph,
  type ParagraphContent,
} from "../../../model/paragraph";
import { withSources } from "../../../model/source";
import { updateRecord } from "../../../model/updateRecord";
import { type ParagraphAttrs, paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import type { BlockEdit, PlacedNode } from "./blockEdits";
import type { ParagraphOrigin } from "./blockOrigins";
import { insertCommentRanges } from "./commentRanges";
import { type EditedParagraph, matchNodes, type SourceInline } from "./compareContent";
import type { Conversion } from "./conversion";
import type { PlacedBlock } from "./convertOnce";
import { isTextBox } from "./drawingToNode";
import { numberAsInDocument, withoutListIndents } from "./editorLists";
import { commentIdOf, inlineNodesOf } from "./inlineNodes";
import { mergeContent } from "./mergeContent";
import { followShown, shownByEnd } from "./openChanges";
import { findOpenFields } from "./openParts";
import { createPageBreakParagraph, lastBreakOf } from "./pageBreaks";
import { paragraphAttrsToFormatting } from "./paragraphFormatting";
import { mergePieces, piecesOf } from "./paragraphPieces";
import { sectionOf } from "./sectionBreaks";
import { mergeTextFormatting } from "./styleResolver";
import { settleWithEnd } from "./unseenChanges";

/**
 * What the author has written, or made of some paragraphs: several when he divided one, one with page
 * breaks inside when it had them before. Of `nodes` these are the paragraphs and page breaks.
 */
export function convertParagraphs(
  { origins, nodes, isCopy }: BlockEdit<ParagraphOrigin>,
  conversion: Conversion,
): PlacedBlock<Paragraph>[] {
  const { resolver, lists, isRepeatedId } = conversion;
  // When several paragraphs were joined, the first one is the measure for formatting, style and
  // ids. For newly written text there is none, and what follows has to work without it.
  const [origin] = origins;
  const loaded = origin && attrsOf(origin.nodes);
  const formattingOf = (attrs: ParagraphAttrs) =>
    numberAsInDocument(paragraphAttrsToFormatting(attrs, resolver, loaded), attrs, lists);
  const textFormatOfStyle = (attrs: ParagraphAttrs | undefined) =>
    resolver?.resolveParagraphStyle(attrs?.styleId).runFormatting;
  // Compares the formatting that would be written and not the attributes, so that a difference
  // without effect on the record does not divide a paragraph.
  const groups = groupByParagraph(nodes, (a, b) =>
    formattingEquals(formattingOf(a), formattingOf(b)),
  );
  const present = groups.map(({ index, nodes: group }) => {
    const attrs = attrsOf(group);
    // While the style is the one that was read, the runs are compared with what they inherited
    // then. After a change of style this is worked out anew from the style and, where the
    // conversion offers it, the text format of the table cell.
    const isStyledAsRead = origin && attrs?.styleId === loaded?.styleId;
    const inherited = isStyledAsRead
      ? origin.inherited
      : mergeTextFormatting(textFormatOfStyle(attrs), conversion.textFormatOfCell?.());
    // Of a paragraph with page breaks inside, the first part gives the formatting, but the last
    // one has the paragraph's end, and with it the section and the changes of the mark.
    const end = attrsOf(group.toReversed());
    return { ...conversion, inherited, nodes: contentNodes(group), index, attrs, end };
  });
  const merge = (some: readonly ParagraphOrigin[], paragraphs: readonly PresentParagraph[]) =>
    mergeContents(some, paragraphs, conversion, isCopy);
  const pieces = origins.flatMap(piecesOf);
  // True as soon as one old paragraph falls into several pieces: two paragraphs with five pieces
  // are merged piece by piece, two with two pieces as a whole. Copies are always merged as a
  // whole.
  const isLong = !isCopy && pieces.length > origins.length;
  const contents = isLong ? mergePieces(pieces, present, merge) : merge(origins, present);
  const sources = origins.map(({ block }) => block);
  return present.map(({ index, attrs, end, ...text }, place): PlacedBlock<Paragraph> => {
    // A group without attributes consists of a page break alone, which needs a paragraph of its
    // own to stand in.
    if (!attrs) return { index, block: createPageBreakParagraph() };
    // Only one takes the place of the old paragraph, with the ids that must be unique.
    const isFirst = place === 0 && !isCopy;
    const replaced = isFirst ? origin?.block : undefined;
    // The paragraph that replaces the old one may keep its ids even if they count as repeated. A
    // new first one keeps them only when they are not, and the rest get none.
    const hasIds = isFirst && (replaced || !isRepeatedId(attrs.paraId));
    // What the next text would look like only counts as long as there is none.
    const isNewText =
      !replaced &&
      text.nodes.length > 0 &&
      (origin ? attrs.styleId === loaded?.styleId : !attrs._originalFormatting);
    // The default text format to fall back on: that of the old paragraph when the new one was
    // split off from it, otherwise that of the style.
    const usual = origin ? loaded?.defaultTextFormatting : textFormatOfStyle(attrs);
    const formatting = formattingOf(
      isNewText ? { ...attrs, defaultTextFormatting: usual ?? null } : attrs,
    );
    // Only new paragraphs lose the indents that come from their list; a replaced one keeps its
    // formatting as computed. The list rendering is carried over only while the marker is still
    // the one that was read, since it would describe the wrong marker otherwise.
    const paragraph: Paragraph = {
      type: "paragraph",
      paraId: (hasIds && attrs.paraId) || undefined,
      textId: (hasIds && attrs.textId) || undefined,
      formatting: replaced ? formatting : withoutListIndents(formatting, lists),
      content: withNewBookmarks(contents[place] ?? [], attrs, sources),
      markChanges: changesOfEnd(end, sources),
      sectionProperties: sectionOf(end),
      listRendering:
        attrs.listMarker === loaded?.listMarker ? origin?.block.listRendering : undefined,
    };
    // Both kinds are tagged with all the paragraphs of the edit as sources, even when only the
    // first of them is replaced.
    const block = replaced ? updateRecord(replaced, paragraph) : definedFields(paragraph);
    return { index, block: withSources(block, sources) };
  });
}

/** `end` are the attributes of its last part, which has its end. */
type PresentParagraph = EditedParagraph & Readonly<{ end: ParagraphAttrs | undefined }>;

function changesOfEnd(
  end: ParagraphAttrs | undefined,
  sources: readonly Paragraph[],
): Paragraph["markChanges"] {
  // Carries a list of changes over to what the end shows now. With an empty list everything shown
  // is made new.
  const follow = (asRead: readonly Change[]) =>
    followShown(asRead, shownByEnd(end?.markChange), (type, info) => ({ type, info }));
  // Of joined paragraphs it is that of the one whose changes it shows.
  const known = sources.flatMap(({ markChanges = [] }) => {
    const open = follow(markChanges);
    // Compares objects, not contents: a source counts only if one of its own change records
    // survived. If A and B were joined and the end shows B's insertion, A yields nothing of its
    // own and B's list is taken.
    return open.some((change) => markChanges.includes(change)) ? [open] : [];
  });
  const changes = known[0] ?? follow([]);
  return changes.length > 0 ? changes : undefined;
}

/** What each of the paragraphs holds now. */
function mergeContents(
  origins: readonly ParagraphOrigin[],
  present: readonly PresentParagraph[],
  conversion: Conversion,
  isCopy: boolean,
): ParagraphContent[][] {
  // What the old nodes showed when they were read; the merge compares it with the present nodes to
  // tell what was edited.
  const shown = origins.flatMap((source) => contentNodes(source.nodes));
  const source = inlinesOf(origins, present, conversion, isCopy);
  return mergeContent(source, shown, present).map((inlines) => {
    const newComments = inlines.flatMap(({ commentId }) => commentId ?? []);
    // Has to be noted here, while the comment ids still stand on the flat inlines.
    for (const id of newComments) conversion.changedComments.add(id);
    return nestContent(insertCommentRanges(inlines));
  });
}

/**
 * Skips page breaks and takes the first paragraph among the nodes. Callers reverse the list to get
 * the last one.
 */
const attrsOf = (nodes: readonly Node[]): ParagraphAttrs | undefined => {
  const node = nodes.find(({ type }) => type === schema.nodes.paragraph);
  return node && paragraphAttrs(node);
};

/** The nodes of one paragraph, and the place of the first. */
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
    // The group is represented by its first paragraph, while the breaks are counted between direct
    // neighbours only.
    const [before, after] = [attrsOf(group?.nodes ?? []), attrsOf([node])];
    // Exactly one of the two neighbours has to be a break. Paragraph, break, paragraph at places
    // 4, 5 and 6 make one group at 4 if formatted alike, otherwise the last one stands alone. Two
    // paragraphs in a row, two breaks in a row, or a gap in the places, as a text box leaves it,
    // start a new group.
    const breaks = [previous?.node, node].filter((one) => one?.type === schema.nodes.pageBreak);
    const continues =
      previous?.index === index - 1 &&
      breaks.length === 1 &&
      (!before || !after || isFormattedAlike(before, after));
    if (group && continues) group.nodes.push(node);
    else groups.push({ index, nodes: [node] });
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
  // Hands back the same array, so that unchanged content stays the same object.
  if (added.length === 0) return content;
  return [
    ...added.map(({ id, name }) => ({ type: "bookmarkStart", id, name }) as const),
    ...content,
    ...added.map(({ id }) => ({ type: "bookmarkEnd", id }) as const),
  ];
}

/** Inline nodes and page breaks; text boxes are paragraphs of their own. */
const contentNodes = (nodes: readonly Node[]): Node[] =>
  nodes.flatMap((node) => {
    // A break at the end of a paragraph is not among its inline nodes and has to be added after
    // them.
    if (node.type === schema.nodes.paragraph) return [...inlineNodesOf(node), ...lastBreakOf(node)];
    return node.type === schema.nodes.pageBreak ? node : [];
  });

const hasComment = (nodes: readonly Node[], id: number) =>
  nodes.some((node) => commentIdOf(node) === id);

/**
 * The content as read, but for what belongs to text boxes or to comments that are gone, and in a copy for
 * what must stand only once.
 */
const inlinesOf = (
  origins: readonly ParagraphOrigin[],
  present: readonly PresentParagraph[],
  { isCommentShown }: Conversion,
  isCopy: boolean,
): SourceInline[] =>
  origins.flatMap(({ block, nodes, inherited }, index) => {
    const shown = contentNodes(nodes);
    const hasBoxes = nodes.some(({ type }) => type === schema.nodes.textBox);
    // A comment is gone if the old nodes showed it and no present paragraph does. If only one of
    // its markers stands in this block, the range goes on elsewhere, so the marker stays as long
    // as the comment is still shown.
    const isGone = (id: number) => {
      const isHere = present.some((paragraph) => hasComment(paragraph.nodes, id));
      const ends = block.content.filter((item) => isCommentRangeMarker(item) && item.id === id);
      return hasComment(shown, id) && !isHere && (ends.length > 1 || !isCommentShown(id));
    };
    const openFields = isCopy ? findOpenFields([block]) : [];
    const isLeftOut = ({ run, item }: Inline) => {
      // The text box has its own node and is converted from there, so keeping the shape here would
      // write it twice. Where the old nodes had no text box, the shape stays.
      if (item.type === "shape") return hasBoxes && isTextBox(item.shape);
      // In a copy, the parts of a field that is open in this block go, and so do items outside
      // runs that carry an id, such as bookmarks.
      if (isCopy) return run ? openFields.some((part) => part.item === item) : "id" in item;
      return isCommentRangeMarker(item) && isGone(item.id);
    };
    const inlines = flattenContent(block.content).filter((inline) => !isLeftOut(inline));
    // The left-out items must be gone by now, because the nodes they are paired with do not
    // contain them either.
    const source = matchNodes(inlines, shown, inherited);
    const open = new Set(present.flatMap(({ end }) => changesOfEnd(end, [block])));
    // Changes of the old paragraph mark that no present end shows any more, so they have been
    // decided or their mark has gone.
    const settled = block.markChanges?.filter((change) => !open.has(change)) ?? [];
    // Joined paragraphs end with the mark of the last one: of three, the first two are settled as
    // "gone" and the third as "kept".
    return settled.reduce(
      (some, change) => settleWithEnd(some, change, index === origins.length - 1 ? "kept" : "gone"),
      source,
    );
  });
