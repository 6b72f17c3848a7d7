import type { Node } from "prosemirror-model";
import { BLOCK_END, OBJECT } from "./flattenText";
import { startsWithWord } from "./wholeWords";

export interface TextRange {
  from: number;
  /** Exclusive. */
  to: number;
}

/** The one stretch outside which two versions of a document are the same. */
export interface TextChange {
  from: number;
  /** Its end in the older version, */
  oldTo: number;
  /** and in the newer one. */
  newTo: number;
}

interface ComparedVersions {
  before: Node;
  change: TextChange | null;
}

/** By the newer version. All overlays ask after every key press, mostly for the same two. */
const compared = new WeakMap<Node, ComparedVersions>();

/** Null when nothing has changed. */
export function findTextChange(before: Node, after: Node): TextChange | null {
  if (before === after) return null;
  const known = compared.get(after);
  if (known?.before === before) return known.change;
  const change = compareContent(before, after);
  compared.set(after, { before, change });
  return change;
}

function compareContent(before: Node, after: Node): TextChange | null {
  const from = before.content.findDiffStart(after.content);
  const ends = before.content.findDiffEnd(after.content);
  if (from === null || !ends) return null;
  // One more "a" behind an "a" is found behind both from the start, and before both from the end.
  const crossing = Math.max(0, from - Math.min(ends.a, ends.b));
  return { from, oldTo: ends.a + crossing, newTo: ends.b + crossing };
}

/** Where a range stands now. One around the change has grown with it, one cut by it is gone. */
export function moveRange(range: TextRange, change: TextChange): TextRange | null {
  const distance = change.newTo - change.oldTo;
  if (range.to <= change.from) return range;
  if (range.from >= change.oldTo) return { from: range.from + distance, to: range.to + distance };
  if (range.from > change.from || range.to < change.oldTo) return null;
  return { from: range.from, to: range.to + distance };
}

/** Whether a change has left a word as it was, or made another one of it: "Ann" in "Anna". */
export function isWordIntact(word: TextRange, change: TextChange, doc: Node): boolean {
  if (word.to < change.from || word.from > change.oldTo) return true;
  if (word.to > change.from && word.from < change.oldTo) return false;
  const { from, to } = moveRange(word, change) ?? word;
  const before = doc.textBetween(Math.max(0, from - 1), from, BLOCK_END, OBJECT);
  const after = doc.textBetween(to, Math.min(doc.content.size, to + 1), BLOCK_END, OBJECT);
  return !startsWithWord(before) && !startsWithWord(after);
}
