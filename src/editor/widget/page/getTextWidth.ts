import { getMargins, getPageSize } from "../../../layout/paginate/pageGeometry";
import { getContentWidth } from "../../../layout/paginate/pageSections";
import type { OpenDocument } from "../OpenDocument";
import { getCaretSection } from "./getCaretSection";

/** Pixels between the margins of the page with the caret. */
export function getTextWidth(open: OpenDocument): number {
  const section = getCaretSection(open);
  return getContentWidth({ pageSize: getPageSize(section), margins: getMargins(section) });
}
