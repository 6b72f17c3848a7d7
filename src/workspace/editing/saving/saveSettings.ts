import { updateUserSettings } from "../../../services/endpoints/account";
import type { UserSettingsUpdate } from "../../../services/records/userSettings";
import type { AuthorSession } from "../screenParts";

/** Stores what the preferences dialog hands over. */
export async function saveSettings(
  settings: UserSettingsUpdate,
  { token, userEmail, onUserRefresh }: AuthorSession,
): Promise<void> {
  try {
    const saved = await updateUserSettings(settings, token, userEmail);
    // The menu only shows it.
    if (saved.language) window.DesktopBridge?.updateLanguage?.(saved.language).catch(() => {});
    // Older services answer only the first preferences: what was sent holds for the others.
    const { sensitivityLens, language, displayTheme, writingIntelligenceEnabled, ...others } =
      settings;
    onUserRefresh(others);
  } catch (error) {
    console.error("[ManuscriptViewerLite] Failed to save settings:", error);
  }
}
