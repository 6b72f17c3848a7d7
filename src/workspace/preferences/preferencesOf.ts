import { DEFAULT_AI_HELPER_PREFS } from "../../plugins/aiHelper/assist/aiHelperPrefs";
import type { UserProfile } from "../../services/records/userProfile";
import {
  DEFAULT_USER_SETTINGS as DEFAULTS,
  type UserSettingsUpdate,
} from "../../services/records/userSettings";

/** What the author chooses in the preferences, in the order in which it is sent. */
export type Preferences = Required<
  Omit<
    UserSettingsUpdate,
    "pdfViewMode" | "currency" | "animationStyle" | "clipboardHistoryEnabled"
  >
>;

export const preferencesOf = (user: UserProfile): Preferences => ({
  sensitivityLens: user.sensitivityLens || DEFAULTS.sensitivityLens,
  language: user.language || DEFAULTS.language,
  displayTheme: user.displayTheme ?? DEFAULTS.displayTheme,
  writingIntelligenceEnabled:
    user.writingIntelligenceEnabled ?? DEFAULTS.writingIntelligenceEnabled,
  cursorEffectsEnabled: user.cursorEffectsEnabled ?? DEFAULTS.cursorEffectsEnabled,
  cursorEffectStyle: user.cursorEffectStyle ?? DEFAULTS.cursorEffectStyle,
  cursorEffectSpeedMode: user.cursorEffectSpeedMode ?? DEFAULTS.cursorEffectSpeedMode,
  cursorEffectSize: user.cursorEffectSize ?? DEFAULTS.cursorEffectSize,
  caretShape: user.caretShape ?? DEFAULTS.caretShape,
  worldMapBackground: user.worldMapBackground ?? DEFAULTS.worldMapBackground,
  typewriterSoundEnabled: user.typewriterSoundEnabled ?? DEFAULTS.typewriterSoundEnabled,
  aiHelperPrefs: { ...DEFAULT_AI_HELPER_PREFS, ...user.aiHelperPrefs },
});

/** Both have their fields in the same order. */
export const arePreferencesEqual = (some: Preferences, others: Preferences) =>
  JSON.stringify(some) === JSON.stringify(others);
