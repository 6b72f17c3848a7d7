import type { EditorView } from "prosemirror-view";
import { ensurePageRendered, type PagesContainer } from "../../../layout/paint/renderPages";
import { readPositions } from "../../paged/geometry/paintedRuns";
import { putCaretBefore } from "../../paged/input/putCaretBefore";

/**
 * Shows a page from its top, and takes the caret along: to `pos`, or else to the first letter there.
 * Numbers count from 1.
 */
export function goToPage(
  view: EditorView,
  pages: PagesContainer,
  pageNumber: number,
  pos?: number,
): void {
  ensurePageRendered(pages, pageNumber - 1);
  const page = pages.children[pageNumber - 1];
  page?.scrollIntoView();
  const first = page?.querySelector(".layout-page-content span[data-pm-start]");
  const start = pos ?? (first && readPositions(first).start);
  if (typeof start === "number") putCaretBefore(view, start);
}
