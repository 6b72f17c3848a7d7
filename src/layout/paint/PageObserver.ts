/** How far above and below the view a page counts as near, in pixels. */
export const NEAR_VIEW_PX = 1500;

/**
 * Tells when other pages come near the view. It watches only those that are near now and one more at
 * either end, since before any other one of these comes or goes: the browser compares all that is
 * watched with the view in every frame.
 */
export class PageObserver {
  private readonly observer: IntersectionObserver;
  private readonly watched = new Set<Element>();

  constructor(container: Element, onChange: () => void) {
    this.observer = new IntersectionObserver(onChange, {
      // The pages usually scroll in an element of their own, whose margin counts apart.
      rootMargin: `${NEAR_VIEW_PX}px 0px`,
      scrollMargin: `${NEAR_VIEW_PX}px 0px`,
    });
    this.observer.observe(container); // it can be hidden, and shown at another place
  }

  /** Watches these pages and no others. */
  watch(pages: readonly Element[]): void {
    for (const page of this.watched) {
      if (pages.includes(page)) continue;
      this.observer.unobserve(page);
      this.watched.delete(page);
    }
    for (const page of pages) this.add(page);
  }

  add(page: Element): void {
    this.watched.add(page);
    this.observer.observe(page);
  }

  disconnect(): void {
    this.observer.disconnect();
  }
}

/** Of pages that stand one below the other, those less than so many pixels from the window. */
export function findPagesNear(pages: readonly { element: Element }[], distance: number) {
  const first = countPages(pages, ({ bottom }) => bottom <= -distance);
  const end = countPages(pages, ({ top }) => top < innerHeight + distance);
  return { first, end };
}

/** How many pages lead the others in being so. */
function countPages(
  pages: readonly { element: Element }[],
  isSo: (box: DOMRect) => boolean,
): number {
  let from = 0;
  let to = pages.length;
  while (from < to) {
    const middle = (from + to) >> 1;
    const page = pages[middle];
    if (page && isSo(page.element.getBoundingClientRect())) from = middle + 1;
    else to = middle;
  }
  return from;
}
