import { type RefObject, useLayoutEffect, useState } from "react";

/** Pages drawn above and below those in view. */
const SPARE_PAGES = 1;

/**
 * The indices of the pages in view, of `pageCount` that stand `pitch` pixels apart in a column: in a
 * long book the column is far too long to be drawn as a whole.
 */
export function usePagesInView(
  column: RefObject<HTMLElement | null>,
  pageCount: number,
  pitch: number,
): number[] {
  const [range, setRange] = useState({ first: 0, end: 1 + SPARE_PAGES });
  useLayoutEffect(() => {
    const update = () => {
      const top = column.current?.getBoundingClientRect().top ?? 0;
      const first = Math.floor(-top / pitch) - SPARE_PAGES;
      const end = Math.ceil((window.innerHeight - top) / pitch) + SPARE_PAGES;
      setRange((before) =>
        before.first === first && before.end === end ? before : { first, end },
      );
    };
    // Tells the first size when the browser has laid out the page anyway. To ask for it at once would
    // hold up the first pages of a book.
    const size = new ResizeObserver(update);
    if (column.current) size.observe(column.current);
    const listeners = new AbortController();
    const { signal } = listeners;
    window.addEventListener("scroll", update, { signal, capture: true, passive: true });
    window.addEventListener("resize", update, { signal });
    return () => {
      size.disconnect();
      listeners.abort();
    };
  }, [column, pitch]);
  const first = Math.max(0, range.first);
  const length = Math.max(0, Math.min(pageCount, range.end) - first);
  return Array.from({ length }, (_page, index) => first + index);
}
