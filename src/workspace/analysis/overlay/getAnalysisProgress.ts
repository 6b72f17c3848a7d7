import type { BookRecord } from "../../../services/records/bookRecord";

/** Each counts once, under whichever of its names the service has stored it. */
const RESULTS = [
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

/** The results, and that the pages and the whole are through. */
const ANALYSIS_TOTAL_STEPS = RESULTS.length + 2;

/** How much of all that can be found out about a book has been. */
export function getAnalysisProgress(book: BookRecord) {
  const { pagesAnalysisComplete, manuscriptAnalysisComplete, repetitionAnalysis } = book;
  const found = { ...book.manuscriptAnalysis };
  found.repetitionAnalysis ||= repetitionAnalysis;
  const steps = [
    pagesAnalysisComplete,
    manuscriptAnalysisComplete,
    ...RESULTS.map((names) => names.some((name) => found[name])),
  ];
  const completed = steps.filter(Boolean).length;
  const percentage = Math.round((completed / ANALYSIS_TOTAL_STEPS) * 100);
  return { completed, total: ANALYSIS_TOTAL_STEPS, percentage };
}
