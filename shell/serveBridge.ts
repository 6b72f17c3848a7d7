/*
 * Ties a table of operation names to the functions that carry them out and hands it to
 * handleRequests. Some entries are a store's or file module's own function; the ones written out
 * here add the main window or a follow-up step, such as building the menu anew. The list of menu
 * commands comes over a channel of its own, and saving to a bare path is offered in parity mode
 * alone.
 */
import { ipcMain } from "electron";
import type { Bytes, MenuCommand, ParitySaveResult } from "../src/services/desktopBridge";
import { handleRequests } from "./bridge/handleRequests";
import { HEARD_COMMANDS } from "./bridge/messages";
import { openDocxFile, readDocxByPath, saveDocxFile, saveDocxFileToPath } from "./files/docxFiles";
import { saveGenericFile } from "./files/exportFile";
import { writeLogLine } from "./files/logFile";
import { runPagewrightAddon } from "./pagewright/inProcess";
import { runPagewrightBridge } from "./pagewright/oneShot";
import { runPagewrightSidecar } from "./pagewright/sidecar";
import { appSettingsStore } from "./stores/appSettingsStore";
import { authStore } from "./stores/authStore";
import { replaceFile } from "./stores/replaceFile";
import { usageStore } from "./stores/usageStore";
import { buildMenu, offerCommands } from "./window/buildMenu";
import { mainWindow, pushToPage } from "./window/mainWindow";

/** Connects every operation of the bridge with the part of the shell that does it. */
export function serveBridge({ parityMode }: { parityMode: boolean }): void {
  handleRequests({
    // The window is looked up at each call, through the live import. Passing its value here would
    // tie the operation to whatever mainWindow held when the bridge was set up.
    openFile: () => openDocxFile(mainWindow),
    saveFile: (bytes, defaultName) => saveDocxFile(mainWindow, bytes, defaultName),
    saveFileToPath: (bytes, documentKey, defaultName, saveAs) =>
      saveDocxFileToPath(mainWindow, bytes, documentKey, defaultName, saveAs),
    saveFileGeneric: (bytes, defaultName) => saveGenericFile(mainWindow, bytes, defaultName),
    readFilePath: readDocxByPath,

    getToken: authStore.getToken,
    setToken: authStore.setToken,
    clearToken: authStore.clearToken,
    recordLogin: usageStore.recordLogin,
    getLoginEvents: usageStore.getLogins,

    writeLog: writeLogLine,
    getLoggingState: appSettingsStore.getSettings,
    // Stored first, because buildMenu ticks the language that it reads from the settings.
    updateLanguage(language) {
      appSettingsStore.setLanguage(language);
      buildMenu();
    },
    getSpellCheckPaused: () => appSettingsStore.getSettings().spellCheckPaused,
    setSpellCheckPaused(paused) {
      appSettingsStore.setSpellCheckPaused(paused);
      // Converted as the store does it, so a 1 is both stored and announced as true. The store
      // catches a failed write itself, so the page is told even then.
      pushToPage("spellCheckPausedChanged", Boolean(paused));
    },

    runPagewrightBridge,
    runPagewrightSidecar,
    runPagewrightAddon,
  });
  // Each list replaces the one before it.
  ipcMain.handle(HEARD_COMMANDS, (_event, commands: MenuCommand[]) => offerCommands(commands));
  if (parityMode) handleRequests({ paritySaveAs });
}

function paritySaveAs(bytes: Bytes, path: string): ParitySaveResult {
  // replaceFile throws when it can't write. The caller gets that as a result with ok false, not as
  // a rejected call.
  try {
    replaceFile(path, bytes);
    return { ok: true, path, bytes: bytes.byteLength };
  } catch (error) {
    return { ok: false, error: error instanceof Error ? error.message : String(error) };
  }
}
