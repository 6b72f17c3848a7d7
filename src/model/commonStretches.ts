import { diffArrays } from "diff";
import type { Mutable } from "./formatting";

/** `length` characters that stand at `before` in one text and at `after` in the other. */
export type Stretch = Readonly<{ before: number; after: number; length: number }>;

/** What an edit has left of a text, in order; everything else was deleted or inserted. */
export function commonStretches(before: string, after: string): readonly Stretch[] {
  let { start, end } = commonEnds(before, after);
  // Words that were changed count as a whole, so that the others can be found again.
  if ([before, after].some((text) => isLetter(text, start))) {
    while (isLetter(before, start - 1)) start--;
  }
  if ([before, after].some((text) => isLetter(text, text.length - end - 1))) {
    while (isLetter(before, before.length - end)) end--;
  }
  const wordsIn = (text: string) => text.slice(start, text.length - end).match(WORDS) ?? [];
  const stretches = [
    { before: 0, after: 0, length: start },
    ...commonWords(wordsIn(before), wordsIn(after), start),
    { before: before.length - end, after: after.length - end, length: end },
  ];
  for (const [index, next] of stretches.entries()) {
    const last = stretches[index - 1];
    if (!last) continue;
    // The words between them may have kept their beginning or end.
    const { start, end } = commonEnds(
      before.slice(last.before + last.length, next.before),
      after.slice(last.after + last.length, next.after),
    );
    last.length += start;
    next.before -= end;
    next.after -= end;
    next.length += end;
  }
  const isCoincidence = ({ before: old, after: present, length }: Stretch) =>
    length < MIN_LENGTH &&
    old + present > 0 &&
    old + present + 2 * length < before.length + after.length &&
    !/[\p{S}\p{Cs}]/u.test(before.slice(old, old + length));
  return stretches.filter((stretch) => stretch.length > 0 && !isCoincidence(stretch));
}

/** So many letters in a row are no coincidence, nor are ornaments and what is no text: see `spell`. */
const MIN_LENGTH = 4;

/** How much both texts have in common at their start and, behind that, at their end. */
export function commonEnds(a: string, b: string): Readonly<{ start: number; end: number }> {
  const shorter = Math.min(a.length, b.length);
  let start = 0;
  while (start < shorter && a[start] === b[start]) start++;
  if (isFirstHalf(a, start - 1)) start--;
  let end = 0;
  while (end < shorter - start && a[a.length - end - 1] === b[b.length - end - 1]) end++;
  if (isFirstHalf(a, a.length - end - 1) || isFirstHalf(b, b.length - end - 1)) end--;
  return { start, end: Math.max(end, 0) };
}

/** Some characters count as two, and their halves must never part. */
const isFirstHalf = (text: string, index: number) => /[\ud800-\udbff]/.test(text[index] ?? "");

const isLetter = (text: string, index: number) => /[\p{LC}\p{M}\p{N}]/u.test(text[index] ?? "");
/** And each character between them. */
const WORDS = /[\p{LC}\p{M}\p{N}]+|./gsu;

/** After so many changed words the search takes too long, and little is left anyway. */
const MAX_CHANGES = 1000;

/** What both lists of words, which begin at `start`, have in common. */
function commonWords(before: string[], after: string[], start: number): Mutable<Stretch>[] {
  const at = { before: start, after: start };
  const changes = diffArrays(before, after, { maxEditLength: MAX_CHANGES }) ?? [];
  return changes.flatMap(({ value, added, removed }) => {
    const stretch = { ...at, length: value.join("").length };
    if (!added) at.before += stretch.length;
    if (!removed) at.after += stretch.length;
    return added || removed ? [] : stretch;
  });
}
