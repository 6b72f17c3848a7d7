import { Fragment, type Node, type ResolvedPos, Slice } from "prosemirror-model";
import {
  type EditorState,
  type Selection,
  TextSelection,
  type Transaction,
} from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { selectedPieces } from "../../schema/input/replaceSelectedText";
import { setTyped } from "../../schema/input/typeText";
import { replacingMarks } from "../../schema/marks/currentMarks";
import { besideNote } from "../../schema/marks/noteNumbers";
import { lineAround } from "../../schema/paragraphs/lineAround";
import { SUGGESTION_META, type SuggestionModeState, suggestionModeKey } from "./suggestionMode";
import { continuedRevisions, type Range, suggestReplacement } from "./suggestReplacement";
import { caretNear, inlineStretches, textStretches } from "./textRanges";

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
  const isSelection = from === state.selection.from && to === state.selection.to;
  const [first = { from, to }, ...others] = isSelection ? rangesOf(state.selection) : [];
  const $end = tr.doc.resolve(besideNote(caretNear(tr.doc, first.to).$to, "forward"));
  const node = state.schema.text(text, replacingMarks(state));
  const ranges = [{ from: first.from, to: $end.pos }, ...others];
  const end = replaceRanges(tr, ranges, new Slice(Fragment.from(node), 0, 0), author);
  dispatch(setTyped(tr.setSelection(caretNear(tr.doc, end)).scrollIntoView()));
  return true;
}

/** Declines where there is no text: there the keys act as ever. */
export function handleSuggestionDelete(
  state: EditorState,
  dispatch: ((tr: Transaction) => void) | undefined,
  direction: Direction,
  unit: "character" | "word" = "character",
): boolean {
  const mode = suggestionModeKey.getState(state);
  const { insertion, deletion } = state.schema.marks;
  if (!mode?.active || !insertion || !deletion) return false;
  const { doc, selection } = state;
  const { $from, empty } = selection;
  const tr = state.tr.setMeta(SUGGESTION_META, true);
  let ranges = rangesOf(selection);
  if (empty)
    ranges = unit === "word" ? wordBeside($from, direction) : characterBeside($from, direction);
  if (ranges.some(({ from, to }) => textStretches(doc, from, to).length > 0)) {
    replaceRanges(tr, ranges, Slice.empty, mode.author);
    const [start, end] = empty ? [ranges[0]!.from, ranges.at(-1)!.to] : [0, selection.to];
    const isBefore = empty && direction === "backward";
    tr.setSelection(caretNear(tr.doc, isBefore ? start : tr.mapping.map(end)));
  } else {
    const beyond = empty && beyondDeleted($from, direction);
    if (!beyond) return false;
    tr.setSelection(beyond);
  }
  dispatch?.(tr.scrollIntoView());
  return true;
}

/** The author's own insertions go, all else is marked, with the ends of paragraphs between the words. */
export function markRangeAsDeleted(
  tr: Transaction,
  ranges: readonly Range[],
  author: string,
): void {
  const hasText = ranges.some(({ from, to }) => textStretches(tr.doc, from, to).length > 0);
  if (hasText) replaceRanges(tr, ranges, Slice.empty, author);
}

/** The content takes the place of the first range. Gives back the place behind it. */
function replaceRanges(
  tr: Transaction,
  ranges: readonly Range[],
  content: Slice,
  author: string,
): number {
  const [first] = ranges;
  if (!first) return 0;
  const revisions = continuedRevisions(tr.doc, first.from, author);
  let end = first.to;
  // Back to front, so that the positions still to come stay valid.
  for (const range of ranges.toSorted((a, b) => b.from - a.from)) {
    const stepCount = tr.steps.length;
    const place = suggestReplacement(tr, range, range === first ? content : Slice.empty, revisions);
    end = range === first ? place : tr.mapping.slice(stepCount).map(end);
  }
  return end;
}

/** What is selected, in pieces that each stand in one cell, or between tables. */
function rangesOf(selection: Selection): Range[] {
  const { $from, ranges } = selection;
  const { doc } = $from;
  const pieces =
    selection instanceof TextSelection
      ? selectedPieces(selection)
      : ranges.map((range) => ({ from: range.$from.pos, to: range.$to.pos }));
  return pieces.flatMap(({ from, to }) => {
    const $start = doc.resolve(from);
    const $last = doc.resolve(to);
    // A table that is selected up to its last word goes as a whole.
    const depth = $start.sharedDepth(to) + 1;
    const $end = $last.depth > depth ? doc.resolve($last.after(depth)) : $last;
    const start = besideNote($start, "backward");
    if (!$start.parent.isTextblock || $end.parent.isTextblock) {
      return { from: start, to: besideNote($end, "forward") };
    }
    // Before a table the paragraph keeps its end.
    const line = lineAround($start);
    const rest = { from: line.to, to: $end.pos };
    return [{ from: start, to: line.to - 1 }, ...(rest.from < rest.to ? [rest] : [])];
  });
}

const NEXT_CHARACTER = { backward: /.$/su, forward: /^./su };

/** The character that a key deletes; nothing where no text stands, or only what is deleted already. */
function characterBeside($pos: ResolvedPos, direction: Direction): Range[] {
  const { doc, pos } = $pos;
  const isBackward = direction === "backward";
  const node = isBackward ? $pos.nodeBefore : $pos.nodeAfter;
  const length = NEXT_CHARACTER[direction].exec(node?.text ?? "")?.[0].length;
  if (!node || !length || isDeleted(node)) return [];
  const [from, to] = isBackward ? [pos - length, pos] : [pos, pos + length];
  return [
    {
      from: besideNote(doc.resolve(from), "backward"),
      to: besideNote(doc.resolve(to), "forward"),
    },
  ];
}

const words = new Intl.Segmenter(undefined, { granularity: "word" });

/** The text up to the edge of the next word, in pieces around what is deleted already. */
function wordBeside($pos: ResolvedPos, direction: Direction): Range[] {
  const { doc, pos } = $pos;
  const isBackward = direction === "backward";
  const [start, end] = isBackward ? [$pos.start(), pos] : [pos, $pos.end()];
  const pieces = inlineStretches(doc, start, end).filter(({ node }) => !isDeleted(node));
  const text = pieces.map(({ node, from, to }) =>
    node.isText ? doc.textBetween(from, to) : "\ufffc",
  );
  const segments = Array.from(words.segment(text.join("")));
  const word = isBackward
    ? segments.findLast(({ isWordLike }) => isWordLike)
    : segments.find(({ isWordLike }) => isWordLike);
  const edge = word
    ? word.index + (isBackward ? 0 : word.segment.length)
    : isBackward
      ? 0
      : Infinity;
  let offset = 0;
  return pieces.flatMap(({ from, to }) => {
    const place = from + edge - offset;
    offset += to - from;
    const range = isBackward
      ? { from: Math.max(from, place), to }
      : { from, to: Math.min(to, place) };
    return range.from < range.to ? range : [];
  });
}

/** The caret beyond a character, or the end of a paragraph, when that is deleted already. */
function beyondDeleted($pos: ResolvedPos, direction: Direction): Selection | null {
  const { doc, pos } = $pos;
  const isBackward = direction === "backward";
  const node = isBackward ? $pos.nodeBefore : $pos.nodeAfter;
  if (node) {
    const length = NEXT_CHARACTER[direction].exec(node.text ?? "")?.[0].length ?? 0;
    if (!isDeleted(node) || length === 0) return null;
    const $end = doc.resolve(isBackward ? pos - length : pos + length);
    return TextSelection.create(doc, besideNote($end, direction));
  }
  if (!$pos.parent.isTextblock) return null;
  const $between = doc.resolve(isBackward ? $pos.before() : $pos.after());
  const { nodeBefore, nodeAfter } = $between;
  if (nodeBefore?.attrs.markChange?.type !== "deletion" || !nodeAfter?.isTextblock) return null;
  return TextSelection.create(doc, $between.pos + (isBackward ? -1 : 1));
}

const isDeleted = ({ marks }: Node) => marks.some(({ type }) => type.name === "deletion");
