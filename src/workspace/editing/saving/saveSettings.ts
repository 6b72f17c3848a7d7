import { updateUserSettings } from "../../../services/endpoints/account";
import type { UserSettingsUpdate } from "../../../services/records/userSettings";
import type { AuthorSession } from "../screenParts";

/** Stores what the preferences dialog hands over. */
export async function saveSettings(
  settings: UserSettingsUpdate,
  { token, userEmail, onUserRefresh }: AuthorSession,
): Promise<void> {
  try {
    const { language } = await updateUserSettings(settings, token, userEmail);
    // The menu only shows it.
    if (language) window.DesktopBridge?.updateLanguage?.(language).catch(() => {});
    // The profile may lack these: what was sent holds.
    onUserRefresh({
      cursorEffectsEnabled: settings.cursorEffectsEnabled,
      cursorEffectStyle: settings.cursorEffectStyle,
      cursorEffectSpeedMode: settings.cursorEffectSpeedMode,
      cursorEffectSize: settings.cursorEffectSize,
      caretShape: settings.caretShape,
      worldMapBackground: settings.worldMapBackground,
      typewriterSoundEnabled: settings.typewriterSoundEnabled,
      aiHelperPrefs: settings.aiHelperPrefs,
    });
  } catch (error) {
    console.error("[ManuscriptViewerLite] Failed to save settings:", error);
  }
}
