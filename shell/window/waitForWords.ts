import { app, type BrowserWindow } from "electron";

const ASK_AGAIN_MS = 250;
const PATIENCE_MS = 5000;

/**
 * A page with words on their way keeps the window open. Instead of troubling the author with a
 * question, the shell tries again until they have arrived, and closes in any case after a while.
 */
export function waitForWords(window: BrowserWindow): void {
  let quitting = false;
  let askedSince: number | null = null;
  const noteQuit = () => {
    quitting = true;
  };
  app.on("before-quit", noteQuit);
  window.on("closed", () => app.removeListener("before-quit", noteQuit));

  window.webContents.on("will-prevent-unload", (event) => {
    askedSince ??= Date.now();
    if (Date.now() - askedSince >= PATIENCE_MS) {
      event.preventDefault(); // this overrules the page
      return;
    }
    setTimeout(() => {
      if (quitting) app.quit();
      else if (!window.isDestroyed()) window.close();
    }, ASK_AGAIN_MS);
  });
}
