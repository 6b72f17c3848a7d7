import { type RefObject, useEffect } from "react";
import type { PagePictures } from "./PagePictures";

/** Milliseconds: pages that only rush by are not painted. */
const REST_MS = 120;

/**
 * Keeps the pages painted whose pictures are in view of the list. `entries` is to be another value
 * when the list shows other pages; an entry bears its page as `data-picture-of`.
 */
export function usePinnedPages(
  list: RefObject<HTMLElement | null>,
  pictures: PagePictures,
  entries: unknown,
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: other entries have other pages.
  useEffect(() => {
    const element = list.current;
    if (!element) return;
    let timer = 0;
    const pinSoon = () => {
      clearTimeout(timer);
      timer = window.setTimeout(() => pictures.pin(listPagesInView(element)), REST_MS);
    };
    const sizes = new ResizeObserver(pinSoon);
    sizes.observe(element);
    element.addEventListener("scroll", pinSoon, { passive: true });
    return () => {
      clearTimeout(timer);
      sizes.disconnect();
      element.removeEventListener("scroll", pinSoon);
    };
  }, [list, pictures, entries]);
}

function listPagesInView(list: HTMLElement): number[] {
  const { top, bottom } = list.getBoundingClientRect();
  const entries = [...list.querySelectorAll<HTMLElement>("[data-picture-of]")].filter((entry) => {
    const box = entry.getBoundingClientRect();
    return box.bottom > top && box.top < bottom;
  });
  return entries.map(({ dataset }) => Number(dataset.pictureOf));
}
