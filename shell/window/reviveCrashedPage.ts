import type { BrowserWindow } from "electron";

/** A page that crashes sooner than this would do so again and again. */
const SHORTEST_LIFE_MS = 10_000;

/** The page comes back with the last safety copy of its text, in place of an empty window. */
export function reviveCrashedPage(window: BrowserWindow): void {
  let begun = Date.now();
  window.webContents.on("render-process-gone", () => {
    const lived = Date.now() - begun;
    begun = Date.now();
    if (lived >= SHORTEST_LIFE_MS) window.webContents.reload();
  });
}
