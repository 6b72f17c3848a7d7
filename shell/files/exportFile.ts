/*
 * Writes an export where the author chooses, with the file's kind taken from the ending of its
 * default name.
 */
import { extname } from "node:path";
import type { BrowserWindow, FileFilter } from "electron";
import type { Bytes } from "../../src/services/desktopBridge";
import { chooseSavePath, writeChosenFile } from "./saveDialog";

const KIND_NAMES = new Map([
  ["pdf", "PDF Documents"],
  ["docx", "Word Documents"],
]);

/** Asks where to put a file of any kind, and answers whether it was written there. */
export async function saveGenericFile(
  window: BrowserWindow | null,
  bytes: Bytes,
  defaultName: string,
): Promise<boolean> {
  if (!window) return false;
  // The file's own kind comes first, because chooseSavePath adds that ending to a name typed
  // without it.
  const path = await chooseSavePath(window, {
    title: "Export",
    startAt: defaultName,
    filters: [fileKind(defaultName), { name: "All Files", extensions: ["*"] }],
  });
  return path !== null && writeChosenFile(window, path, bytes);
}

function fileKind(name: string): FileFilter {
  // "Novel.PDF" gives "pdf"; "Novel." and ".novel" give "*", for which no ending is added.
  const extension = extname(name).slice(1).toLowerCase() || "*";
  return { name: KIND_NAMES.get(extension) ?? "Files", extensions: [extension] };
}
