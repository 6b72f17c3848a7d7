import { isHistoryTransaction } from "prosemirror-history";
import { Fragment, type Node, Slice } from "prosemirror-model";
import type { EditorState, Transaction } from "prosemirror-state";
import { Mapping } from "prosemirror-transform";
import { isArrival } from "../../schema/base/arrivingText";
import type { RevisionAttrs } from "../../schema/base/markAttrs";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { isPreview } from "../../schema/input/ComposingView";
import { makeMarkAttrs } from "./revisions";
import { SUGGESTION_META, type SuggestionModeState } from "./suggestionMode";
import { changeRange, findEnds, textStretches, wordStretches } from "./textRanges";
import { deletedEnd, insertedEnd, isInsertedBy } from "./trackedEdits";

/**
 * Tracks what was not typed but pasted, dropped, cut or changed by a command: new text is marked as inserted,
 * and text that went comes back, marked as deleted. `state` is the one after the transactions.
 */
export function trackOtherEdits(
  transactions: readonly Transaction[],
  state: EditorState,
  { author }: SuggestionModeState,
): Transaction | null {
  const { insertion, deletion } = state.schema.marks;
  const first = transactions.findIndex(isUntrackedEdit);
  const edit = transactions[first];
  if (!insertion || !deletion || !edit) return null;
  const insertionAttrs = makeMarkAttrs(author);
  const mark = insertion.create(insertionAttrs);
  const deletionAttrs = makeMarkAttrs(author);
  const maps = transactions.slice(first).flatMap(({ mapping }) => mapping.maps);
  const changes = listChanges(edit);
  // Text that has only moved is neither new nor gone: whoever settles the change would lose or double it.
  const [gone, come] = [new Set<string>(), new Set<string>()];
  for (const { before, after, ...range } of changes) {
    for (const text of textsIn(before, range.oldStart, range.oldEnd)) gone.add(text);
    for (const text of textsIn(after, range.newStart, range.newEnd)) come.add(text);
  }

  const isMove = come.size > 0 && [...come].every((text) => gone.has(text));
  const isGone = (node: Node) => !isInsertedBy(node, author) && !come.has(node.text ?? "");
  const tr = state.tr.setMeta(SUGGESTION_META, true).setTime(edit.time); // undone with it
  for (const { step, before, oldStart, oldEnd, newStart, newEnd } of changes) {
    if (newStart === newEnd) continue;
    const deletionAround = deletion.isInSet(before.resolve(oldStart).marks());
    const later = new Mapping(maps.slice(step + 1));
    // The last new paragraphs have the ends of those whose place they took for good, if these are old.
    const comesBack = textNodesIn(before.slice(oldStart, oldEnd).content).some(isGone);
    const isKept = (pos: number) => come.size === 0 || !isNewEnd(before.nodeAt(pos));
    const keptEnds = comesBack ? 0 : findEnds(before, oldStart, oldEnd).filter(isKept).length;
    const [first, last] = [later.map(newStart), later.map(newEnd, -1)];
    const listNewEnds = (doc: Node, start: number, end: number) =>
      findEnds(doc, start, end)
        .toReversed()
        .slice(keptEnds)
        .filter((pos) => !doc.nodeAt(pos)?.attrs.markChange);
    changeRange(tr, first, last, (part, start, end) => {
      for (const { node, from, to } of wordStretches(part.doc, start, end)) {
        // Text that comes into deleted text is not deleted itself.
        const marks = deletionAround?.removeFromSet(node.marks) ?? node.marks;
        const isTracked = insertion.isInSet(marks) || deletion.isInSet(marks);
        const isNew = node.isText ? !gone.has(part.doc.textBetween(from, to)) : !isMove;
        if (isTracked || !isNew) continue;
        if (deletionAround) part.removeMark(from, to, deletionAround);
        part.addMark(from, to, mark);
      }
      if (isMove || come.size === 0) return;
      for (const pos of listNewEnds(part.doc, start, end)) {
        part.setNodeAttribute(pos, "markChange", insertedEnd(insertionAttrs));
      }
    });
    if (come.size > 0) continue;
    for (const pos of listNewEnds(tr.doc, first, last)) {
      tr.setNodeAttribute(findNewEnd(tr.doc, pos), "markChange", insertedEnd(insertionAttrs));
    }
  }

  for (const { step, before, after, oldStart, oldEnd, newStart } of changes.toReversed()) {
    const slice = before.slice(oldStart, oldEnd);
    if (!textNodesIn(slice.content).some(isGone)) continue;
    const content = deleteAgain(slice.content, slice, isGone, deletionAttrs);
    const place = tr.mapping.map(new Mapping(maps.slice(step + 1)).map(newStart, -1), -1);
    // Where a whole paragraph went with the start of the next one, that one begins anew.
    const isBegun = slice.openEnd > slice.openStart && after.nodeAt(newStart)?.isTextblock;
    const end = isBegun ? place + 1 : place;
    const { parent: rest } = tr.doc.resolve(end);
    const stepCount = tr.steps.length;
    tr.replace(place, end, new Slice(content, slice.openStart, slice.openEnd));
    const [first] = slice.content.content;
    if (!first || rest.type.name !== "paragraph" || (content.childCount === 1 && !isBegun))
      continue;
    // The text behind keeps the end that it had, and that before has the end of the first paragraph that went.
    const $rest = tr.doc.resolve(tr.mapping.slice(stepCount).map(end));
    tr.setNodeAttribute($rest.before(), "markChange", paragraphAttrs(rest).markChange);
    if (slice.openStart === 0) continue;
    const markChange = deletedEnd(first, deletionAttrs);
    tr.setNodeAttribute(tr.doc.resolve(place).before(), "markChange", markChange);
  }
  return tr.docChanged ? tr : null;
}

/** What undo and redo bring back is as it was, tracked or not. */
const isUntrackedEdit = (tr: Transaction) =>
  tr.docChanged &&
  !tr.getMeta(SUGGESTION_META) &&
  !isHistoryTransaction(tr) &&
  !isArrival(tr) &&
  !isPreview(tr);

/** The ranges that the steps of a transaction have changed, in their order. */
function listChanges({ docs, doc, mapping }: Transaction) {
  return mapping.maps.flatMap((map, step) => {
    const ranges: { oldStart: number; oldEnd: number; newStart: number; newEnd: number }[] = [];
    map.forEach((oldStart, oldEnd, newStart, newEnd) => {
      ranges.push({ oldStart, oldEnd, newStart, newEnd });
    });
    return ranges.map((range) => ({
      ...range,
      step,
      before: docs[step]!,
      after: docs[step + 1] ?? doc,
    }));
  });
}

const textsIn = (doc: Node, from: number, to: number) =>
  textStretches(doc, from, to).map((stretch) => doc.textBetween(stretch.from, stretch.to));

const isNewEnd = (node: Node | null) => node?.attrs.markChange?.type === "insertion";

/**
 * The paragraph that ends anew where the one at `pos` was divided. Behind the last word that is the empty one
 * that follows: without it, the one before looks as it did.
 */
function findNewEnd(doc: Node, pos: number): number {
  const first = doc.resolve(pos).nodeAfter;
  const $between = doc.resolve(pos + (first?.nodeSize ?? 0));
  const second = $between.nodeAfter;
  const isAdded =
    first?.content.size !== 0 &&
    second?.type.name === "paragraph" &&
    second.content.size === 0 &&
    !second.attrs.markChange &&
    !second.attrs.sectionBreakType &&
    $between.index() < $between.parent.childCount - 1;
  return isAdded ? $between.pos : pos;
}

const textNodesIn = ({ content }: Fragment): Node[] =>
  content.flatMap((node) => (node.isText ? node : textNodesIn(node.content)));

/** Removed content marked as deleted, without the text that is not gone. Rows that are open were not removed. */
function deleteAgain(
  { content }: Fragment,
  { openStart, openEnd }: Pick<Slice, "openEnd" | "openStart">,
  isGone: (node: Node) => boolean,
  attrs: RevisionAttrs,
  parent?: Node,
): Fragment {
  return Fragment.from(
    content.flatMap((node, index) => {
      if (node.isText && !isGone(node)) return [];
      if (node.isInline) {
        return node.mark(node.type.schema.mark("deletion", attrs).addToSet(node.marks));
      }
      const isLast = index === content.length - 1;
      const open = {
        openStart: index === 0 ? Math.max(openStart - 1, 0) : 0,
        openEnd: isLast ? Math.max(openEnd - 1, 0) : 0,
      };
      const inner = deleteAgain(node.content, open, isGone, attrs, node);
      const isOpenAtEnd = isLast && openEnd > 0;
      const isRow = node.type.name === "tableRow" && !isOpenAtEnd && (index > 0 || openStart === 0);
      // A cell always has a last paragraph.
      const isEnd = node.type.name === "paragraph" && !isOpenAtEnd && !(isLast && parent);
      if (!isRow && !isEnd) return node.copy(inner);
      const markChange = deletedEnd(node, attrs);
      return node.type.create({ ...node.attrs, markChange }, inner, node.marks);
    }),
  );
}
