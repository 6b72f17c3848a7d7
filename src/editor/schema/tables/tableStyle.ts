/*
 * Turns the attributes of tables and cells into lists of CSS declarations. Lengths arrive in units
 * of the file format, twips for widths and margins and eighths of a point for borders, and leave
 * as whole pixels. The cell builder joins the results of smaller builders for padding, width,
 * borders and text direction, which can also be called alone with just the attributes they need.
 * The functions share no state besides constant lookup tables.
 */
import type { BorderSpec } from "../../../model/formatting";
import { sum } from "../../../model/sum";
import type { SideMargins, TableAttrs, TableCellAttrs } from "../base/nodeAttrs";

// The elements of tables reckon with 1.333 pixels a point and whole pixels.
const PIXELS_PER_POINT = 1.333;
/**
 * A point has 20 twips: 1440 twips are 72 points, 95.976 pixels, rounded to 96.
 */
export const twipsToWholePixels = (twips: number) => Math.round((twips / 20) * PIXELS_PER_POINT);
/**
 * A size of 24 is 3 points and gives 4 pixels. Thin lines and a size of 0 still get 1 pixel, so
 * that they stay visible.
 */
const borderPixels = (eighths: number) => Math.max(1, Math.round((eighths / 8) * PIXELS_PER_POINT));

/**
 * Comes to 5.4 points, which is 7 pixels after rounding.
 */
const DEFAULT_CELL_MARGIN_TWIPS = 108;

export function buildTableStyles({ width, widthType, justification }: TableAttrs): string[] {
  const styles = ["border-collapse: collapse"];
  // Percentages come in fiftieths: 5000 is 100%. A width of 0, or one in another unit, ends in the
  // full width below.
  if (width && widthType === "pct") styles.push(`width: ${width / 50}%`);
  else if (width && widthType === "dxa") styles.push(`width: ${twipsToWholePixels(width)}px`);
  else styles.push("width: 100%");
  // With a fixed layout the contents of the cells do not stretch the columns.
  styles.push("table-layout: fixed");
  if (justification === "center") styles.push("margin-left: auto", "margin-right: auto");
  // An automatic margin on the left alone pushes the table to the right edge.
  if (justification === "right") styles.push("margin-left: auto");
  return styles;
}

export function buildCellStyles(attrs: TableCellAttrs): string[] {
  const { noWrap, verticalAlign, backgroundColor } = attrs;
  const wrapping = noWrap
    ? ["white-space: nowrap"]
    : ["word-wrap: break-word", "overflow-wrap: break-word", "overflow: hidden"];
  const styles = [
    ...buildCellPaddingStyles(attrs),
    ...wrapping,
    ...buildCellWidthStyles(attrs),
    ...buildCellBorderStyles(attrs),
    ...buildTextDirectionStyles(attrs.textDirection),
  ];
  // CSS says "middle" for what the attribute calls "center"; other values pass unchanged.
  if (verticalAlign) {
    styles.push(`vertical-align: ${verticalAlign === "center" ? "middle" : verticalAlign}`);
  }
  if (backgroundColor) styles.push(`background-color: #${backgroundColor}`);
  return styles;
}

export function buildCellPaddingStyles({ margins }: Pick<TableCellAttrs, "margins">): string[] {
  // Without margins the default applies to all four sides. Once there are margins, a side missing
  // from them is 0 and not the default.
  if (!margins) {
    const padding = `${twipsToWholePixels(DEFAULT_CELL_MARGIN_TWIPS)}px`;
    return [`padding: ${padding} ${padding}`];
  }
  const side = (name: keyof SideMargins) => `${twipsToWholePixels(margins[name] ?? 0)}px`;
  return [`padding: ${side("top")} ${side("right")} ${side("bottom")} ${side("left")}`];
}

export function buildCellWidthStyles({
  colwidth,
  width,
  widthType,
}: Pick<TableCellAttrs, "colwidth" | "width" | "widthType">): string[] {
  // Column widths are already pixels and win over the cell's own width; a cell across columns of
  // 100 and 50 is 150px wide.
  if (colwidth?.length) return [`width: ${sum(colwidth)}px`];
  if (!width) return [];
  return [`width: ${widthType === "pct" ? `${width}%` : `${twipsToWholePixels(width)}px`}`];
}

export function buildCellBorderStyles({ borders }: Pick<TableCellAttrs, "borders">): string[] {
  // A cell without borders gets no declarations at all, whereas a side missing from given borders
  // is explicitly "none".
  if (!borders) return [];
  return [
    `border-top: ${borderValue(borders.top)}`,
    `border-bottom: ${borderValue(borders.bottom)}`,
    `border-left: ${borderValue(borders.left)}`,
    `border-right: ${borderValue(borders.right)}`,
  ];
}

function borderValue(border: BorderSpec | undefined): string {
  if (!border?.style || border.style === "none" || border.style === "nil") return "none";
  // A style that the map does not know is drawn as a solid line, and a missing colour as black.
  const style = BORDER_STYLE_CSS.get(border.style) ?? "solid";
  const color = border.color?.rgb ? `#${border.color.rgb}` : "#000000";
  return `${borderPixels(border.size ?? 0)}px ${style} ${color}`;
}

/** The border styles of the file format as those of CSS. */
export const BORDER_STYLE_CSS: ReadonlyMap<string, string> = new Map(
  Object.entries({
    single: "solid",
    double: "double",
    dotted: "dotted",
    dashed: "dashed",
    thick: "solid",
    dashSmallGap: "dashed",
    dotDash: "dashed",
    dotDotDash: "dotted",
    triple: "double",
    thinThickSmallGap: "double",
    thickThinSmallGap: "double",
    thinThickThinSmallGap: "double",
    thinThickMediumGap: "double",
    thickThinMediumGap: "double",
    thinThickThinMediumGap: "double",
    thinThickLargeGap: "double",
    thickThinLargeGap: "double",
    thinThickThinLargeGap: "double",
    wave: "solid",
    doubleWave: "double",
    dashDotStroked: "dashed",
    threeDEmboss: "ridge",
    threeDEngrave: "groove",
    outset: "outset",
    inset: "inset",
  }),
);

/**
 * One direction can need several declarations, so each entry is a list that goes into the cell's
 * styles as it is.
 */
const TEXT_DIRECTIONS: ReadonlyMap<string, readonly string[]> = new Map(
  Object.entries({
    tbRl: ["writing-mode: vertical-rl"],
    tbRlV: ["writing-mode: vertical-rl"],
    btLr: ["writing-mode: vertical-lr", "transform: rotate(180deg)"],
    rl: ["direction: rtl"],
    rlV: ["direction: rtl"],
    tb: ["writing-mode: vertical-lr"],
    tbV: ["writing-mode: vertical-lr"],
  }),
);
/**
 * A direction that the map lacks adds no styles.
 */
export const buildTextDirectionStyles = (textDirection: string | null) =>
  TEXT_DIRECTIONS.get(textDirection ?? "") ?? [];
