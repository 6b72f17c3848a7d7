/** How far the analysis of a book is. */
export interface BookStatus {
  manuscriptAnalysisComplete?: boolean;
  /** Present when the last analysis failed. */
  analysisError?: { message?: string };
  /** Present while an analysis runs. */
  analysisProgress?: { current?: number; total?: number; status?: string };
  /** Present when a run has left results. */
  lastAnalysisRunSummary?: Record<string, unknown>;
  /** By the keys of the analysis options, and "pacingAnalysis". */
  analysisOptionStatus?: Record<string, { hasData?: boolean }>;
}

/** How far a job over the single pages of a book is. */
export interface BatchJobStatus {
  /** "completed", "failed", or another text while the job runs. */
  state?: string;
  error?: string;
  processedPages?: number;
  totalPages?: number;
}
