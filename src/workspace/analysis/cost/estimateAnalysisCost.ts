/*
 * Turns a set of options and a word count into a price in tokens. The costs of the selected
 * analyses are added up, multiplied by the tier for the book's length and rounded up; a deep
 * analysis then adds its own extra. The parts are returned along with the total, so that the
 * dialog can show how it came about.
 */
import { sum } from "../../../model/sum";
import {
  ANALYSIS_KEYS,
  type AnalysisKey,
  type AnalysisOptions,
} from "../../../services/records/analysisOptions";
import { ANALYSIS_TOKEN_COSTS } from "./analysisChoices";

interface WordCountTier {
  label: string;
  /**
   * Inclusive: 60,000 words are still a "Novel".
   */
  maxWords: number;
  multiplier: number;
}

/** Long books cost more. */
const WORD_COUNT_TIERS: readonly WordCountTier[] = [
  { label: "Short Story", maxWords: 20_000, multiplier: 0.5 },
  { label: "Novel", maxWords: 60_000, multiplier: 1 },
  { label: "Long Novel", maxWords: 120_000, multiplier: 1.5 },
  { label: "XL Novel", maxWords: 200_000, multiplier: 2 },
  { label: "XXL Novel", maxWords: 300_000, multiplier: 2.75 },
  { label: "Epic", maxWords: Number.POSITIVE_INFINITY, multiplier: 3.5 },
];

/** These are made twice for a deep analysis. */
const SECOND_PASS: readonly AnalysisKey[] = [
  "fullCritique",
  "plotAnalysis",
  "characterAnalysis",
  "consistencyAnalysis",
];
const SECOND_PASS_COST = 2;
const DEEP_ANALYSIS_COST = 3;

/** Tokens. */
export interface AnalysisCostBreakdown {
  baseCost: number;
  wordCountTier: WordCountTier;
  deepAnalysisExtra: number;
  totalCost: number;
  selectedOptions: readonly AnalysisKey[];
}

export function estimateAnalysisCost(
  options: AnalysisOptions,
  wordCount: number,
  deepAnalysis = false,
): AnalysisCostBreakdown {
  const selectedOptions = ANALYSIS_KEYS.filter((key) => options[key]);
  const baseCost = sum(selectedOptions.map((key) => ANALYSIS_TOKEN_COSTS[key]));
  const wordCountTier = getWordCountTier(wordCount);
  const { multiplier } = wordCountTier;
  const secondPasses = selectedOptions.filter((key) => SECOND_PASS.includes(key)).length;
  // The flat 3 is due even when nothing selected has a second pass, and isn't multiplied. Four
  // second passes at ×1.5 make 3 + 4 × 2 × 1.5 = 15.
  const deepAnalysisExtra = deepAnalysis
    ? DEEP_ANALYSIS_COST + Math.ceil(secondPasses * SECOND_PASS_COST * multiplier)
    : 0;
  // Rounded apart from the extra, so a single 1-token analysis at ×0.5 still costs 1.
  const totalCost = Math.ceil(baseCost * multiplier) + deepAnalysisExtra;
  return { baseCost, wordCountTier, deepAnalysisExtra, totalCost, selectedOptions };
}

/**
 * Takes the first tier that fits, so the tiers must stay in ascending order. The infinite last one
 * is what justifies the `!`, for any count but NaN.
 */
export const getWordCountTier = (wordCount: number) =>
  WORD_COUNT_TIERS.find(({ maxWords }) => wordCount <= maxWords)!;

/** Such as "1 token", "26 tokens" or "1.5k tokens". */
export function formatTokenLabel(tokens: number): string {
  if (tokens === 1) return "1 token";
  return tokens < 1000 ? `${tokens} tokens` : `${(tokens / 1000).toFixed(1)}k tokens`;
}
