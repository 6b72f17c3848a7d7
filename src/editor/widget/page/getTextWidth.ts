import { getMargins, getPageSize } from "../../../layout/paginate/pageGeometry";
import { getContentWidth } from "../../../layout/paginate/pageSections";
import type { OpenDocument } from "../OpenDocument";
import { findPaintedLine } from "./findPaintedLine";
import { getCaretSection } from "./getCaretSection";

/** Pixels between the margins of the page with the caret. */
export function getTextWidth(openDocument: OpenDocument): number {
  const section = getCaretSection(openDocument);
  return getContentWidth({ pageSize: getPageSize(section), margins: getMargins(section) });
}

/** Pixels that the line with the caret has for its text, in a table too. */
export function getLineWidth(openDocument: OpenDocument): number {
  const caret = openDocument.headerFooter.editor
    ? null
    : openDocument.getBodyView()?.state.selection.from;
  const line = caret == null ? null : findPaintedLine(openDocument, caret);
  if (!line) return getTextWidth(openDocument);
  const { paddingLeft, paddingRight } = getComputedStyle(line);
  return line.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
}
