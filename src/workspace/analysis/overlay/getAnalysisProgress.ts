import {
  ANALYSIS_KEYS,
  type AnalysisKey,
  type AnalysisOptions,
} from "../../../services/records/analysisOptions";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";

/** Each counts once, under whichever of its names the service has stored it. */
const ALL_RESULTS = [
  ["characterAnalysis"],
  ["worldAnalysisCanonical"],
  ["plotAnalysis"],
  ["originalityAnalysis"],
  ["pacingAnalysis"],
  ["readabilityAnalysis"],
  ["marketingAnalysis", "marketComparisonAnalysis"],
  ["dialogueAnalysis"],
  ["dialogueDistinctivenessAnalysis"],
  ["audiencePersonaAnalysis"],
  ["consistencyAnalysis"],
  ["sensitivityAnalysis"],
  ["spellingAnalysis"],
  ["factCheckerAnalysis"],
  ["themeSymbolismAnalysis"],
  ["showTellAnalysis"],
  ["tensionConflictAnalysis"],
  ["repetitionAnalysis"],
  ["verificationReport"],
];

/** What some books have nothing of, by the analysis that looks for it. */
const MAY_BE_MISSING = new Map<AnalysisKey, string>([
  ["dialogue", "quoted speech"],
  ["repetitionAnalysis", "repeated phrases"],
]);

/** How much of all that the service can find out about this book has been, and what the book has nothing of. */
export function getAnalysisProgress(
  book: BookRecord,
  offered?: OfferedAnalyses,
  selections: Partial<AnalysisOptions> = {},
) {
  const { pagesAnalysisComplete, manuscriptAnalysisComplete, repetitionAnalysis } = book;
  const found = { ...book.manuscriptAnalysis };
  found.repetitionAnalysis ||= repetitionAnalysis;
  const offers = ANALYSIS_KEYS.flatMap((key) => {
    const name = offered?.[key];
    return name
      ? [{ name, missing: selections[key] && !found[name] && MAY_BE_MISSING.get(key) }]
      : [];
  });
  const results = offered
    ? offers.filter(({ missing }) => !missing).map(({ name }) => [name])
    : ALL_RESULTS;
  const steps = [
    pagesAnalysisComplete,
    manuscriptAnalysisComplete,
    ...results.map((names) => names.some((name) => found[name])),
  ];
  const completed = steps.filter(Boolean).length;
  const total = steps.length;
  return {
    completed,
    total,
    percentage: Math.round((completed / total) * 100),
    missing: offers.flatMap(({ missing }) => missing || []),
  };
}
