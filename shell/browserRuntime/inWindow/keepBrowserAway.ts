/** The browser's own menu offers to leave or reload the book, and a dropped file would replace it. */
export function keepBrowserAway(target: Window): void {
  target.addEventListener("contextmenu", (event) => {
    const element = event.target as Element;
    // In a text field the menu only cuts and pastes.
    if (!element.closest("input, textarea, [contenteditable]")) event.preventDefault();
  });
  for (const type of ["dragover", "drop"] as const)
    target.addEventListener(type, (event) => event.preventDefault());
}
