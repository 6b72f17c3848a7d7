import { rename } from "node:fs/promises";
import { setTimeout as wait } from "node:timers/promises";

// On Windows a virus scanner may hold a file or a new folder for a moment.
const HELD = new Set(["EPERM", "EACCES", "EBUSY"]);
const PATIENCE_MS = 2000;

/** Gives a file or folder another path. */
export async function moveInto(from: string, to: string) {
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
