/*
 * Applies a table style by writing its result into the cells. The command stores the style's id on
 * the table, lays the cells out as a grid, picks for each cell the format of its place, and sets
 * the fill and borders that follow. Attribute changes move no positions, so the grid holds
 * throughout the loop.
 */
import { anyFields, definedFields } from "../../../model/definedFields";
import type { TableBorders, TableLook } from "../../../model/table";
import type { CellBorders } from "../base/nodeAttrs";
import { setNodeAttrs, tableCommand } from "./tableCommand";
import { buildTableGrid, cellsInRow, lastRow, ownCells } from "./tableGrid";

/** A table style as the author applies it: borders and fills by a cell's place in the table. */
export interface TableStyleData {
  styleId: string;
  tableBorders?: TableBorders;
  conditionals?: Readonly<Partial<Record<TableStylePart, TableStyleFormat>>>;
  look?: TableLook;
}

type TableStylePart =
  | "firstRow"
  | "lastRow"
  | "firstCol"
  | "lastCol"
  | "band1Horz"
  | "band2Horz"
  | "nwCell"
  | "neCell"
  | "swCell"
  | "seCell";

export interface TableStyleFormat {
  bold?: boolean;
  /** Colours with or without "#". */
  color?: string;
  backgroundColor?: string;
  borders?: CellBorders;
}

/**
 * Used only when a style has no look at all; a look of { lastRow: true } brings no first row with
 * it.
 */
const DEFAULT_LOOK: TableLook = { firstRow: true };

export const applyTableStyle = (style: TableStyleData) =>
  tableCommand((tr, { table, tablePos }) => {
    const { styleId, tableBorders = {}, conditionals = {}, look = DEFAULT_LOOK } = style;
    const { insideH, insideV, ...outside } = tableBorders;
    tr.setNodeAttribute(tablePos, "styleId", styleId);
    const grid = buildTableGrid(table, tablePos);
    const bottomRow = grid.totalRows - 1;
    let dataRows = 0;
    for (let row = 0; row <= bottomRow; row++) {
      const isTop = row === 0 && look.firstRow;
      const isBottom = row === bottomRow && look.lastRow;
      // The count goes up only for rows that are neither top nor bottom, as || stops before it.
      // With a header, row 1 is band1Horz, row 2 band2Horz and row 3 band1Horz again.
      const band = isTop || isBottom || dataRows++ % 2 === 0 ? "band1Horz" : "band2Horz";
      const ofRow = isTop ? "firstRow" : isBottom ? "lastRow" : look.noHBand ? null : band;
      const cells = cellsInRow(grid, row);
      const [first, last] = [cells[0], cells.at(-1)];
      for (const cell of ownCells(grid, row)) {
        const isLeft = cell === first && look.firstColumn;
        const isRight = cell === last && look.lastColumn;
        // A column part goes before the row's part, and the first column before the last where one
        // cell is both.
        const part = isLeft ? "firstCol" : isRight ? "lastCol" : ofRow;
        // A corner format wins where the style has one; otherwise the top left cell takes
        // firstCol, not firstRow.
        const format =
          (isTop && isLeft && conditionals.nwCell) ||
          (isTop && isRight && conditionals.neCell) ||
          (isBottom && isLeft && conditionals.swCell) ||
          (isBottom && isRight && conditionals.seCell) ||
          (part && conditionals[part]);
        // Inner edges take the inside borders, or the outer ones if there are none. A cell over
        // rows 1 and 2 of three reaches the bottom row, so its lower edge is an outer one. Borders
        // of the part's format override both.
        const borders = anyFields<CellBorders>({
          top: (row > 0 && insideH) || outside.top,
          bottom: (lastRow(cell) < bottomRow && insideH) || outside.bottom,
          left: (cell !== first && insideV) || outside.left,
          right: (cell !== last && insideV) || outside.right,
          ...definedFields(format?.borders ?? {}),
        });
        // "#FFEECC" is stored as "FFEECC". Null clears what an earlier style left.
        setNodeAttrs(tr, cell.pos, {
          backgroundColor: format?.backgroundColor?.replace(/^#/, "") || null,
          borders: borders ?? null,
        });
      }
    }
  });
