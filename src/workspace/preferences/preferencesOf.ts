import type { UserProfile } from "../../services/records/userProfile";
import { settingsOf } from "../../services/records/userSettings";

/** What the author chooses in the preferences, in the order in which it is sent. */
export type Preferences = ReturnType<typeof preferencesOf>;

export function preferencesOf(user: UserProfile) {
  const { pdfViewMode, currency, animationStyle, clipboardHistoryEnabled, ...preferences } =
    settingsOf(user);
  return preferences;
}

/** Both have their fields in the same order. */
export const arePreferencesEqual = (some: Preferences, others: Preferences) =>
  JSON.stringify(some) === JSON.stringify(others);

/** Gives a preference to the field that sets it. */
export type ControlOf = <Name extends keyof Preferences>(
  name: Name,
) => { value: Preferences[Name]; onChange: (value: Preferences[Name]) => void };
