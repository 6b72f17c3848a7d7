import { keepWithin, MIN_TEXT_TWIPS } from "./rulerScale";

export type HorizontalMarker =
  "leftMargin" | "rightMargin" | "firstLineIndent" | "leftIndent" | "rightIndent";

/** All in twips; the indents count from the margins. */
interface LineGeometry {
  pageWidth: number;
  marginLeft: number;
  /** Between the left margin and the text, for the binding. */
  gutter: number;
  marginRight: number;
  indentLeft: number;
  indentRight: number;
}

/** The value of a marker that is dragged to `at`, which counts from the page's left edge. */
export function findDraggedValue(marker: HorizontalMarker, at: number, line: LineGeometry): number {
  const { pageWidth, marginLeft, gutter, marginRight, indentLeft, indentRight } = line;
  const room = pageWidth - gutter - MIN_TEXT_TWIPS;
  const textRoom = room - marginLeft - marginRight;
  const fromText = at - marginLeft - gutter;
  switch (marker) {
    case "leftMargin":
      return keepWithin(0, at - gutter, room - marginRight);
    case "rightMargin":
      return keepWithin(0, pageWidth - at, room - marginLeft);
    case "firstLineIndent": {
      const most = textRoom - indentLeft - indentRight;
      return keepWithin(-indentLeft, fromText - indentLeft, most);
    }
    case "leftIndent":
      return keepWithin(0, fromText, textRoom - indentRight);
    case "rightIndent":
      return keepWithin(0, pageWidth - marginRight - at, textRoom - indentLeft);
  }
}
