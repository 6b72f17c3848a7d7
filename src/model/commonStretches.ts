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
    const old = before.slice(from.before, word.before);
    const present = after.slice(from.after, word.after);
    const ends = commonEnds(old, present);
    add({ ...from, length: ends.start });
    const passages = commonPassages(
      old.slice(ends.start, old.length - ends.end),
      present.slice(ends.start, present.length - ends.end),
    );
    for (const passage of passages) {
      add({
        before: from.before + ends.start + passage.before,
        after: from.after + ends.start + passage.after,
        length: passage.length,
      });
    }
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

/** Beyond this many pairs of words or letters the search takes too long, and little is left anyway. */
const MAX_PAIRS = 1_000_000;

/** So many letters in a row are no coincidence. */
const MIN_PASSAGE_LENGTH = 4;

/** What is left of neighbouring words when each of them was changed. */
function commonPassages(before: string, after: string): Stretch[] {
  const longest = findLongestPassage(before, after);
  if (longest.length < MIN_PASSAGE_LENGTH) return [];
  const rest = { before: longest.before + longest.length, after: longest.after + longest.length };
  return [
    ...commonPassages(before.slice(0, longest.before), after.slice(0, longest.after)),
    longest,
    ...commonPassages(before.slice(rest.before), after.slice(rest.after)).map((passage) => ({
      before: rest.before + passage.before,
      after: rest.after + passage.after,
      length: passage.length,
    })),
  ];
}

function findLongestPassage(before: string, after: string): Stretch {
  let [end, endAfter, length] = [0, 0, 0];
  const isSearched =
    Math.min(before.length, after.length) >= MIN_PASSAGE_LENGTH &&
    before.length * after.length <= MAX_PAIRS;
  // How many letters the texts have in common up to here, by the place in `after`.
  const shared = new Uint32Array(isSearched ? after.length + 1 : 0);
  for (let i = 0; i < before.length && isSearched; i++) {
    const letter = before.charCodeAt(i);
    for (let j = after.length; j > 0; j--) {
      const count = letter === after.charCodeAt(j - 1) ? (shared[j - 1] ?? 0) + 1 : 0;
      shared[j] = count;
      if (count > length) [end, endAfter, length] = [i + 1, j, count];
    }
  }
  const [start, startAfter] = [end - length, endAfter - length];
  const cutAtStart = Number(isFirstHalf(before, start - 1) || isFirstHalf(after, startAfter - 1));
  const cutAtEnd = Number(isFirstHalf(before, end - 1));
  return {
    before: start + cutAtStart,
    after: startAfter + cutAtStart,
    length: length - cutAtStart - cutAtEnd,
  };
}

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
