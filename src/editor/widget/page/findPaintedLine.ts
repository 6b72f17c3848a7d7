import { findPagesAt } from "../../../layout/paginate/textOnPages";
import { ensurePageRendered } from "../../../layout/paint/renderPages";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import type { OpenDocument } from "../OpenDocument";

/** The line with the letter at `pos`. Its page is painted for it; null until all pages are laid out. */
export function findPaintedLine({ pagedEditor, painting }: OpenDocument, pos: number) {
  const pages = painting.getSnapshot()?.pagesContainer;
  const layout = pagedEditor?.getLayout();
  if (!pages || !layout) return null;
  for (const index of findPagesAt(layout.pages, pos)) ensurePageRendered(pages, index);
  return findCaretRun(pages, pos, true)?.closest(".layout-line") ?? null;
}
