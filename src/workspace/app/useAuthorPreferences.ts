import { useEffect, useLayoutEffect } from "react";
import { syncAiHelperPrefsFromUser } from "../../plugins/aiHelper/assist/aiHelperPrefs";
import type { UserProfile } from "../../services/records/userProfile";

const THEMES: readonly unknown[] = ["default", "dark", "light"];

/** Dresses the page as the signed-in author likes it, and tells the writing helper how to be. */
export function useAuthorPreferences(user: UserProfile | undefined): void {
  const { displayTheme, aiHelperPrefs } = user ?? {};
  const theme = THEMES.includes(displayTheme) ? displayTheme : "default";
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme;
  }, [theme]);
  useEffect(() => syncAiHelperPrefsFromUser(aiHelperPrefs), [aiHelperPrefs]);
}
