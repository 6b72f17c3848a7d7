import { type BrowserWindow, dialog } from "electron";

/** Work on a long book may take as long on a slow computer. */
const PATIENCE_MS = 20_000;
const ASK_AGAIN_MS = 2000;
/** For a page whose script was ended. */
const RECOVERY_MS = 10_000;

/**
 * Nobody can tell a page that hangs from one that works hard, so the author decides whether to wait. The
 * other way is to load the page anew, by `reload`, which brings its words to safety first.
 */
export async function helpHangingPage(window: BrowserWindow, reload: () => void): Promise<void> {
  const page = window.webContents;
  // On a page that hangs already it would be too late.
  page.debugger.attach();
  const answer = () =>
    page.debugger.sendCommand("Runtime.evaluate", { expression: "0" }).catch(() => {});
  while (!window.isDestroyed()) {
    const answered = answer();
    // Whoever is at the system's print dialog, for which the page waits too, needs no help.
    if ((await comesWithin(PATIENCE_MS, answered)) || !window.isFocused()) {
      await wait(ASK_AGAIN_MS);
    } else if (await choosesReload(window, answered)) {
      // The last words are younger than any copy: only the page itself can still bring them to safety.
      page.debugger.sendCommand("Runtime.terminateExecution").catch(() => {});
      reload();
      if (!(await comesWithin(RECOVERY_MS, answer()))) page.forcefullyCrashRenderer();
    }
  }
}

const comesWithin = (ms: number, answered: Promise<unknown>): Promise<boolean> =>
  Promise.race([answered.then(() => true), wait(ms).then(() => false)]);

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** The question goes when the page answers by itself. */
async function choosesReload(window: BrowserWindow, answered: Promise<unknown>): Promise<boolean> {
  const question = new AbortController();
  answered.then(() => question.abort());
  const { response } = await dialog.showMessageBox(window, {
    type: "question",
    message: "Quillet is still busy.",
    detail:
      "A long book can take a while. If it takes too long, load the page anew: your words come back.",
    buttons: ["Load anew", "Wait"],
    defaultId: 1,
    cancelId: 1,
    signal: question.signal,
  });
  return response === 0;
}
