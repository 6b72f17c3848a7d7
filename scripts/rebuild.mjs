import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";

// This runs before every start: it loads nothing but Node itself.

/** Runs `build`, which makes `folder`, unless that was made from the same contents. */
export async function rebuild(folder, contents, build) {
  const record = join(folder, ".built-from");
  const wanted = createHash("sha256").update(JSON.stringify(contents)).digest("hex");
  if (existsSync(record) && readFileSync(record, "utf8") === wanted) return;
  // A build that is broken off leaves none.
  rmSync(record, { force: true });
  await build();
  writeFileSync(record, wanted);
}

/** Stands for the names and contents of all files in a folder, and in those below it. */
export function hashFolder(folder) {
  const files = readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name));
  return hashFiles(files);
}

export function hashFiles(paths) {
  const hash = createHash("sha256");
  for (const path of paths.sort()) {
    const content = readFileSync(path);
    hash.update(`${path}\0${content.length}\0`).update(content);
  }
  return hash.digest("hex");
}
