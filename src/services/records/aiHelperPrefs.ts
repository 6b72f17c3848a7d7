export type AiProfileId = "editor" | "proofreader" | "coach" | "creative";

export type AiToneId =
  "none" | "punchy" | "gentle" | "clinical" | "emotional" | "natural" | "literary";

export type AiStrengthId = "correct" | "polish" | "improve" | "rewrite";

/** How the author wants the writing helper to be. */
export interface AiHelperPrefs {
  enabled: boolean;
  /** Offer a suggestion after a pause in typing. */
  autoSuggest: boolean;
  /** How long the pause is. */
  pauseMs: number;
  /** The least time between two offers. */
  cooldownMs: number;
  profile: AiProfileId;
  tone: AiToneId;
  strength: AiStrengthId;
  preserveVoice: boolean;
}

export const DEFAULT_AI_HELPER_PREFS: AiHelperPrefs = {
  enabled: true,
  autoSuggest: true,
  pauseMs: 3000,
  cooldownMs: 60_000,
  profile: "editor",
  tone: "none",
  strength: "polish",
  preserveVoice: true,
};
