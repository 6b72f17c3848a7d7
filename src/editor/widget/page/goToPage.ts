import { takeCaretToPage } from "../../paged/input/takeCaretAlong";
import type { OpenDocument } from "../OpenDocument";

/** Shows a page from its top. Numbers count from 1. */
export function goToPage(open: OpenDocument, pageNumber: number): void {
  const { painting, selection } = open;
  const pages = painting.getSnapshot()?.pagesContainer;
  // There from the first layout on, if only as an empty sheet that is painted as it comes near.
  const page = pages?.querySelector(`.layout-page[data-page-number="${pageNumber}"]`);
  if (!pages || !page) return;
  const view = open.getBodyView();
  if (view) takeCaretToPage(view, pages, pageNumber);
  page.scrollIntoView();
  selection.showPage(pageNumber);
}
