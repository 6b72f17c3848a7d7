import { getPageScale } from "../../../editor/paged/geometry/coordinates";
import { drawOnPages } from "../../overlays/boxes/PaintedPages";
import type { TextRange } from "../../overlays/text/textChange";
import { findScroller } from "./findScroller";

/**
 * Keeps an element with a place in the window on the left edge of the page, where it covers no letter,
 * level with the end of a range. It follows scrolling and zooming, and goes out of sight with the
 * text. Gives back the function that ends it.
 */
export function keepBesideRange(
  element: HTMLElement,
  pagesContainer: HTMLElement,
  range: TextRange,
): () => void {
  const column = pagesContainer.parentElement ?? pagesContainer;
  let view: Element = column;
  /** On the page column, at a zoom of 1. */
  let middle: { x: number; y: number } | null = null;

  const locate = () => {
    if (!middle) return null;
    const corner = column.getBoundingClientRect();
    const { left, top, bottom } = view.getBoundingClientRect();
    const half = element.offsetWidth / 2;
    const scale = getPageScale(pagesContainer);
    const y = corner.top + middle.y * scale;
    const x = Math.max(corner.left + middle.x * scale, left + half);
    return y >= top && y < bottom ? { x: x - half, y: y - half } : null;
  };
  const place = (point: ReturnType<typeof locate>) => {
    element.style.visibility = point ? "visible" : "hidden";
    if (point) element.style.translate = `${point.x}px ${point.y}px`;
  };

  const stopDrawing = drawOnPages(pagesContainer, ({ runs, measure }) => {
    const last = runs.findLast((run) => run.from < range.to && run.to > range.from);
    const page = last?.line.element.closest(".layout-page");
    const box = last?.getBox(range, measure);
    middle =
      page && box
        ? { x: measure(page.getBoundingClientRect()).x, y: box.y + box.height / 2 }
        : null;
    view = findScroller(column);
    const point = locate();
    return () => place(point);
  });
  const follow = () => place(locate());
  const listeners = new AbortController();
  const { signal } = listeners;
  addEventListener("scroll", follow, { signal, capture: true, passive: true });
  // Comments and panels move the pages aside.
  addEventListener("transitionend", follow, { signal });
  const sizes = new ResizeObserver(follow);
  sizes.observe(findScroller(column));
  return () => {
    stopDrawing();
    listeners.abort();
    sizes.disconnect();
  };
}
