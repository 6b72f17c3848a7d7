const STEP_MS = 12; // Leaves time to paint within a frame.

let stepStart = 0;

/** Lets the page answer the author once the work since the last pause has taken long enough. */
export function pauseIfDue(): Promise<void> | undefined {
  if (performance.now() - stepStart < STEP_MS) return undefined;
  return new Promise((resolve) => {
    setTimeout(() => {
      stepStart = performance.now();
      resolve();
    });
  });
}
