import type { Session } from "../../service/browser/BrowserConnection";

const PATIENCE_MS = 20_000; // the longest honest work takes a few seconds

/**
 * Ends a script that keeps the page from answering, and with it the window from closing. The browser
 * itself offers no help with that while somebody debugs the page, as we do.
 */
export function endHangingScript(session: Session): void {
  let isAnswering = true;
  const noteAnswer = () => {
    isAnswering = true;
  };
  setInterval(() => {
    if (!isAnswering) session.send("Runtime.terminateExecution");
    isAnswering = false;
    session.send("Runtime.evaluate", { expression: "0" }).then(noteAnswer, noteAnswer);
  }, PATIENCE_MS).unref();
}
