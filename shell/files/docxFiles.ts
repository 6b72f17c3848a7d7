import { existsSync, readFileSync } from "node:fs";
import { basename, dirname } from "node:path";
import { type BrowserWindow, dialog, type FileFilter } from "electron";
import type { Bytes, OpenedFile, SaveToPathResult } from "../../src/services/desktopBridge";
import { appSettingsStore } from "../stores/appSettingsStore";
import { isChangedSinceSave, writeBackupCopy } from "./backups";
import { chooseSavePath, writeChosenFile } from "./saveDialog";

const WORD_DOCUMENTS: FileFilter = { name: "Word Documents", extensions: ["docx"] };

// Without a window there is no dialog, as if the author had chosen nothing.

/** The file that the author picks, or null. Throws when it can't be read. */
export async function openDocxFile(window: BrowserWindow | null): Promise<OpenedFile | null> {
  if (!window) return null;
  const { canceled, filePaths } = await dialog.showOpenDialog(window, {
    title: "Open Manuscript",
    filters: [WORD_DOCUMENTS],
    properties: ["openFile"],
  });
  const path = filePaths[0];
  return canceled || !path ? null : readWhole(path);
}

/** Null when the file can't be read. */
export function readDocxByPath(path: string): OpenedFile | null {
  try {
    return readWhole(path);
  } catch (error) {
    console.error("[fileHandler] Failed to read file by path:", error);
    return null;
  }
}

/** Asks for a path, and answers whether the file was written there. */
export async function saveDocxFile(
  window: BrowserWindow | null,
  bytes: Bytes,
  defaultName: string,
): Promise<boolean> {
  if (!window) return false;
  const path = await askForDocxPath(window, defaultName);
  return path !== null && writeChosenFile(window, path, bytes);
}

/**
 * Saves where the document was saved before; asks the first time, or always with `saveAs`, and before it
 * replaces what another program has written there.
 */
export async function saveDocxFileToPath(
  window: BrowserWindow | null,
  bytes: Bytes,
  documentKey: string,
  defaultName: string,
  saveAs: boolean,
): Promise<SaveToPathResult> {
  const nothingSaved = { saved: false, path: null } as const;
  if (!window) return nothingSaved;

  const remembered = appSettingsStore.getSavePath(documentKey);
  const path =
    remembered !== null &&
    !saveAs &&
    existsSync(dirname(remembered)) &&
    (!isChangedSinceSave(documentKey, remembered) || (await agreesToReplace(window, remembered)))
      ? remembered
      : await askForDocxPath(window, remembered ?? defaultName);
  if (path === null || !(await writeChosenFile(window, path, bytes))) return nothingSaved;

  appSettingsStore.setSavePath(documentKey, path);
  writeBackupCopy(documentKey, bytes);
  return { saved: true, path };
}

/** The author may have written there in another program, or the publisher's editor has. */
async function agreesToReplace(window: BrowserWindow, path: string): Promise<boolean> {
  const { response } = await dialog.showMessageBox(window, {
    type: "warning",
    message: `“${basename(path)}” was changed in another program.`,
    detail: "If you replace it, those changes are lost.",
    buttons: ["Replace", "Save Elsewhere"],
    defaultId: 1,
    cancelId: 1,
  });
  return response === 0;
}

function askForDocxPath(window: BrowserWindow, startAt: string): Promise<string | null> {
  return chooseSavePath(window, { title: "Save Manuscript", startAt, filters: [WORD_DOCUMENTS] });
}

function readWhole(path: string): OpenedFile {
  // A copy of its own: behind a small Buffer lie the bytes of other files too.
  return { buffer: new Uint8Array(readFileSync(path)), name: basename(path) };
}
