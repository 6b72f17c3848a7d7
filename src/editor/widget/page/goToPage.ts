import type { EditorView } from "prosemirror-view";
import { ensurePageRendered, type PagesContainer } from "../../../layout/paint/renderPages";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import { readPositions } from "../../paged/geometry/paintedRuns";
import { putCaretBefore } from "../../paged/input/putCaretBefore";

/**
 * Shows a page from its top, or from the line at `pos` where that stands further down, and takes the caret along.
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
  const first = page?.querySelector(".layout-page-content span[data-pm-start]");
  const start = pos ?? (first && readPositions(first).start);
  if (typeof start === "number") putCaretBefore(view, start);
  const line = findCaretRun(pages, view.state.selection.head, true)?.closest(".layout-line");
  const isFurtherDown = pos !== undefined && line && !line.contains(first ?? null);
  (isFurtherDown ? line : page)?.scrollIntoView();
}
