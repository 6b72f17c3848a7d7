/** A page that draws is never idle for longer than between two frames. */
const FRAME_MS = 17;

/**
 * Settles when the page draws nothing and has nothing to answer, so that nobody feels what takes
 * longer than a frame: not while the author scrolls, and not while something moves.
 */
export function pageAtRest(): Promise<void> {
  return new Promise((resolve) => {
    const ask = () =>
      requestIdleCallback((moment) => (moment.timeRemaining() > FRAME_MS ? resolve() : ask()));
    ask();
  });
}
