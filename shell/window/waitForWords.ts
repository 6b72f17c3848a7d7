import { app, type BrowserWindow, dialog } from "electron";

const ASK_AGAIN_MS = 250;
const PATIENCE_MS = 15_000; // a book with 500 MB of photographs takes eight seconds

/**
 * A page with words on their way keeps the window open. The shell tries again until they have arrived.
 * Only where they don't, on a full disk say, it troubles the author with a question. What this answers loads
 * the page anew, and waits for its words in the same way.
 */
export function waitForWords(window: BrowserWindow): () => void {
  let quitting = false;
  let reloading = false;
  let askedSince: number | null = null;
  let leavesWords = false;
  const noteQuit = () => {
    quitting = true;
  };
  app.on("before-quit", noteQuit);
  window.on("closed", () => app.removeListener("before-quit", noteQuit));

  const stay = () => {
    quitting = false;
    reloading = false;
    askedSince = null;
    leavesWords = false;
  };
  window.webContents.on("did-finish-load", stay);
  const leaveAgain = () => {
    if (quitting) app.quit();
    else if (window.isDestroyed()) return;
    else if (reloading) window.webContents.reload();
    else window.close();
  };
  const askAuthor = async () => {
    leavesWords = await agreesToLeaveWords(window);
    if (leavesWords) leaveAgain();
    else stay();
  };
  window.webContents.on("will-prevent-unload", (event) => {
    askedSince ??= Date.now();
    // Here to prevent means to overrule the page.
    if (leavesWords) event.preventDefault();
    else if (Date.now() - askedSince < PATIENCE_MS) setTimeout(leaveAgain, ASK_AGAIN_MS);
    else askAuthor();
  });
  return () => {
    reloading = true;
    leaveAgain();
  };
}

async function agreesToLeaveWords(window: BrowserWindow): Promise<boolean> {
  const { response } = await dialog.showMessageBox(window, {
    type: "warning",
    message: "Your last words are saved nowhere yet.",
    detail: "If the disk is full, make some room on it: Quillet keeps trying.",
    buttons: ["Close without them", "Stay"],
    defaultId: 1,
    cancelId: 1,
  });
  return response === 0;
}
