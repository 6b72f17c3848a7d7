/*
 * Translates stored borders into what the layout works with, by two routes. Paragraph borders keep
 * the style name of the file format and leave out sides without a line, while cell borders get a
 * CSS style and keep all four sides. Both share `isDrawn` as the test for a line and
 * `borderWidthToPixels` for its thickness.
 */
import type { CellBorders, TableCellAttrs } from "../../editor/schema/base/nodeAttrs";
import type { BorderSpec, ParagraphBorders } from "../../model/formatting";
import { eighthsToPixels, ptToPx } from "../../model/units";
import type { CellBorder, FlowBorder, FlowParagraphAttrs, FlowTableCell } from "./flowBlock";

/** Other line styles of the file format are drawn solid. */
export const OOXML_TO_CSS_BORDER: ReadonlyMap<string, string> = new Map([
  ["single", "solid"],
  ["double", "double"],
  ["dotted", "dotted"],
  ["dashed", "dashed"],
  ["thick", "solid"],
  ["dashSmallGap", "dashed"],
  ["dotDash", "dashed"],
  ["dotDotDash", "dotted"],
  ["triple", "double"],
  ["wave", "solid"],
  ["doubleWave", "double"],
  ["threeDEmboss", "ridge"],
  ["threeDEngrave", "groove"],
  ["outset", "outset"],
  ["inset", "inset"],
]);

const PARAGRAPH_SIDES = ["top", "bottom", "left", "right", "between"] as const;

/** Whole pixels, and at least one: a border never vanishes for being thin. */
export const borderWidthToPixels = (eighthsOfPoint: number) =>
  Math.max(1, Math.round(eighthsToPixels(eighthsOfPoint)));

/**
 * Only the listed sides are read, so a "bar" border is dropped. With no side left the result is
 * undefined, not an empty object, which lets the caller leave `borders` out.
 */
export function convertParagraphBorders(borders: ParagraphBorders): FlowParagraphAttrs["borders"] {
  const sides: FlowParagraphAttrs["borders"] = {};
  for (const side of PARAGRAPH_SIDES) {
    const border = borders[side];
    if (isDrawn(border)) sides[side] = convertParagraphBorder(border);
  }
  return Object.keys(sides).length > 0 ? sides : undefined;
}

/**
 * A size of 16 eighths is 2 points or 2.67 pixels, drawn as 3. A missing or zero size gives 1
 * pixel.
 */
const convertParagraphBorder = ({ style, size, color, space }: BorderSpec): FlowBorder => ({
  style: style || "single",
  width: size ? borderWidthToPixels(size) : 1,
  color: `#${color?.rgb ?? "000000"}`,
  ...(space && { space: ptToPx(space) }),
});

/** All four sides once the cell has borders at all: a side without a line says so. */
export function extractCellBorders({
  borders,
}: Pick<TableCellAttrs, "borders">): FlowTableCell["borders"] {
  if (!borders) return undefined;
  const { top, bottom, left, right }: CellBorders = borders;
  return {
    top: convertCellBorder(top),
    bottom: convertCellBorder(bottom),
    left: convertCellBorder(left),
    right: convertCellBorder(right),
  };
}

function convertCellBorder(border: BorderSpec | undefined): CellBorder {
  if (!isDrawn(border) || !border.style) return { width: 0, style: "none" };
  const { style, color, size } = border;
  const converted: CellBorder = { style: OOXML_TO_CSS_BORDER.get(style) ?? "solid" };
  if (color?.rgb) converted.color = `#${color.rgb}`;
  // `room` keeps the unrounded width: a size of 4 is drawn 1 pixel wide but takes 0.67. Without a
  // size, both stay absent.
  if (size) {
    converted.width = borderWidthToPixels(size);
    converted.room = eighthsToPixels(size);
  }
  return converted;
}

const isDrawn = (border: BorderSpec | undefined): border is BorderSpec =>
  border !== undefined && border.style !== "none" && border.style !== "nil";
