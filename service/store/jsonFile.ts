import { readFile } from "node:fs/promises";
import { ifThere } from "./ifThere";
import { inTurn } from "./inTurn";
import { shownPath } from "./shownPath";
import { writeWhole } from "./writeWhole";

/** A file without the record that it should hold. */
export class DamagedFile extends Error {
  constructor(path: string, options: ErrorOptions) {
    super(`The file ${shownPath(path)} is damaged.`, options);
  }
}

/** What a file holds; undefined when there is none. */
export async function readJson<T>(path: string): Promise<T | undefined> {
  const text = await ifThere(readFile(path, "utf8"));
  if (text === undefined) return undefined;
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw new DamagedFile(path, { cause });
  }
}

/** For what can be done without: then a damaged file is as good as none. */
export function leaveOutDamaged(error: unknown): undefined {
  if (!(error instanceof DamagedFile)) throw error;
  console.error("[service]", error.message);
}

/**
 * Replaces what a file holds. A damaged one is put aside, since some of it may still be read. Changes of
 * one file wait for each other, so none is lost.
 */
export function updateJson<T>(path: string, change: (old: T | undefined) => T): Promise<T> {
  return inTurn(path, async () => {
    const old = await readJson<T>(path).catch((error) => putAside(path, error));
    const next = change(old);
    if (next !== old) await writeJson(path, next);
    return next;
  });
}

/** The file itself stays until another takes its place: without one, its author would be unknown. */
async function putAside(path: string, error: unknown): Promise<undefined> {
  leaveOutDamaged(error);
  await writeWhole(`${path}.damaged-${Date.now()}`, await readFile(path));
}

/** Only for who has the turn of the file, or the file for himself. */
export const writeJson = (path: string, value: unknown) =>
  writeWhole(path, `${JSON.stringify(value, null, 1)}\n`);
