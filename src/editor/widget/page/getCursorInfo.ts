/*
 * Tells the host on which page the caret is and how far, in inches, from that page's corner. The
 * selection comes from the editing view, but the place is measured on the painted pages, so both
 * must exist.
 */
import { PIXELS_PER_INCH } from "../../../model/units";
import { createRuler, getPageIndex } from "../../paged/geometry/coordinates";
import { getCaretBox } from "../../paged/geometry/findCaretRun";
import type { EditorCursorInfo } from "../DocxEditorHandle";
import type { OpenDocument } from "../OpenDocument";

/** Of the caret in the text, also while a header is edited. */
export function getCursorInfo(openDocument: OpenDocument): EditorCursorInfo | null {
  const { getBodyView, painting, pagedEditor } = openDocument;
  const selection = getBodyView()?.state.selection;
  const pages = painting.getSnapshot()?.pagesContainer;
  // A selected range has no single place, and gives null like a missing view.
  if (!selection?.empty || !pages) return null;
  const run = pagedEditor?.findCaretRun();
  const page = run?.closest(".layout-page");
  if (!run || !page) return null;
  const { x, y } = createRuler(pages, page)(getCaretBox(run, selection.from));
  // Pages are counted from 0 inside, so index 0 is reported as page 1.
  return {
    pageNumber: getPageIndex(run) + 1,
    xInches: x / PIXELS_PER_INCH,
    yInches: y / PIXELS_PER_INCH,
  };
}
