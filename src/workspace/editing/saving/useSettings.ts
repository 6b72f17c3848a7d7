/*
 * Keeps the clipboard history switch in local state, and sends changes of it and of the language
 * to the service along with a snapshot of the author's other settings. Once a request succeeds,
 * onUserRefresh passes the news on; a failed one is only logged.
 */
import { useCallback, useEffect, useEffectEvent, useState } from "react";
import { updateUserSettings } from "../../../services/endpoints/account";
import type { AuthorSession } from "../screenParts";
import { settingsSnapshot } from "./settingsSnapshot";

/** The author's settings that are changed while a book is open. */
export function useSettings({ token, userEmail, user, onUserRefresh }: AuthorSession) {
  const [clipboardHistoryEnabled, setClipboardHistoryEnabled] = useState(
    user.clipboardHistoryEnabled ?? false,
  );

  const toggleClipboardHistory = useCallback(async () => {
    const isEnabled = !clipboardHistoryEnabled;
    setClipboardHistoryEnabled(isEnabled);
    const { cursorEffectSize: _, ...settings } = settingsSnapshot(user, isEnabled);
    try {
      await updateUserSettings(settings, token, userEmail);
      onUserRefresh({ clipboardHistoryEnabled: isEnabled });
    } catch (error) {
      console.error("[ManuscriptViewerLite] Failed to save clipboard history setting:", error);
    }
  }, [clipboardHistoryEnabled, user, token, userEmail, onUserRefresh]);

  // As an effect event it reads the latest user and switch, so the subscription below can be made
  // once and still sends current settings.
  const changeLanguage = useEffectEvent(async (language: string) => {
    const settings = { ...settingsSnapshot(user, clipboardHistoryEnabled), language };
    try {
      await updateUserSettings(settings, token, userEmail);
      onUserRefresh();
    } catch (error) {
      console.error("[ManuscriptViewerLite] Failed to save language setting:", error);
    }
  });
  // Whatever the bridge returns from subscribing becomes the cleanup of the effect.
  useEffect(
    () => window.DesktopBridge?.onLanguageChanged?.((language) => void changeLanguage(language)),
    [],
  );
  return { clipboardHistoryEnabled, toggleClipboardHistory };
}
