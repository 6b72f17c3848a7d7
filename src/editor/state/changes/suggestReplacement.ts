import { Fragment, type Node, type ResolvedPos, Slice } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { ReplaceStep, type Transform } from "prosemirror-transform";
import type { MarkChange } from "../../../model/paragraph";
import { markAttrs, type RevisionAttrs } from "../../schema/base/markAttrs";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { setParagraphAttrs } from "../../schema/base/selectedParagraphs";
import { renewedMarker } from "../../schema/paragraphs/listItems";
import { HAD_ONCE } from "../../schema/paragraphs/splitParagraph";
import { resolveEnd } from "./resolveChange";
import { findAdjacentRevision, makeMarkAttrs } from "./revisions";
import { changeRange, findEnds, inlineStretches } from "./textRanges";

export type Range = Readonly<{ from: number; to: number }>;

/** The tracked changes that an edit makes. */
export type Revisions = Readonly<{ insertion: RevisionAttrs; deletion: RevisionAttrs }>;

export const newRevisions = (author: string): Revisions => ({
  insertion: makeMarkAttrs(author),
  deletion: makeMarkAttrs(author),
});

/** What is written or deleted beside one's own change goes on with it. */
export const continuedRevisions = (doc: Node, pos: number, author: string): Revisions => ({
  insertion: findAdjacentRevision(doc, pos, "insertion", author) ?? makeMarkAttrs(author),
  deletion: findAdjacentRevision(doc, pos, "deletion", author) ?? makeMarkAttrs(author),
});

/**
 * Puts `content` in the place of a range, as a suggestion: what stood there stays, marked as deleted, and what
 * comes stands behind it, marked as inserted. Only what the author had inserted really goes. The end of a
 * paragraph belongs to its text.
 *
 * Both ends of the range lie in paragraphs beside each other, or both between blocks. Gives back the place behind
 * the content.
 */
export function suggestReplacement(
  tr: Transaction,
  { from, to }: Range,
  content: Slice,
  { insertion, deletion }: Revisions,
): number {
  const end = insertAsNew(tr, to, content, insertion);
  const stepCount = tr.steps.length;
  const rest = from < to ? deleteOwnParagraphs(tr, { from, to }, deletion.author) : to;
  if (from < rest) markAsDeleted(tr, { from, to: rest }, deletion);
  return tr.mapping.slice(stepCount).map(end);
}

function insertAsNew(
  tr: Transaction,
  pos: number,
  { content, openStart }: Slice,
  attrs: RevisionAttrs,
): number {
  if (content.size === 0) return pos;
  if (openStart === 0) {
    tr.step(new ReplaceStep(pos, pos, new Slice(asNew(content, attrs), 0, 0)));
    return pos + content.size;
  }
  // The text is divided here. Behind its last word the new paragraphs follow, and bring their own ends; elsewhere
  // its end is also that of the last one.
  const $pos = tr.doc.resolve(pos);
  const { parent } = $pos;
  const old = paragraphAttrs(parent);
  const [first, last] = [content.firstChild!, content.lastChild!];
  const isAtEnd = $pos.parentOffset === parent.content.size && canBeFollowed(tr.doc, $pos.after());
  const blocks = asNew(content, attrs).content.slice();
  const inner = blocks[blocks.length - 1]!.content;
  if (!isAtEnd) {
    const rest = { ...old, ...renewedMarker(old), paraId: null, textId: null, bookmarks: null };
    blocks[blocks.length - 1] = last.type.create(rest, inner);
  }
  tr.step(new ReplaceStep(pos, pos, new Slice(Fragment.from(blocks), 1, 1)));
  if (!isAtEnd) {
    const { paraId, textId, bookmarks, _originalFormatting, _origins } = old;
    const once = { ...HAD_ONCE, paraId, textId, bookmarks, _originalFormatting, _origins };
    const markChange = insertedEnd(attrs);
    setParagraphAttrs(tr, $pos.before(), { ...first.attrs, ...once, markChange });
  }
  return pos + content.size - 2;
}

/** Whether a new paragraph can stand behind the one that ends at `pos`, and go again. */
function canBeFollowed(doc: Node, pos: number): boolean {
  const { nodeBefore, nodeAfter, parent } = doc.resolve(pos);
  const { sectionBreakType, markChange } = nodeBefore!.attrs;
  if (markChange?.type === "deletion") return !nodeAfter?.isTextblock;
  if (sectionBreakType) return false;
  return nodeAfter ? nodeAfter.isTextblock : parent === doc;
}

/** Blocks and words as the author's own. What stands in a table comes and goes with its rows and cells. */
const asNew = (content: Fragment, attrs: RevisionAttrs, isInTable = false): Fragment =>
  Fragment.from(
    content.content.map((node) => {
      if (node.isLeaf && node.isInline) {
        const { insertion, deletion } = node.type.schema.marks;
        const marks = deletion!.removeFromSet(node.marks);
        return node.mark(insertion!.create(attrs).addToSet(marks));
      }
      const inner = asNew(
        node.content,
        attrs,
        isInTable || /row|cell/.test(node.type.spec.tableRole),
      );
      if (!("markChange" in node.attrs)) return node.copy(inner);
      const markChange = isInTable ? null : insertedEnd(attrs);
      return node.type.create({ ...node.attrs, markChange }, inner, node.marks);
    }),
  );

/** All that are the author's own go at once: in a long text each step takes its time. Gives back the new end. */
function deleteOwnParagraphs(tr: Transaction, { from, to }: Range, author: string): number {
  const runs: { from: number; to: number }[] = [];
  tr.doc.nodesBetween(from, to, (node, pos, parent) => {
    const end = pos + node.nodeSize;
    const isWhole = node.isTextblock && from <= pos && end <= to;
    const isOwn = insertionOf(node)?.author === author && node.children.every(isInsertedBy(author));
    const last = runs.at(-1);
    if (!isWhole || !isOwn) return !node.isTextblock;
    // One paragraph has to stay.
    const room = (parent?.content.size ?? 0) - node.nodeSize;
    if (last?.to === pos && last.to - last.from < room) last.to = end;
    else if (last?.to !== pos && room > 0) runs.push({ from: pos, to: end });
    return false;
  });
  const stepCount = tr.steps.length;
  // Back to front, so that the positions still to come stay valid.
  for (const run of runs.toReversed()) tr.delete(run.from, run.to);
  return tr.mapping.slice(stepCount).map(to, -1);
}

/** What the author had inserted goes; all else stays, and is marked. */
function markAsDeleted(tr: Transaction, { from, to }: Range, attrs: RevisionAttrs): void {
  const $from = tr.doc.resolve(from);
  const $to = tr.doc.resolve(to);
  const isOwn = (pos: number) => insertionOf(tr.doc.nodeAt(pos)!)?.author === attrs.author;
  // No paragraph follows the last one, so that it keeps its end, and the one before it gives its own.
  const isLast =
    $from.sameParent($to) && $to.nodeBefore?.isTextblock && !$to.nodeAfter?.isTextblock;
  const end = isLast ? to - 1 : to;
  const ends = findEnds(tr.doc, from, end);
  const last = isLast ? findEndInstead($from, $to, isOwn) : null;
  if (last !== null && !isOwn(last)) markEndAsDeleted(tr, last, attrs);
  const ownEnds = [...ends, ...(last === null ? [] : [last])].filter(isOwn).sort((a, b) => a - b);
  const stepCount = tr.steps.length;
  changeRange(tr, from, end, (part, start, stop) => {
    for (const pos of findEnds(part.doc, start, stop)) markEndAsDeleted(part, pos, attrs);
    markTextAsDeleted(part, start, stop, attrs);
  });
  // Back to front, so that the positions still to come stay valid.
  for (const place of ownEnds.toReversed()) {
    const pos = tr.mapping.slice(stepCount).map(place);
    const node = tr.doc.nodeAt(pos)!;
    const { nodeAfter } = tr.doc.resolve(pos + node.nodeSize);
    // What others have written in a paragraph goes on in the next one.
    const canGo = !node.isTextblock || node.content.size === 0 || nodeAfter?.isTextblock;
    if (canGo) resolveEnd(tr, pos, { kept: undefined, removed: "insertion" });
    else markEndAsDeleted(tr, pos, attrs);
  }
}

/** The paragraph whose end goes with all between the places, where the last one there has to keep its own. */
function findEndInstead(
  $from: ResolvedPos,
  $to: ResolvedPos,
  isOwn: (pos: number) => boolean,
): number | null {
  const last = $to.pos - $to.nodeBefore!.nodeSize;
  const isAlone = $from.index() === 0 && !$to.nodeAfter;
  if (isAlone || isDeletedEnd($to.nodeBefore!)) return null;
  if (isOwn(last)) return last;
  let { pos } = $from;
  for (const node of $from.parent.children.slice(0, $from.index()).toReversed()) {
    pos -= node.nodeSize;
    if (!node.isTextblock) break;
    if (!isDeletedEnd(node)) return pos;
  }
  return last;
}

const isDeletedEnd = ({ attrs }: Node) => attrs.markChange?.type === "deletion";

function markEndAsDeleted(tr: Transform, pos: number, attrs: RevisionAttrs): void {
  const insertion = insertionOf(tr.doc.nodeAt(pos)!);
  const info = infoOf(attrs);
  const markChange: MarkChange = { type: "deletion", info, ...(insertion && { insertion }) };
  tr.setNodeAttribute(pos, "markChange", markChange);
}

export function markTextAsDeleted(
  part: Transform,
  from: number,
  to: number,
  attrs: RevisionAttrs,
): void {
  const mark = part.doc.type.schema.mark("deletion", attrs);
  for (const stretch of inlineStretches(part.doc, from, to).toReversed()) {
    if (isInsertedBy(attrs.author)(stretch.node)) part.delete(stretch.from, stretch.to);
    else part.addMark(stretch.from, stretch.to, mark);
  }
}

const isInsertedBy =
  (author: string) =>
  ({ marks }: Node): boolean =>
    marks.some(
      (mark) => mark.type.name === "insertion" && markAttrs<"insertion">(mark).author === author,
    );

const insertionOf = (node: Node): MarkChange["info"] | undefined => {
  const markChange: MarkChange | null = node.attrs.markChange;
  return markChange?.type === "insertion" ? markChange.info : markChange?.insertion;
};

/** What a paragraph says of its end when that is new. */
const insertedEnd = (attrs: RevisionAttrs): MarkChange => ({
  type: "insertion",
  info: infoOf(attrs),
});

const infoOf = ({ revisionId, author, date }: RevisionAttrs): MarkChange["info"] => ({
  id: revisionId,
  author,
  ...(date && { date }),
});
