import { readFile } from "node:fs/promises";
import { ifThere } from "./ifThere";
import { inTurn } from "./inTurn";
import { writeWhole } from "./writeWhole";

/** A file without the record that it should hold. */
export class DamagedFile extends Error {}

/** What a file holds; undefined when there is none. */
export async function readJson<T>(path: string): Promise<T | undefined> {
  const text = await ifThere(readFile(path, "utf8"));
  if (text === undefined) return undefined;
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw new DamagedFile(`${path} is damaged`, { cause });
  }
}

/** Replaces what a file holds. Changes of one file wait for each other, so none is lost. */
export function updateJson<T>(path: string, change: (old: T | undefined) => T): Promise<T> {
  return inTurn(path, async () => {
    const old = await readJson<T>(path);
    const next = change(old);
    if (next !== old) await writeJson(path, next);
    return next;
  });
}

/** Only for who has the turn of the file, or the file for himself. */
export const writeJson = (path: string, value: unknown) =>
  writeWhole(path, `${JSON.stringify(value, null, 1)}\n`);
