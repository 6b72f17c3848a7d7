import { mkdirSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Bytes } from "../../src/services/desktopBridge";
import { replaceFile } from "../stores/replaceFile";
import { BACKUPS_FOLDER } from "../stores/storePaths";

const BACKUP_RING_SIZE = 10;

/** Keeps a copy beside those of the last saves. Answers its path, or null when it failed. */
export function writeBackupCopy(documentKey: string, bytes: Bytes): string | null {
  try {
    const folder = backupsDirFor(documentKey);
    mkdirSync(folder, { recursive: true });
    const path = join(folder, `backup-${new Date().toISOString().replace(/[:.]/g, "-")}.docx`);
    replaceFile(path, bytes);
    removeOldBackups(folder);
    return path;
  } catch (error) {
    console.error("[fileHandler] Backup copy failed:", error);
    return null;
  }
}

/** Whether the file holds something else than what the document was last saved with, as far as is known. */
export function isChangedSinceSave(documentKey: string, path: string): boolean {
  const folder = backupsDirFor(documentKey);
  try {
    const latest = listBackups(folder).at(-1);
    return latest !== undefined && !readFileSync(path).equals(readFileSync(join(folder, latest)));
  } catch {
    return false; // One of them is not there.
  }
}

function backupsDirFor(documentKey: string): string {
  const name = documentKey.replace(/[^A-Za-z0-9._-]/g, "_").slice(0, 80);
  // "." and ".." would lead out of the folder.
  return join(BACKUPS_FOLDER, /^\.*$/.test(name) ? "doc" : name);
}

function removeOldBackups(folder: string): void {
  for (const name of listBackups(folder).slice(0, -BACKUP_RING_SIZE)) {
    try {
      rmSync(join(folder, name));
    } catch {
      // One backup too many harms nobody; the next save tries again.
    }
  }
}

/** The names hold the time in a fixed width, so their order is that of the saves. */
function listBackups(folder: string): string[] {
  return readdirSync(folder)
    .filter((name) => name.startsWith("backup-") && name.endsWith(".docx"))
    .sort();
}
