/**
 * Pixels as at a zoom of 1, measured from the top left corner of the page column: that is where the
 * overlays lie over the painted pages. Distances in the window are these times the zoom.
 */
export interface CaretPosition {
  x: number;
  /** The top of the caret. */
  y: number;
  height: number;
  pageIndex: number;
}

/** One box of the selected text, measured like `CaretPosition`. */
export interface SelectionRect {
  x: number;
  y: number;
  width: number;
  height: number;
  pageIndex: number;
}

/**
 * Measures boxes of the window from the corner of the page column, or of another element, as at a
 * zoom of 1. The scale is read off the pages: a new zoom takes a moment to reach them.
 */
export function createRuler(
  pagesContainer: HTMLElement,
  origin: Element = pagesContainer.parentElement ?? pagesContainer,
) {
  const corner = origin.getBoundingClientRect();
  const scale = getPageScale(pagesContainer);
  return ({ left, top, width, height }: DOMRect) => ({
    x: (left - corner.left) / scale,
    y: (top - corner.top) / scale,
    width: width / scale,
    height: height / scale,
  });
}

/** How many pixels of the window a pixel of the pages takes. */
export const getPageScale = (pagesContainer: HTMLElement) =>
  pagesContainer.getBoundingClientRect().width / pagesContainer.offsetWidth;

/** Counts from 0. */
export const getPageIndex = (element: Element) =>
  Number(element.closest("[data-page-number]")?.getAttribute("data-page-number") ?? 1) - 1;
