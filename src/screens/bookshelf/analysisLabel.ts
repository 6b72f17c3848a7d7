/*
 * Sums up the analysis of a book as one coloured label and a list of badges. The label goes by the
 * flags of the record, from the most advanced stage down, and consults the service's status only
 * once the manuscript analysis is complete. The badges go by the status alone, so a book without a
 * status has none.
 */
import type { BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";

interface AnalysisLabel {
  text: string;
  color: "danger" | "warning" | "success" | "info" | "muted";
}

const ERROR: AnalysisLabel = { text: "Analysis error", color: "danger" };
const ISSUE: AnalysisLabel = { text: "Analysis Issue", color: "danger" };
const COMPLETE: AnalysisLabel = { text: "Analysis complete", color: "success" };

/** How far the analysis of a book is. There is no status when its request failed: then the record counts. */
export function analysisLabel(book: BookRecord, status: BookStatus | undefined): AnalysisLabel {
  if (book.manuscriptAnalysisComplete) return finishedAnalysisLabel(book, status);
  if (book.pagesAnalysisComplete) return { text: "Page analysis done", color: "info" };
  // An empty `manuscriptAnalysis` object is truthy and counts as partial, whereas an empty
  // `pageCritiques` list has length 0 and doesn't.
  if (book.manuscriptAnalysis || book.pageCritiques?.length) {
    return { text: "Partial analysis", color: "warning" };
  }
  return { text: "No analysis yet", color: "muted" };
}

function finishedAnalysisLabel(book: BookRecord, status: BookStatus | undefined): AnalysisLabel {
  if (!status) return COMPLETE;
  if (status.analysisError) return ERROR;
  const options = status.analysisOptionStatus ?? {};
  const all = Object.values(options);
  if (all.length === 0) return hasStoredResults(book, status) ? COMPLETE : ISSUE;
  // Options are listed here, but none has data. Stored results then keep the book from being an
  // issue, yet the next check can't find its two options and makes it "Analysis partial".
  if (!all.some((option) => option.hasData) && !hasStoredResults(book, status)) return ISSUE;
  return options.tensionConflictAnalysis?.hasData && options.worldbuilding?.hasData
    ? COMPLETE
    : { text: "Analysis partial", color: "warning" };
}

/**
 * Counts keys, so an empty `manuscriptAnalysis` is no result here, unlike in `analysisLabel`.
 */
const hasStoredResults = (book: BookRecord, status: BookStatus) =>
  Object.keys(book.manuscriptAnalysis ?? {}).length > 0 ||
  Boolean(status.lastAnalysisRunSummary) ||
  Boolean(book.pageCritiques?.length);

interface AnalysisBadge {
  key: string;
  label: string;
  color: "amber" | "orange" | "blue" | "green";
}

/**
 * Badges appear in the order of this list, and each `key` has to match one in
 * `analysisOptionStatus`.
 */
const BADGE_CONFIG: readonly AnalysisBadge[] = [
  { key: "tensionConflictAnalysis", label: "Tension", color: "amber" },
  { key: "pacingAnalysis", label: "Pacing", color: "orange" },
  { key: "worldbuilding", label: "Worldbuilding", color: "blue" },
  { key: "fullCritique", label: "Full Critique", color: "blue" },
  { key: "characterAnalysis", label: "Character", color: "blue" },
  { key: "nlpAnalysis", label: "NLP", color: "blue" },
  { key: "spellingAnalysis", label: "Spelling", color: "green" },
];

/** The analyses that have left results. */
export const getAnalysisBadges = (status: BookStatus | undefined) =>
  BADGE_CONFIG.filter(({ key }) => status?.analysisOptionStatus?.[key]?.hasData);
