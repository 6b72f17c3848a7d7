import type { AiHelperPrefs } from "./aiHelperPrefs";

/** The author's preferences. A sender leaves out what it does not set, the service what it lacks. */
export interface UserSettingsUpdate {
  sensitivityLens?: string;
  language?: string;
  pdfViewMode?: string;
  currency?: string;
  animationStyle?: string;
  displayTheme?: string;
  writingIntelligenceEnabled?: boolean;
  cursorEffectsEnabled?: boolean;
  cursorEffectStyle?: string;
  cursorEffectSpeedMode?: string;
  cursorEffectSize?: number;
  caretShape?: string;
  worldMapBackground?: string;
  typewriterSoundEnabled?: boolean;
  clipboardHistoryEnabled?: boolean;
  aiHelperPrefs?: AiHelperPrefs;
}

/** What holds for a preference that the profile lacks. The AI helper knows its own defaults. */
export const DEFAULT_USER_SETTINGS = {
  sensitivityLens: "global",
  language: "en-US",
  pdfViewMode: "standard",
  currency: "USD",
  animationStyle: "matrix",
  displayTheme: "default",
  writingIntelligenceEnabled: false,
  cursorEffectsEnabled: false,
  cursorEffectStyle: "particle",
  cursorEffectSpeedMode: "adaptive",
  cursorEffectSize: 1,
  caretShape: "line",
  worldMapBackground: "grid",
  typewriterSoundEnabled: true,
  clipboardHistoryEnabled: false,
} satisfies UserSettingsUpdate;
