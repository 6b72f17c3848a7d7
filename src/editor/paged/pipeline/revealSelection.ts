import { findPagesAt } from "../../../layout/paginate/textOnPages";
import { ensurePageRendered } from "../../../layout/paint/renderPages";
import { getCaretBox } from "../geometry/findCaretRun";
import { findRunAtCaret } from "./caretPlace";
import type { PagedView } from "./PagedView";
import { revealLine } from "./revealLine";

/** Scrolls the pages to the end of the selection that the author moves. */
export function revealSelection(paged: PagedView): void {
  const { state, props } = paged;
  if (!state) return;
  const { head } = state.selection;
  paintPagesAt(paged, head);
  const run = findRunAtCaret(paged, head);
  const line = run?.closest(".layout-line");
  if (!run || !line) return;
  revealLine(line, getCaretBox(run, head).left, props.editorScrollContainerRef?.current);
}

/** A page far from the view may not be painted yet, and only what is painted has a line to show. */
export function paintPagesAt({ pagesContainer, pipeline }: PagedView, pos: number): void {
  if (!pagesContainer || !pipeline.layout) return;
  for (const index of findPagesAt(pipeline.layout.pages, pos)) {
    ensurePageRendered(pagesContainer, index);
  }
}
