import { countWords } from "../../../src/model/countWords";
import { sum } from "../../../src/model/sum";
import type { TakeTurns } from "../takeTurns";
import { countConflictWords } from "./conflictWords";
import { recognizeLanguage } from "./languages";
import { quotationsIn } from "./quotations";
import type { ManuscriptParagraph } from "./readManuscript";

/** How a book moves. The lists have an entry for each of its chapters, or of equal shares of its words. */
export interface Rhythm {
  /** From 0, slow, to 10. */
  pacing: number[];
  /** From 0 to 100. */
  tension: number[];
  wordCounts: number[];
}

/**
 * Compares the parts of a book with each other: short sentences and talk make it fast; words of
 * conflict, calls and questions make it tense. Without `chapterOf` the parts are equal shares.
 */
export async function measureRhythm(
  paragraphs: readonly ManuscriptParagraph[],
  { shareCount, chapterOf }: { shareCount: number; chapterOf?: readonly number[] },
  takeTurns: TakeTurns,
): Promise<Rhythm> {
  const { code } = recognizeLanguage(paragraphs.map(({ text }) => text));
  const counts = paragraphs.map(({ text }) => countWords(text));
  const wordCount = sum(counts);
  const shares = Array.from({ length: shareCount }, () => ({
    words: 0,
    letters: 0,
    sentences: 0,
    spokenLetters: 0,
    conflictWords: 0,
    calls: 0,
  }));
  let wordsSoFar = 0;
  for (const [index, { text }] of paragraphs.entries()) {
    await takeTurns();
    wordsSoFar += counts[index]!;
    // As the overlays do: a paragraph belongs where its last word stands.
    const place = chapterOf?.[index] ?? Math.floor((wordsSoFar / wordCount) * shareCount);
    const share = shares[Math.min(place, shareCount - 1)];
    if (!share || !counts[index]) continue;
    share.words += counts[index]!;
    share.letters += text.length;
    share.sentences += text.match(/[.!?…](?=[\s"”»’]|$)|[。！？]+/g)?.length ?? 1;
    share.spokenLetters += sum(quotationsIn(text).map(({ start, end }) => end - start));
    share.conflictWords += countConflictWords(text, code);
    share.calls += text.match(/[!?！？]/g)?.length ?? 0;
  }

  const briefness = compared(shares.map(({ sentences, words }) => sentences / words));
  const talk = compared(shares.map(({ spokenLetters, letters }) => spokenLetters / letters));
  const conflict = compared(shares.map(({ conflictWords, words }) => conflictWords / words));
  const calls = compared(shares.map(({ calls, sentences }) => calls / sentences));
  return {
    wordCounts: shares.map(({ words }) => words),
    pacing: shares.map((_, index) => onScale(10, 0.6 * briefness[index]! + 0.4 * talk[index]!)),
    tension: shares.map((_, index) =>
      onScale(100, 0.7 * conflict[index]! + 0.2 * calls[index]! + 0.1 * briefness[index]!),
    ),
  };
}

/** How far each value is from the average, in standard deviations. Shares without words are average. */
function compared(values: readonly number[]): number[] {
  const known = values.filter(Number.isFinite);
  const mean = sum(known) / known.length;
  const variance = sum(known.map((value) => (value - mean) ** 2)) / known.length;
  // An even book has no fast and no slow parts, and equal values differ in their last digit.
  const deviation = Math.max(Math.sqrt(variance), mean / 10, 1e-9);
  return values.map((value) => (Number.isFinite(value) ? (value - mean) / deviation : 0));
}

/** The average in the middle, two deviations at the ends. */
function onScale(end: number, deviations: number): number {
  const value = Math.min(1, Math.max(0, 0.5 + deviations / 4)) * end;
  return Math.round(value * 10) / 10;
}
