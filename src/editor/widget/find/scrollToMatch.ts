import { findPagesAt } from "../../../layout/paginate/textOnPages";
import { ensurePageRendered } from "../../../layout/paint/renderPages";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import type { OpenDocument } from "../OpenDocument";

/** Farther away than so many window heights, the author would only see pages rush by. */
const MAX_SMOOTH_WINDOWS = 2;

/** Brings the line with the letter at `pos` to the middle of the view. */
export function scrollToMatch(open: OpenDocument, pos: number): void {
  const { pagedEditor, painting } = open;
  const pages = painting.getSnapshot()?.pagesContainer;
  const layout = pagedEditor?.getLayout();
  if (!pages || !layout) return;
  // Only what is painted can be scrolled to.
  for (const index of findPagesAt(layout.pages, pos)) ensurePageRendered(pages, index);
  const line = findCaretRun(pages, pos, true)?.closest(".layout-line");
  if (!line) return;
  const distance = Math.abs(line.getBoundingClientRect().top - window.innerHeight / 2);
  const isNear = distance < MAX_SMOOTH_WINDOWS * window.innerHeight;
  line.scrollIntoView({ behavior: isNear ? "smooth" : "instant", block: "center" });
}
