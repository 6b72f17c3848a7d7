import { commonnessOf, commonPairs, similarCommonWords } from "./commonWords";
import { countSlips, MOST_SLIPS } from "./countSlips";

/** By how many slips a word may be further away for being e times as common. */
const WORTH_OF_COMMONNESS = 0.08;
/** An author's own words are common in his books. */
const COMMONNESS_OF_OWN_WORDS = 8;

/** Common words like a misspelled one and `others`, those first that were likely meant. */
export function rankWords(
  typed: string,
  others: readonly string[],
  ownWords: ReadonlySet<string>,
): string[] {
  const key = typed.toLowerCase().replaceAll("’", "'");
  return [...similarCommonWords(key), ...commonPairs(key), ...others]
    .flatMap((word) => {
      const slips = countSlips(key, word.toLowerCase());
      if (slips > MOST_SLIPS) return [];
      const commonness = ownWords.has(word) ? COMMONNESS_OF_OWN_WORDS : commonnessOf(word);
      return { word, rank: slips - WORTH_OF_COMMONNESS * commonness };
    })
    .sort((a, b) => a.rank - b.rank)
    .map(({ word }) => word);
}
