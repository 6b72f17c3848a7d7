import { open, rename } from "node:fs/promises";
import { setTimeout as wait } from "node:timers/promises";

/** Writes a file so that whoever reads it, even after a power cut, finds the old or the new one. */
export async function writeWhole(path: string, content: string | Uint8Array) {
  // The same name each time: what a killed service left behind is written over.
  const temporary = `${path}.tmp`;
  const file = await open(temporary, "w");
  try {
    await file.writeFile(content);
    await file.sync();
  } finally {
    await file.close();
  }
  await moveInto(temporary, path);
}

// On Windows a virus scanner may hold a file for a moment.
const HELD = new Set(["EPERM", "EACCES", "EBUSY"]);
const PATIENCE_MS = 2000;

async function moveInto(from: string, to: string) {
  for (let delay = 20; ; delay *= 2) {
    try {
      return await rename(from, to);
    } catch (error) {
      if (delay > PATIENCE_MS || !HELD.has((error as NodeJS.ErrnoException).code ?? ""))
        throw error;
      await wait(delay);
    }
  }
}
