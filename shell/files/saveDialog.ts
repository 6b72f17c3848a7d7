import { existsSync } from "node:fs";
import { basename, dirname, resolve } from "node:path";
import { app, type BrowserWindow, dialog, type FileFilter } from "electron";
import type { Bytes } from "../../src/services/desktopBridge";
import { replaceFile } from "../stores/replaceFile";

interface SaveQuestion {
  title: string;
  /** A name or a whole path. */
  startAt: string;
  /** The first one is the file's own kind. */
  filters: [FileFilter, ...FileFilter[]];
}

/** Of the file that the author saved last. */
let lastFolder = "";

/**
 * The path that the author picks, or null. It has the ending of the file's kind, also when the
 * author typed none, and names no existing file that the author has not agreed to replace.
 */
export async function chooseSavePath(
  window: BrowserWindow,
  { title, startAt, filters }: SaveQuestion,
): Promise<string | null> {
  const { canceled, filePath } = await dialog.showSaveDialog(window, {
    title,
    defaultPath: resolve(usualFolder(), startAt),
    filters,
    properties: ["showOverwriteConfirmation"],
  });
  if (canceled || !filePath) return null;
  lastFolder = dirname(filePath);

  const extension = filters[0].extensions[0];
  if (extension === "*" || filePath.toLowerCase().endsWith(`.${extension}`)) return filePath;
  const named = `${filePath}.${extension}`;
  // The dialog saw another name, so it has not asked about this file yet.
  return existsSync(named) ? chooseSavePath(window, { title, startAt: named, filters }) : named;
}

/** Where a file goes that has no place yet. */
function usualFolder(): string {
  return [lastFolder, app.getPath("documents")].find(existsSync) ?? app.getPath("home");
}

/** Whether it was written. The file that was there before stays when it was not. */
export async function writeChosenFile(
  window: BrowserWindow,
  path: string,
  bytes: Bytes,
): Promise<boolean> {
  try {
    replaceFile(path, bytes);
    return true;
  } catch (error) {
    console.error("[fileHandler] Failed to save file:", error);
    // Only here is known that the author has not given up himself.
    await dialog.showMessageBox(window, {
      type: "warning",
      ...explainFailure(basename(path), (error as NodeJS.ErrnoException).code),
    });
    return false;
  }
}

function explainFailure(name: string, code: string | undefined) {
  switch (code) {
    case "EBUSY": // Windows lets nobody write over a file that Word shows.
      return {
        message: `“${name}” is open in another program.`,
        detail: "Close it there, then save again.",
      };
    case "ENOSPC":
      return { message: `“${name}” was not saved: the disk is full.` };
    default:
      return {
        message: `“${name}” was not saved.`,
        detail: "Nothing can be written there. Choose another place.",
      };
  }
}
