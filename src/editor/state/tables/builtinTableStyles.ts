/*
 * Holds the fixed list of table styles and finds one by its id. Small helpers build the borders
 * and cell formats, and the list combines them with one of three looks. A preset's borders are
 * meant for the table as a whole, its conditionals for parts such as the first row or alternate
 * rows. Where a preset formats the first row or a band, its look has that part turned on, and the
 * two must be changed together.
 */
import type { BorderSpec } from "../../../model/formatting";
import type { TableBorders, TableLook } from "../../../model/table";
import type { TableStyleData, TableStyleFormat } from "../../schema/tables/applyTableStyle";

/** A table style that comes with the editor. */
export interface TableStylePreset extends Pick<TableStyleData, "tableBorders" | "conditionals"> {
  /** The style's id in the table. */
  id: string;
  name: string;
  look: TableLook;
}

/**
 * Matches the id exactly, not the display name, and gives undefined for an unknown one. The list
 * is declared further down, which works because it is read when the function is called, not when
 * the module loads.
 */
export const getBuiltinTableStyle = (styleId: string): TableStylePreset | undefined =>
  BUILTIN_STYLES.find(({ id }) => id === styleId);

/**
 * The band flags are negative: true means no banding, so this look turns every part off.
 */
const PLAIN: TableLook = { firstRow: false, lastRow: false, noHBand: true, noVBand: true };
const HEADED: TableLook = { ...PLAIN, firstRow: true };
/**
 * The override has to follow the spread, or the true inherited from PLAIN would win.
 */
const BANDED: TableLook = { ...HEADED, noHBand: false };

/**
 * Border colours are bare hex digits, while the cell colours below carry a leading "#"; keep each
 * form in its place.
 */
const border1 = (rgb: string): BorderSpec => ({ style: "single", size: 4, color: { rgb } });

/**
 * All six sides share one border object, so changing it in place for one side would change the
 * others.
 */
const allSix = (rgb: string): TableBorders => {
  const line = border1(rgb);
  return { top: line, bottom: line, left: line, right: line, insideH: line, insideV: line };
};
/**
 * Leaves out left, right and insideV, so lines run between and around the rows but not between
 * columns.
 */
const horizontal = (rgb: string): TableBorders => {
  const line = border1(rgb);
  return { top: line, bottom: line, insideH: line };
};

const bold: TableStyleFormat = { bold: true };
/**
 * The line lies below the cells that get this format: bold text above a rule.
 */
const boldAbove = (rgb: string): TableStyleFormat => ({
  ...bold,
  borders: { bottom: border1(rgb) },
});
/**
 * Bold comes along from the spread, so a header with this format needs no separate bold.
 */
const whiteOn = (backgroundColor: string): TableStyleFormat => ({
  ...bold,
  color: "#FFFFFF",
  backgroundColor,
});
const fill = (backgroundColor: string): TableStyleFormat => ({ backgroundColor });

/**
 * Built while the module loads, so the looks and helpers it uses must stay above it. Most banded
 * presets fill band1Horz alone and leave the other rows without a fill; GridTable5Dark-Accent1
 * fills both, with #D6E4F0 and #B4C6E7 in turn.
 */
export const BUILTIN_STYLES: readonly TableStylePreset[] = [
  { id: "TableNormal", name: "Normal Table", look: PLAIN },
  { id: "TableGrid", name: "Table Grid", look: PLAIN, tableBorders: allSix("000000") },
  {
    id: "TableGridLight",
    name: "Grid Table Light",
    look: HEADED,
    tableBorders: allSix("BFBFBF"),
    conditionals: { firstRow: boldAbove("000000") },
  },
  {
    id: "PlainTable1",
    name: "Plain Table 1",
    look: HEADED,
    tableBorders: horizontal("BFBFBF"),
    conditionals: { firstRow: bold },
  },
  {
    id: "PlainTable2",
    name: "Plain Table 2",
    look: BANDED,
    conditionals: { firstRow: boldAbove("7F7F7F"), band1Horz: fill("#F2F2F2") },
  },
  {
    id: "PlainTable3",
    name: "Plain Table 3",
    look: BANDED,
    conditionals: { firstRow: whiteOn("#A5A5A5"), band1Horz: fill("#E7E7E7") },
  },
  {
    id: "PlainTable4",
    name: "Plain Table 4",
    look: BANDED,
    conditionals: { firstRow: whiteOn("#000000"), band1Horz: fill("#F2F2F2") },
  },
  {
    id: "GridTable1Light-Accent1",
    name: "Grid Table 1 Light",
    look: HEADED,
    tableBorders: allSix("B4C6E7"),
    conditionals: { firstRow: boldAbove("4472C4") },
  },
  {
    id: "GridTable4-Accent1",
    name: "Grid Table 4 Accent 1",
    look: BANDED,
    tableBorders: allSix("4472C4"),
    conditionals: { firstRow: whiteOn("#4472C4"), band1Horz: fill("#D6E4F0") },
  },
  {
    id: "GridTable5Dark-Accent1",
    name: "Grid Table 5 Dark",
    look: BANDED,
    tableBorders: allSix("FFFFFF"),
    conditionals: {
      firstRow: whiteOn("#4472C4"),
      band1Horz: fill("#D6E4F0"),
      band2Horz: fill("#B4C6E7"),
    },
  },
  {
    id: "ListTable3-Accent2",
    name: "List Table 3 Accent 2",
    look: BANDED,
    tableBorders: { top: border1("ED7D31"), bottom: border1("ED7D31") },
    conditionals: { firstRow: whiteOn("#ED7D31"), band1Horz: fill("#FBE4D5") },
  },
  {
    id: "ListTable4-Accent3",
    name: "List Table 4 Accent 3",
    look: BANDED,
    tableBorders: horizontal("A5A5A5"),
    conditionals: { firstRow: whiteOn("#A5A5A5"), band1Horz: fill("#EDEDED") },
  },
  {
    id: "GridTable4-Accent5",
    name: "Grid Table 4 Accent 5",
    look: BANDED,
    tableBorders: allSix("5B9BD5"),
    conditionals: { firstRow: whiteOn("#5B9BD5"), band1Horz: fill("#DEEAF6") },
  },
  {
    id: "GridTable4-Accent6",
    name: "Grid Table 4 Accent 6",
    look: BANDED,
    tableBorders: allSix("70AD47"),
    conditionals: { firstRow: whiteOn("#70AD47"), band1Horz: fill("#E2EFDA") },
  },
];
