import type { AppSettings } from "../../src/services/desktopBridge";
import { isRecord } from "./isRecord";
import { readJsonFile } from "./readJsonFile";
import { replaceFile } from "./replaceFile";
import { SETTINGS_FILE } from "./storePaths";

const DEFAULTS: Omit<AppSettings, "savePaths"> = {
  loggingEnabled: false,
  logsFolder: null,
  language: "en-US",
  spellCheckPaused: false,
};

/** The shell's own settings. Every call reads the file afresh, and every change writes it whole. */
export const appSettingsStore = {
  getSettings(): AppSettings {
    const stored = readJsonFile(SETTINGS_FILE) as Partial<AppSettings>;
    return {
      loggingEnabled: stored.loggingEnabled ?? DEFAULTS.loggingEnabled,
      logsFolder: stored.logsFolder ?? DEFAULTS.logsFolder,
      language: stored.language ?? DEFAULTS.language,
      spellCheckPaused: stored.spellCheckPaused ?? DEFAULTS.spellCheckPaused,
      savePaths: isRecord(stored.savePaths) ? stored.savePaths : {},
    };
  },

  setLoggingEnabled(loggingEnabled: boolean): void {
    change({ loggingEnabled });
  },

  setLogsFolder(logsFolder: string | null): void {
    change({ logsFolder });
  },

  setLanguage(language: string): void {
    change({ language });
  },

  /** Takes what the page sends, and stores whether it is true. */
  setSpellCheckPaused(paused: unknown): void {
    change({ spellCheckPaused: Boolean(paused) });
  },

  /** The file that the document was last saved to, or null. */
  getSavePath(documentKey: string): string | null {
    const { savePaths } = appSettingsStore.getSettings();
    const path = Object.hasOwn(savePaths, documentKey) ? savePaths[documentKey] : null;
    // A damaged entry would keep the book from ever being saved again.
    return typeof path === "string" ? path : null;
  },

  setSavePath(documentKey: string, path: string): void {
    const { savePaths } = appSettingsStore.getSettings();
    change({ savePaths: { ...savePaths, [documentKey]: path } });
  },
};

function change(changed: Partial<AppSettings>): void {
  try {
    const settings = { ...appSettingsStore.getSettings(), ...changed };
    replaceFile(SETTINGS_FILE, JSON.stringify(settings, null, 2));
  } catch (error) {
    console.error("[appSettingsStore] Failed to save settings:", error);
  }
}
