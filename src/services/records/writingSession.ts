/** How the author wrote in one book between opening and leaving it. Times are milliseconds. */
export interface WritingSession {
  sessionId: string;
  bookId: string;
  startTime: number;
  endTime: number;
  durationMs: number;
  wordsTyped: number;
  wordsDeleted: number;
  netWordsAdded: number;
  avgWpm: number;
  peakWpm: number;
  /** Characters deleted for each hundred typed. */
  backspaceRate: number;
  pauseEvents: PauseEvent[];
  correctionEvents: CorrectionEvent[];
  paragraphMetrics: ParagraphMetric[];
  moodSnapshot: {
    detectedMood: WritingMood;
    avgSpeed: number;
    /** Characters deleted for each one typed. */
    deletionRatio: number;
    pauseRatio: number;
    rhythmVariance: number;
  };
}

export type WritingMood =
  "flowing" | "analytical" | "creative" | "struggling" | "frustrated" | "tired";

export interface PauseEvent {
  position: number;
  durationMs: number;
  /** Some of the text around the position. */
  textContext: string;
}

export interface CorrectionEvent {
  original: string;
  corrected: string;
  position: number;
}

export interface ParagraphMetric {
  /** From 0, in the order in which the paragraphs were first touched. */
  paraIndex: number;
  from: number;
  to: number;
  avgWpm: number;
  pauseCount: number;
  totalPauseMs: number;
  backspaceCount: number;
  correctionCount: number;
  /** From 0 to 100. */
  confidenceScore: number;
}
