import type { BrowserWindow } from "electron";

/** A page that crashes sooner than this would do so again and again. */
const SHORTEST_LIFE_MS = 3000;

/** A page that has crashed is loaded anew, and finds the safety copy of its text. */
export function reviveCrashedPage(window: BrowserWindow): void {
  let loadedAt = Date.now();
  window.webContents.on("render-process-gone", (_event, { reason }) => {
    const lived = Date.now() - loadedAt;
    loadedAt = Date.now();
    if (reason !== "clean-exit" && lived >= SHORTEST_LIFE_MS) window.webContents.reload();
  });
}
