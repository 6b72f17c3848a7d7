/** `length` characters that stand at `before` in one text and at `after` in the other. */
export type Stretch = Readonly<{ before: number; after: number; length: number }>;

/** What an edit has left of a text, in order; everything else was deleted or inserted. */
export function commonStretches(before: string, after: string): readonly Stretch[] {
  const stretches: Stretch[] = [];
  /** What goes on where the last stretch ends is part of it. */
  const add = (stretch: Stretch) => {
    const last = stretches.at(-1);
    if (stretch.length === 0) return;
    if (
      last &&
      last.before + last.length === stretch.before &&
      last.after + last.length === stretch.after
    ) {
      stretches[stretches.length - 1] = { ...last, length: last.length + stretch.length };
    } else stretches.push(stretch);
  };
  const end = { before: before.length, after: after.length, length: 0 };
  let from = { before: 0, after: 0 };
  for (const word of [...commonWords(before, after), end]) {
    const ends = commonEnds(
      before.slice(from.before, word.before),
      after.slice(from.after, word.after),
    );
    add({ ...from, length: ends.start });
    add({
      before: word.before - ends.end,
      after: word.after - ends.end,
      length: word.length + ends.end,
    });
    from = { before: word.before + word.length, after: word.after + word.length };
  }
  return stretches;
}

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

/** Beyond this many pairs of words the search takes too long, and little is left anyway. */
const MAX_PAIRS = 1_000_000;

/** The words that stay between changes in several places, such as those of a replaced name. */
function commonWords(before: string, after: string): Stretch[] {
  const ends = commonEnds(before, after);
  const [oldWords, presentWords] = [wordsIn(before, ends), wordsIn(after, ends)];
  const old = wordsAmong(presentWords, oldWords);
  const present = wordsAmong(oldWords, presentWords);
  // As after most edits: one word has become another that stands nowhere else.
  if (old.length === present.length && old.every(({ text }, i) => text === present[i]?.text)) {
    return old.map(({ text, index }, i) => ({
      before: index,
      after: present[i]?.index ?? 0,
      length: text.length,
    }));
  }
  const width = present.length + 1;
  if (old.length * width > MAX_PAIRS) return [];

  // shared[i * width + j]: the most characters that the words from `i` and from `j` on can share.
  const shared = new Uint32Array((old.length + 1) * width);
  const sharedFrom = (i: number, j: number) => shared[i * width + j] ?? 0;
  for (let i = old.length - 1; i >= 0; i--) {
    for (let j = present.length - 1; j >= 0; j--) {
      shared[i * width + j] =
        old[i]?.text === present[j]?.text
          ? sharedFrom(i + 1, j + 1) + (old[i]?.text.length ?? 0)
          : Math.max(sharedFrom(i + 1, j), sharedFrom(i, j + 1));
    }
  }

  const words: Stretch[] = [];
  let i = 0;
  let j = 0;
  for (;;) {
    const [word, other] = [old[i], present[j]];
    if (!word || !other) return words;
    if (word.text === other.text) {
      words.push({ before: word.index, after: other.index, length: word.text.length });
      i++;
      j++;
    } else if (sharedFrom(i + 1, j) >= sharedFrom(i, j + 1)) i++;
    else j++;
  }
}

interface Word {
  text: string;
  index: number;
}

/** The words that also stand in the other text. */
function wordsAmong(others: readonly Word[], words: readonly Word[]): Word[] {
  const texts = new Set(others.map(({ text }) => text));
  return words.filter(({ text }) => texts.has(text));
}

// The second part stands for ornaments and for what is no text: see `spell`.
const WORDS = /[\p{L}\p{N}]+|[\p{S}\p{Cs}]/gu;

const wordsIn = (text: string, { start, end }: Readonly<{ start: number; end: number }>): Word[] =>
  [...text.slice(start, text.length - end).matchAll(WORDS)].map((match) => ({
    text: match[0],
    index: start + match.index,
  }));
