import type { BrowserWindow } from "electron";

const PATIENCE_MS = 20_000; // the longest honest work takes a few seconds

/**
 * Ends a script that keeps the page from answering, and with it the window from closing. The page goes
 * on with all its words, which it would lose if it were ended itself.
 */
export function endHangingScript(window: BrowserWindow): void {
  const page = window.webContents.debugger;
  // On a page that hangs already it would be too late.
  page.attach();
  let isAnswering = true;
  const noteAnswer = () => {
    isAnswering = true;
  };
  const watch = setInterval(() => {
    if (!isAnswering) page.sendCommand("Runtime.terminateExecution").catch(noteAnswer);
    isAnswering = false;
    page.sendCommand("Runtime.evaluate", { expression: "0" }).then(noteAnswer, noteAnswer);
  }, PATIENCE_MS);
  window.on("closed", () => clearInterval(watch));
}
