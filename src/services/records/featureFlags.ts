import type { AnalysisKey } from "./analysisOptions";

/** What the service has switched on. */
export interface FeatureFlags {
  codexEnabled: boolean;
  quilldeskEnabled: boolean;
  engineSelectionEnabled: boolean;
  characterChatEnabled: boolean;
  /** Nobody has an account yet: whoever signs in gets one. */
  firstSignIn?: boolean;
  /** What the writing helper and the What-If chat lack, for the author; missing where they can answer. */
  missingModel?: string;
  /** The server that gets what the author asks about, such as "localhost:8000". */
  modelServer?: string;
  /** The analyses that are made, and the name of each one's result. Missing where all are. */
  analyses?: OfferedAnalyses;
}

export type OfferedAnalyses = Partial<Record<AnalysisKey, string>>;
