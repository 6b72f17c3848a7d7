import { existsSync, mkdirSync, readdirSync, statSync } from "node:fs";
import { homedir } from "node:os";
import { basename, dirname, extname, join, resolve } from "node:path";
import type { Choice, FileQuestion, FolderListing } from "./windowMessages";

/** The folders and the files of these kinds, by name; hidden ones are left out. */
export function listFolder(folder: string, { kind, extensions }: FileQuestion): FolderListing {
  const isWanted = (name: string) =>
    kind !== "folder" &&
    (extensions.includes("*") || extensions.includes(extname(name).slice(1).toLowerCase()));
  const entries = readdirSync(folder)
    .filter((name) => !name.startsWith("."))
    .map((name) => ({ name, path: join(folder, name), isFolder: isFolder(join(folder, name)) }))
    .filter(({ name, isFolder }) => isFolder || isWanted(name))
    .sort(
      (a, b) =>
        Number(b.isFolder) - Number(a.isFolder) ||
        a.name.localeCompare(b.name, undefined, { numeric: true, sensitivity: "base" }),
    );
  const parent = dirname(folder);
  return { folder, parent: parent === folder ? null : parent, entries };
}

/** What the author means by a name, a path, or a path that begins in the home folder. */
export function readChoice(folder: string, text: string, question: FileQuestion): Choice {
  const path = resolve(folder, text.trim().replace(/^~(?=$|[\\/])/, homedir()));
  try {
    if (isFolder(path)) return { type: "folder", listing: listFolder(path, question) };
    if (question.kind === "folder") {
      mkdirSync(path);
      return { type: "folder", listing: listFolder(path, question) };
    }
  } catch {
    return { type: "fault", message: `“${basename(path)}” can’t be opened.` };
  }
  const exists = existsSync(path);
  if (question.kind === "open" && !exists) {
    return { type: "fault", message: `There is no “${basename(path)}” here.` };
  }
  if (!isFolder(dirname(path))) {
    return { type: "fault", message: `There is no folder “${dirname(path)}”.` };
  }
  return { type: "file", path, exists };
}

function isFolder(path: string): boolean {
  try {
    return statSync(path).isDirectory();
  } catch {
    // It isn't there, or the system lets nobody look at it.
    return false;
  }
}
