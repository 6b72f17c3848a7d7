/** Follows the mouse over the whole window until its button is released. */
export function followMouse(
  onMove: (event: MouseEvent) => void,
  onRelease: (event: MouseEvent) => void,
): void {
  const listeners = new AbortController();
  const { signal } = listeners;
  window.addEventListener("mousemove", onMove, { signal });
  window.addEventListener(
    "mouseup",
    (event) => {
      listeners.abort();
      onRelease(event);
    },
    { signal },
  );
}
