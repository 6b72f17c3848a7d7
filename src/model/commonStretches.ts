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

/** A way through both texts up to these words, of which the last `common` are in both. */
type Way = Readonly<{ old: number; present: number; common: number; before?: Way | undefined }>;

/** So many words in a row are surely the same ones. */
const MANY_WORDS = 20;
/** After so many changed words the search takes too long, and little is left anyway. */
const MAX_CHANGES = 1000;

/**
 * What both lists of words, which begin at `start`, have in common when as few words as possible are deleted
 * and inserted.
 */
function commonWords(
  before: readonly string[],
  after: readonly string[],
  start: number,
): Mutable<Stretch>[] {
  const goOn = (old: number, present: number, way?: Way): Way => {
    let common = 0;
    while (old + common < before.length && before[old + common] === after[present + common]) {
      common++;
    }
    return { old: old + common, present: present + common, common, before: way };
  };
  const isEnd = ({ old, present }: Way) => old >= before.length && present >= after.length;
  /** Goes on to where the texts are surely alike again. */
  const findNext = (start: Way): Way => {
    /** The furthest ways by how many more words they have deleted than inserted. */
    const ways = new Map([[0, start]]);
    for (let changes = 1; changes < MAX_CHANGES; changes++) {
      for (let lead = -changes; lead <= changes; lead += 2) {
        const [shorter, longer] = [ways.get(lead - 1), ways.get(lead + 1)];
        const way =
          shorter && !(longer && longer.old > shorter.old)
            ? goOn(shorter.old + 1, shorter.present, shorter)
            : longer && goOn(longer.old, longer.present + 1, longer);
        if (!way) continue;
        if (way.common >= MANY_WORDS || isEnd(way)) return way;
        ways.set(lead, way);
      }
    }
    return goOn(before.length, after.length, start);
  };
  let way: Way | undefined = goOn(0, 0);
  while (!isEnd(way)) way = findNext(way);

  const [starts, startsAfter] = [startsOf(before, start), startsOf(after, start)];
  const stretches: Mutable<Stretch>[] = [];
  for (; way; way = way.before) {
    const { old, present, common } = way;
    const from = starts[old - common] ?? 0;
    const length = (starts[old] ?? from) - from;
    if (common > 0) {
      stretches.push({ before: from, after: startsAfter[present - common] ?? 0, length });
    }
  }
  return stretches.reverse();
}

/** Where each word begins, and where the last one ends. */
function startsOf(words: readonly string[], start: number): number[] {
  let at = start;
  return [start, ...words.map(({ length }) => (at += length))];
}
