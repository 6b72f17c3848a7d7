import { getPageScale } from "../../../editor/paged/geometry/coordinates";
import { findScroller } from "../../overlays/boxes/findScroller";
import { drawOnPages } from "../../overlays/boxes/PaintedPages";
import type { TextRange } from "../../overlays/text/textChange";

const GAP_PX = 8;

/**
 * Keeps an element with a place in the window just below the end of a range, also while the pages
 * scroll and zoom; out of sight when the text is. Gives back the function that ends it.
 */
export function keepBelowRange(
  element: HTMLElement,
  pagesContainer: HTMLElement,
  range: TextRange,
): () => void {
  const column = pagesContainer.parentElement ?? pagesContainer;
  let view: Element = column;
  /** On the page column, at a zoom of 1. */
  let end: { x: number; y: number } | null = null;

  const locate = () => {
    if (!end) return null;
    const corner = column.getBoundingClientRect();
    const { top, bottom } = view.getBoundingClientRect();
    const scale = getPageScale(pagesContainer);
    const y = corner.top + end.y * scale;
    return y >= top && y + GAP_PX < bottom ? { x: corner.left + end.x * scale, y } : null;
  };
  const place = (point: ReturnType<typeof locate>) => {
    element.style.visibility = point ? "visible" : "hidden";
    if (point) element.style.translate = `${point.x}px ${point.y + GAP_PX}px`;
  };

  const stopDrawing = drawOnPages(pagesContainer, ({ runs, measure }) => {
    const last = runs.findLast((run) => run.from < range.to && run.to > range.from);
    const box = last?.getBox(range, measure);
    end = box ? { x: box.x, y: box.y + box.height } : null;
    view = findScroller(column);
    const point = locate();
    return () => place(point);
  });
  const listeners = new AbortController();
  const { signal } = listeners;
  addEventListener("scroll", () => place(locate()), { signal, capture: true, passive: true });
  return () => {
    stopDrawing();
    listeners.abort();
  };
}
