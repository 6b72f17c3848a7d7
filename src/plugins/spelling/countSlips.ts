/** A word that differs more is not the one that was meant. */
export const MOST_SLIPS = 2.5;

const SWAPPED = 0.7;
const WRONG = 1.1;
const MISSING = 0.9;
const MISSING_SPACE = 1.2;
/** One letter of two alike. */
const DOUBLED = 0.5;

/**
 * How far what was typed is from a word. Fingers swap letters, leave them out and double them more often
 * than they take a wrong one, and an apostrophe is left out by habit. Exact up to `MOST_SLIPS`.
 */
export function countSlips(typed: string, word: string): number {
  // The slips of the first letters typed against those of the word, for each number of the latter.
  let last: number[] = [];
  let beforeLast: number[] = [];
  // Runs for thousands of words at a time, so nothing is looked up twice.
  const missing = Array.from(word, (_, index) => slipOfMissing(word, index));
  for (let i = 0; i <= typed.length; i++) {
    const row: number[] = [];
    const extra = i > 0 ? slipOfExtra(typed, i - 1) : 0;
    let least = Number.POSITIVE_INFINITY;
    for (let j = 0; j <= word.length; j++) {
      let slips = i + j === 0 ? 0 : Number.POSITIVE_INFINITY;
      if (j > 0) slips = row[j - 1]! + missing[j - 1]!;
      if (i > 0) slips = Math.min(slips, last[j]! + extra);
      if (i > 0 && j > 0) {
        const isSame = typed[i - 1] === word[j - 1];
        slips = Math.min(slips, last[j - 1]! + (isSame ? 0 : WRONG));
        if (!isSame && i > 1 && typed[i - 1] === word[j - 2] && typed[i - 2] === word[j - 1])
          slips = Math.min(slips, beforeLast[j - 2]! + SWAPPED);
      }
      row.push(slips);
      least = Math.min(least, slips);
    }
    if (least > MOST_SLIPS) return least;
    beforeLast = last;
    last = row;
  }
  return last[word.length]!;
}

function slipOfMissing(word: string, index: number): number {
  if (word[index] === "'") return 0;
  if (word[index] === " ") return MISSING_SPACE;
  return isDoubled(word, index) ? DOUBLED : MISSING;
}

const slipOfExtra = (typed: string, index: number): number =>
  isDoubled(typed, index) ? DOUBLED : WRONG;

const isDoubled = (text: string, index: number): boolean =>
  text[index] === text[index - 1] || text[index] === text[index + 1];
