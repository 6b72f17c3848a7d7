/** How much faster the long waits of the page pass: its 20 s become 2.5 s. */
export const PACE = 8;

/** Runs in the page, before a book is open there. */
export function hurry(pace: number): void {
  const longWaitMs = 5000;
  for (const name of ["setTimeout", "setInterval"] as const) {
    const wait = window[name] as (run: TimerHandler, ms?: number, ...args: unknown[]) => number;
    const waitLess: typeof wait = (run, ms = 0, ...args) =>
      wait(run, ms < longWaitMs ? ms : ms / pace, ...args);
    Object.assign(window, { [name]: waitLess });
  }
}
