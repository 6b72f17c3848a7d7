import { open, rm } from "node:fs/promises";
import { moveInto } from "./moveInto";

/** Writes a file so that whoever reads it, even after a power cut, finds the old or the new one. */
export async function writeWhole(path: string, content: string | Uint8Array) {
  // The same name each time: what a killed service left behind is written over.
  const temporary = `${path}.tmp`;
  try {
    await writeToDisk(temporary, content);
    await moveInto(temporary, path);
  } catch (error) {
    // A full disk stays full of what is left on it.
    await rm(temporary, { force: true }).catch(() => {});
    throw error;
  }
}

async function writeToDisk(path: string, content: string | Uint8Array) {
  const file = await open(path, "w");
  try {
    await file.writeFile(content);
    await file.sync();
  } finally {
    await file.close();
  }
}
