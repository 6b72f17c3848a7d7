/** The analyses that the service offers, in the order in which they are sent. */
export const ANALYSIS_KEYS = [
  "plotAnalysis",
  "pacing",
  "dialogue",
  "dialogueDistinctiveness",
  "marketAnalysis",
  "readability",
  "worldbuilding",
  "characterAnalysis",
  "audiencePersonaAnalysis",
  "sensitivityAnalysis",
  "tensionConflictAnalysis",
  "nlpAnalysis",
  "fullCritique",
  "consistencyAnalysis",
  "spellingAnalysis",
  "repetitionAnalysis",
  "factChecker",
  "themeSymbolismAnalysis",
  "showTellAnalysis",
  "originalityAnalysis",
] as const;

export type AnalysisKey = (typeof ANALYSIS_KEYS)[number];

/** Which analyses the author wants. */
export type AnalysisOptions = Record<AnalysisKey, boolean>;
