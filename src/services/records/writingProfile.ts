/** What the author's writing sessions show together. */
export interface WritingProfile {
  /** 0 means that there is nothing to show yet. */
  totalSessions?: number;
  totalWordsWritten?: number;
  avgWpm?: number;
  /** From 0 to 1. */
  avgCorrectionRate?: number;
  /** Newest week first. */
  weeklyStats?: WeeklyWritingStats[];
  styleSummary?: {
    preferredTimeOfDay?: string;
    avgSessionDurationMs?: number;
    avgPauseFrequency?: number;
  };
  topMistakes?: { original: string; corrected: string; count: number }[];
}

export interface WeeklyWritingStats {
  /** The week's first day, as YYYY-MM-DD. */
  weekStart: string;
  avgWpm?: number;
  totalWords?: number;
  /** From 0 to 100. */
  focusScore?: number;
}
