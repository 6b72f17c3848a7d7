import type { UserProfile } from "../../../services/records/userProfile";
import {
  DEFAULT_USER_SETTINGS as DEFAULTS,
  type UserSettingsUpdate,
} from "../../../services/records/userSettings";

/** The author's settings as they are, to be sent with the one that changes. */
export const settingsSnapshot = (
  user: UserProfile,
  clipboardHistoryEnabled: boolean,
): UserSettingsUpdate => ({
  // An empty text is no choice.
  sensitivityLens: user.sensitivityLens || DEFAULTS.sensitivityLens,
  language: user.language || DEFAULTS.language,
  pdfViewMode: user.pdfViewMode || DEFAULTS.pdfViewMode,
  currency: user.currency || DEFAULTS.currency,
  animationStyle: user.animationStyle || DEFAULTS.animationStyle,
  displayTheme: user.displayTheme || DEFAULTS.displayTheme,
  writingIntelligenceEnabled:
    user.writingIntelligenceEnabled ?? DEFAULTS.writingIntelligenceEnabled,
  cursorEffectsEnabled: user.cursorEffectsEnabled ?? DEFAULTS.cursorEffectsEnabled,
  cursorEffectStyle: user.cursorEffectStyle ?? DEFAULTS.cursorEffectStyle,
  cursorEffectSpeedMode: user.cursorEffectSpeedMode ?? DEFAULTS.cursorEffectSpeedMode,
  cursorEffectSize: user.cursorEffectSize ?? DEFAULTS.cursorEffectSize,
  caretShape: user.caretShape ?? DEFAULTS.caretShape,
  typewriterSoundEnabled: user.typewriterSoundEnabled ?? DEFAULTS.typewriterSoundEnabled,
  clipboardHistoryEnabled,
});
