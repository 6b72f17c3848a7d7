import { mkdirSync, readdirSync, rmSync } from "node:fs";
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

function backupsDirFor(documentKey: string): string {
  const name = documentKey.replace(/[^A-Za-z0-9._-]/g, "_").slice(0, 80);
  // "." and ".." would lead out of the folder.
  return join(BACKUPS_FOLDER, /^\.*$/.test(name) ? "doc" : name);
}

function removeOldBackups(folder: string): void {
  // The names hold the time in a fixed width, so their order is that of the saves.
  const backups = readdirSync(folder)
    .filter((name) => name.startsWith("backup-") && name.endsWith(".docx"))
    .sort();
  for (const name of backups.slice(0, -BACKUP_RING_SIZE)) {
    try {
      rmSync(join(folder, name));
    } catch {
      // One backup too many harms nobody; the next save tries again.
    }
  }
}
