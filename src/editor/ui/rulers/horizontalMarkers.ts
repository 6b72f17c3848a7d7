import { keepWithin, MIN_TEXT_TWIPS } from "./rulerScale";

export type HorizontalMarker =
  "leftMargin" | "rightMargin" | "firstLineIndent" | "leftIndent" | "rightIndent";

/** All in twips; the indents count from the margins. */
interface LineGeometry {
  pageWidth: number;
  marginLeft: number;
  marginRight: number;
  indentLeft: number;
  indentRight: number;
}

/** The value of a marker that is dragged to `at`, which counts from the page's left edge. */
export function findDraggedValue(marker: HorizontalMarker, at: number, line: LineGeometry): number {
  const { pageWidth, marginLeft, marginRight, indentLeft, indentRight } = line;
  const room = pageWidth - MIN_TEXT_TWIPS;
  const textRoom = room - marginLeft - marginRight;
  switch (marker) {
    case "leftMargin":
      return keepWithin(0, at, room - marginRight);
    case "rightMargin":
      return keepWithin(0, pageWidth - at, room - marginLeft);
    case "firstLineIndent": {
      const fromIndent = at - marginLeft - indentLeft;
      return keepWithin(-indentLeft, fromIndent, textRoom - indentLeft - indentRight);
    }
    case "leftIndent":
      return keepWithin(0, at - marginLeft, textRoom - indentRight);
    case "rightIndent":
      return keepWithin(0, pageWidth - marginRight - at, textRoom - indentLeft);
  }
}
