import { isTextSafe, isTextStored, leaveDraftSync } from "./draftSync";
import { keepAgain } from "./safetyCopies";

const LONGEST_HOLD_MS = 3000;
/** The shell asks several times a second whether the window may close. */
const SAME_CLOSING_MS = 1000;

/**
 * Keeps a closing window open until the service has the text, or for a while: then a copy on this machine
 * is enough. Without that either, the shell asks the author. Gives back the function that ends this.
 */
export function holdClosingWindow(): () => void {
  let firstAsked = 0;
  let lastAsked = Number.NEGATIVE_INFINITY;
  const hold = (event: BeforeUnloadEvent) => {
    const now = performance.now();
    if (now - lastAsked > SAME_CLOSING_MS) firstAsked = now;
    lastAsked = now;
    const isLong = now - firstAsked >= LONGEST_HOLD_MS;
    if (isTextStored() || (isLong && isTextSafe())) return;
    // Each time, for letters that were typed since the last.
    void leaveDraftSync();
    void keepAgain();
    event.preventDefault();
  };
  window.addEventListener("beforeunload", hold);
  return () => window.removeEventListener("beforeunload", hold);
}
