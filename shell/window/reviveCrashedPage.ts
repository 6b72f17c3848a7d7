import type { BrowserWindow } from "electron";

/** One that crashes sooner than this, several times in a row, would do so again and again. */
const SHORTEST_LIFE_MS = 3000;
const MOST_SHORT_LIVES = 3;

/** A page that has crashed is loaded anew, and finds the safety copy of its text. */
export function reviveCrashedPage(window: BrowserWindow): void {
  let loadedAt = Date.now();
  let shortLives = 0;
  window.webContents.on("render-process-gone", (_event, { reason }) => {
    shortLives = Date.now() - loadedAt < SHORTEST_LIFE_MS ? shortLives + 1 : 0;
    loadedAt = Date.now();
    if (reason !== "clean-exit" && shortLives <= MOST_SHORT_LIVES) window.webContents.reload();
  });
}
