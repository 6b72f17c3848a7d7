import { DEFAULT_AI_HELPER_PREFS } from "./aiHelperPrefs";

/** What holds for a preference that the author has not chosen. They are sent in this order. */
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
  aiHelperPrefs: DEFAULT_AI_HELPER_PREFS,
};

/** All preferences of an author. */
export type UserSettings = typeof DEFAULT_USER_SETTINGS;

/** A sender leaves out what it does not set, the service what it lacks. */
export type UserSettingsUpdate = Partial<UserSettings>;

export function settingsOf(user: UserSettingsUpdate): UserSettings {
  const settings = fillIn(user, DEFAULT_USER_SETTINGS);
  settings.aiHelperPrefs = { ...DEFAULT_AI_HELPER_PREFS, ...user.aiHelperPrefs };
  for (const name of NEVER_EMPTY) settings[name] ||= DEFAULT_USER_SETTINGS[name];
  return settings;
}

/** An empty text is no choice here. */
const NEVER_EMPTY = [
  "sensitivityLens",
  "language",
  "pdfViewMode",
  "currency",
  "animationStyle",
] as const;

/** The fields of `usual`, each with its value in `chosen` where that has one. */
export function fillIn<Fields extends object>(chosen: Partial<Fields>, usual: Fields): Fields {
  const fields = { ...usual };
  for (const name in usual) fields[name] = chosen[name] ?? usual[name];
  return fields;
}
