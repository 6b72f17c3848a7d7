import type { OpenDocument } from "../OpenDocument";

/** Shows a page from its top; the caret stays where it is. Numbers count from 1. */
export function goToPage({ painting, selection }: OpenDocument, pageNumber: number): void {
  const pages = painting.getSnapshot()?.pagesContainer;
  // There from the first layout on, if only as an empty sheet that is painted as it comes near.
  const page = pages?.querySelector(`.layout-page[data-page-number="${pageNumber}"]`);
  if (!page) return;
  page.scrollIntoView();
  selection.showPage(pageNumber);
}
