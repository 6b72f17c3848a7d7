import { randomUUID } from "node:crypto";
import {
  accessSync,
  chmodSync,
  chownSync,
  constants,
  readFileSync,
  readlinkSync,
  realpathSync,
  renameSync,
  rmSync,
  type Stats,
  statSync,
  writeFileSync,
} from "node:fs";
import { dirname, join, resolve } from "node:path";
import type { Bytes } from "../../src/services/desktopBridge";

/**
 * Writes a file whole. The old one stays until every byte of the new one is on the disk, so a full
 * disk or a crash leaves a whole file in any case. Links and access rights stay as they are.
 */
export function replaceFile(path: string, content: string | Bytes): void {
  const target = followLinks(path);
  const data =
    typeof content === "string" || ArrayBuffer.isView(content) ? content : new Uint8Array(content);
  const old = statSync(target, { throwIfNoEntry: false });
  // Renaming would replace a write-protected file too.
  if (old) accessSync(target, constants.W_OK);

  const temporary = join(dirname(target), `.quillet-${randomUUID()}.tmp`);
  try {
    writeFileSync(temporary, data, { flag: "wx", mode: old?.mode, flush: true });
    if (old) keepAccessRights(temporary, old);
    renameSync(temporary, target);
  } catch (error) {
    rmSync(temporary, { force: true });
    if (!old || !isRefusal(error)) throw error;
    overwrite(target, data);
  }
}

/** Where writing to `path` ends up, also when the file that a link names does not exist yet. */
function followLinks(path: string): string {
  try {
    return followLinks(resolve(realpathSync(dirname(path)), readlinkSync(path)));
  } catch {
    return path; // not a link
  }
}

function keepAccessRights(path: string, old: Stats): void {
  const { uid, gid } = statSync(path);
  if (uid !== old.uid || gid !== old.gid) chownSync(path, old.uid, old.gid);
  chmodSync(path, old.mode);
}

/** The folder takes no new files, or another person's file can't be made anew with its rights. */
function isRefusal(error: unknown): boolean {
  const code = error instanceof Error && "code" in error ? error.code : null;
  return code === "EACCES" || code === "EPERM";
}

function overwrite(path: string, data: string | NodeJS.ArrayBufferView): void {
  const old = readFileSync(path);
  try {
    writeFileSync(path, data, { flush: true });
  } catch (error) {
    writeFileSync(path, old, { flush: true });
    throw error;
  }
}
