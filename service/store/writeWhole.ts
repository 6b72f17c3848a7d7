import { open, writeFile } from "node:fs/promises";
import { moveInto } from "./moveInto";
import { tryToRemove } from "./tryToRemove";

/** Writes a file so that whoever reads it, even after a power cut, finds the old or the new one. */
export async function writeWhole(path: string, content: string | Uint8Array) {
  // The same name each time: what a killed service left behind is written over.
  const temporary = `${path}.tmp`;
  try {
    await writeToDisk(temporary, content);
    await moveInto(temporary, path);
  } catch (error) {
    // A full disk stays full of what is left on it.
    await tryToRemove(temporary);
    throw error;
  }
}

/** For a file that nobody reads yet. */
export async function writeToDisk(
  path: string,
  content: string | Uint8Array | AsyncIterable<Uint8Array>,
) {
  const file = await open(path, "w");
  try {
    await writeFile(file, content);
    await file.sync();
  } finally {
    await file.close();
  }
}
