import type { Node, ResolvedPos } from "prosemirror-model";
import { type EditorState, Selection, TextSelection, type Transaction } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import type { EditorView } from "prosemirror-view";
import type { MarkChange } from "../../../model/paragraph";
import { markAttrs, type RevisionAttrs } from "../../schema/base/markAttrs";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { besideNote } from "../../schema/marks/noteNumbers";
import { findAdjacentRevision, makeMarkAttrs } from "./revisions";
import { SUGGESTION_META, type SuggestionModeState, suggestionModeKey } from "./suggestionMode";
import { changeRange, findEnds, textStretches, wordStretches } from "./textRanges";

type Range = Readonly<{ from: number; to: number }>;
type Direction = "backward" | "forward";

/** Types text as a tracked change. What it replaces stays before it, marked as deleted. */
export function applySuggestionInsert(
  { state, dispatch }: Pick<EditorView, "state" | "dispatch">,
  { from, to }: Range,
  text: string,
  { author }: SuggestionModeState,
): boolean {
  const { insertion, deletion } = state.schema.marks;
  if (!insertion || !deletion) return false;
  const tr = state.tr.setMeta(SUGGESTION_META, true);
  const attrs = findAdjacentRevision(tr.doc, from, "insertion", author) ?? makeMarkAttrs(author);
  const isSelection = from === state.selection.from && to === state.selection.to;
  markRangeAsDeleted(tr, isSelection ? rangesOf(state.selection) : [{ from, to }], author);
  const pos = besideNote(caretNear(tr.doc, tr.mapping.map(to)).$to, "forward");
  // Text typed into deleted text is not deleted itself.
  const marks = deletion.removeFromSet(tr.storedMarks ?? tr.doc.resolve(pos).marks());
  tr.insert(pos, state.schema.text(text, insertion.create(attrs).addToSet(marks)));
  dispatch(tr.setSelection(caretNear(tr.doc, pos + text.length)).scrollIntoView());
  return true;
}

/** Declines where there is no text: there the keys act as ever, and nothing is tracked. */
export function handleSuggestionDelete(
  state: EditorState,
  dispatch: ((tr: Transaction) => void) | undefined,
  direction: Direction,
): boolean {
  const mode = suggestionModeKey.getState(state);
  const { insertion, deletion } = state.schema.marks;
  if (!mode?.active || !insertion || !deletion) return false;
  const { doc, selection } = state;
  const target = selection.empty ? characterBeside(selection.$from, direction) : selection;
  const ranges = rangesOf(target);
  const text = ranges.flatMap(({ from, to }) => textStretches(doc, from, to));
  if (text.length === 0) return false;
  if (!dispatch) return true;
  const tr = state.tr.setMeta(SUGGESTION_META, true);
  // The caret only passes over a character that is deleted already.
  const isPassed = selection.empty && text.some(({ node }) => deletion.isInSet(node.marks));
  if (!isPassed) markRangeAsDeleted(tr, ranges, mode.author);
  const end = tr.mapping.map(selection.empty ? target.head : target.to);
  dispatch(tr.setSelection(caretNear(tr.doc, end)).scrollIntoView());
  return true;
}

/**
 * The author's own insertions go, all other text is marked, and so are the ends of lines and paragraphs. What
 * else is no text stays as it is.
 */
export function markRangeAsDeleted(
  tr: Transaction,
  ranges: readonly Range[],
  author: string,
): void {
  const [first] = ranges;
  const hasText = ranges.some(({ from, to }) => textStretches(tr.doc, from, to).length > 0);
  if (!first || !hasText) return;
  const attrs =
    findAdjacentRevision(tr.doc, first.from, "deletion", author) ?? makeMarkAttrs(author);
  // Back to front, so that the positions still to come stay valid.
  for (const { from, to } of ranges.toSorted((a, b) => b.from - a.from)) {
    changeRange(tr, from, to, (part, start, end) => {
      for (const pos of findEnds(part.doc, start, end)) {
        part.setNodeAttribute(pos, "markChange", deletedEnd(part.doc.nodeAt(pos)!, attrs));
      }
      markTextAsDeleted(part, start, end, attrs);
    });
  }
}

export function markTextAsDeleted(
  part: Transform,
  from: number,
  to: number,
  attrs: RevisionAttrs,
): void {
  const mark = part.doc.type.schema.mark("deletion", attrs);
  for (const stretch of wordStretches(part.doc, from, to).toReversed()) {
    if (isInsertedBy(stretch.node, attrs.author)) part.delete(stretch.from, stretch.to);
    else part.addMark(stretch.from, stretch.to, mark);
  }
}

const rangesOf = ({ ranges }: Selection): Range[] =>
  ranges.map(({ $from, $to }) => ({
    from: besideNote($from, "backward"),
    to: besideNote($to, "forward"),
  }));

const NEXT_CHARACTER = { backward: /.$/su, forward: /^./su };

/** The character that a key deletes, selected from the caret on; nothing where no text stands. */
function characterBeside($pos: ResolvedPos, direction: Direction): Selection {
  const { doc, pos, nodeBefore, nodeAfter } = $pos;
  const isBackward = direction === "backward";
  const text = (isBackward ? nodeBefore : nodeAfter)?.text ?? "";
  const length = NEXT_CHARACTER[direction].exec(text)?.[0].length ?? 0;
  const $end = doc.resolve(isBackward ? pos - length : pos + length);
  return TextSelection.create(doc, pos, besideNote($end, direction));
}

/** The caret in the text at `pos`, or nearest before it. */
const caretNear = (doc: Node, pos: number): Selection =>
  Selection.findFrom(doc.resolve(pos), -1, true) ?? Selection.near(doc.resolve(pos));

export const isInsertedBy = ({ marks }: Node, author: string): boolean =>
  marks.some(
    (mark) => mark.type.name === "insertion" && markAttrs<"insertion">(mark).author === author,
  );

/** What a paragraph says of its end when that is new. */
export const insertedEnd = (attrs: RevisionAttrs): MarkChange => ({
  type: "insertion",
  info: infoOf(attrs),
});

/** What a paragraph says of its end when that is deleted. */
export function deletedEnd(paragraph: Node, attrs: RevisionAttrs): MarkChange {
  const { markChange } = paragraphAttrs(paragraph);
  const insertion = markChange?.type === "insertion" ? markChange.info : markChange?.insertion;
  return { type: "deletion", info: infoOf(attrs), ...(insertion && { insertion }) };
}

const infoOf = ({ revisionId, author, date }: RevisionAttrs): MarkChange["info"] => ({
  id: revisionId,
  author,
  ...(date && { date }),
});
