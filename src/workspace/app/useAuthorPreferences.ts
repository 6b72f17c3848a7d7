import { useEffect, useLayoutEffect } from "react";
import { syncAiHelperPrefsFromUser } from "../../plugins/aiHelper/assist/aiHelperPrefs";
import type { AppState } from "./AppStore";

const THEMES = ["default", "dark", "light"];

/** Dresses the page as the signed-in author likes it, and tells the writing helper how to be. */
export function useAuthorPreferences({ screen, user }: Pick<AppState, "screen" | "user">): void {
  const { displayTheme = "", aiHelperPrefs } = user ?? {};
  const theme = THEMES.includes(displayTheme) ? displayTheme : "default";
  const isKnown = screen !== "loading";
  useLayoutEffect(() => {
    if (!isKnown) return;
    document.documentElement.dataset.theme = theme;
    try {
      localStorage.setItem("displayTheme", theme); // the page starts in it the next time
    } catch {
      // A page without storage starts in the usual one.
    }
  }, [isKnown, theme]);
  useEffect(() => syncAiHelperPrefsFromUser(aiHelperPrefs), [aiHelperPrefs]);
}
