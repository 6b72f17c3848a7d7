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

/** How much of all that the service can find out about a book has been. */
export function getAnalysisProgress(book: BookRecord, offered?: OfferedAnalyses) {
  const { pagesAnalysisComplete, manuscriptAnalysisComplete, repetitionAnalysis } = book;
  const found = { ...book.manuscriptAnalysis };
  found.repetitionAnalysis ||= repetitionAnalysis;
  const results = offered ? Object.values(offered).map((name) => [name]) : ALL_RESULTS;
  const steps = [
    pagesAnalysisComplete,
    manuscriptAnalysisComplete,
    ...results.map((names) => names.some((name) => found[name])),
  ];
  const completed = steps.filter(Boolean).length;
  const total = steps.length;
  return { completed, total, percentage: Math.round((completed / total) * 100) };
}
