/** Farther away than so many window heights, the author would only see pages rush by. */
const MAX_SMOOTH_WINDOWS = 2;

/** Brings a page into view, from its top. */
export function showPage(pagesContainer: HTMLElement, pageNumber: number): void {
  const page = pagesContainer.querySelector(`[data-page-number="${pageNumber}"]`);
  if (!page) return;
  const distance = Math.abs(page.getBoundingClientRect().top);
  const isNear = distance < MAX_SMOOTH_WINDOWS * innerHeight;
  page.scrollIntoView({ behavior: isNear ? "smooth" : "instant", block: "start" });
}
