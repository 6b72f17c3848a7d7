const CONTROLS = "input, button, textarea, script, [contenteditable]";
/** The browser looks at them with every letter. */
const EMPTY_PARTS = ".layout-page-header:empty, .layout-page-footer:empty";

/** Null for a page that is not painted. The copy is as large as the page, and only to be looked at. */
export function copyPage(page: HTMLElement): HTMLElement | null {
  if (!page.hasChildNodes()) return null;
  const copy = page.cloneNode(true) as HTMLElement;
  for (const useless of copy.querySelectorAll(`${CONTROLS}, ${EMPTY_PARTS}`)) {
    useless.remove();
  }
  copy.removeAttribute("id");
  copy.removeAttribute("data-page-number");
  Object.assign(copy.style, {
    position: "absolute",
    top: "0",
    left: "0",
    margin: "0",
    overflow: "hidden",
    boxShadow: "none",
    pointerEvents: "none",
    userSelect: "none",
    zoom: "var(--page-scale)", // a layer of its own for each page would cost with every letter
  });
  return copy;
}
