import { getMargins, getPageSize } from "../../../layout/paginate/pageGeometry";
import { getContentWidth } from "../../../layout/paginate/pageSections";
import type { OpenDocument } from "../OpenDocument";
import { findPaintedLine } from "./findPaintedLine";
import { getCaretSection } from "./getCaretSection";

/** Pixels between the margins of the page with the caret. */
export function getTextWidth(open: OpenDocument): number {
  const section = getCaretSection(open);
  return getContentWidth({ pageSize: getPageSize(section), margins: getMargins(section) });
}

/** Pixels that the line with the caret has for its text, in a table too. */
export function getLineWidth(open: OpenDocument): number {
  const caret = open.headerFooter.editor ? null : open.getBodyView()?.state.selection.from;
  const line = caret == null ? null : findPaintedLine(open, caret);
  if (!line) return getTextWidth(open);
  const { paddingLeft, paddingRight } = getComputedStyle(line);
  return line.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
}
