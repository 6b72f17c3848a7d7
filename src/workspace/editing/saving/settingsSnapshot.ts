import type { UserProfile } from "../../../services/records/userProfile";
import {
  DEFAULT_USER_SETTINGS,
  settingsOf,
  type UserSettingsUpdate,
} from "../../../services/records/userSettings";

/** The author's settings as they are, to be sent with the one that changes. */
export function settingsSnapshot(
  user: UserProfile,
  clipboardHistoryEnabled: boolean,
): UserSettingsUpdate {
  const { worldMapBackground, aiHelperPrefs, ...settings } = settingsOf(user);
  const displayTheme = settings.displayTheme || DEFAULT_USER_SETTINGS.displayTheme;
  return { ...settings, displayTheme, clipboardHistoryEnabled };
}
