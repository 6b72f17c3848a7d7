import { remember } from "../../model/remember";
import type { FlowTableRow, TableBlock } from "../flow/flowBlock";
import type { TableMeasure } from "./blockMeasure";

/** Where the rows, columns and cells of a table stand; pixels from its top left corner. */
export interface TableGrid {
  /** The top of every row, and behind them the bottom of the last. */
  rowTops: number[];
  /** The left edge of every column, and behind them the right edge of the last. */
  columnLefts: number[];
  /** By row and cell. */
  cellColumns: number[][];
  /** How much of the table's height does not stand above the fragment's rows. */
  hiddenHeight: number;
}

/** The rows of a table that stand on one page. */
interface ShownRows {
  fromRow: number;
  rowHeights: readonly number[];
  repeatedRows: number;
}

/** With a fragment, its rows are as high as they stand on its page. */
export function getTableGrid(
  block: TableBlock,
  measure: TableMeasure,
  { fromRow = 0, rowHeights = [], repeatedRows = 0 }: Partial<ShownRows> = {},
): TableGrid {
  const heights = measure.rows.map((row, index) => rowHeights[index - fromRow] ?? row.height);
  const rowTops = addUp(heights);
  return {
    rowTops,
    columnLefts: addUp(measure.columnWidths),
    cellColumns: getCellColumns(block.rows),
    hiddenHeight: (rowTops[fromRow] ?? 0) - (rowTops[repeatedRows] ?? 0),
  };
}

/** Where each length begins when they stand side by side from `start` on, and where the last ends. */
export function addUp(lengths: readonly number[], start = 0): number[] {
  let end = start;
  return [start, ...lengths.map((length) => (end += length))];
}

/**
 * The grid column of every cell, row by row. A cell that spans rows keeps its columns in them. Every
 * page on which the table stands asks for them.
 */
export const getCellColumns = remember((rows: readonly FlowTableRow[]): number[][] => {
  /** By column, the row from which it is free again. */
  const freeFrom: number[] = [];
  return rows.map((row, rowIndex) => {
    let column = row.columnsBefore ?? 0;
    return row.cells.map(({ colSpan = 1, rowSpan = 1 }) => {
      while ((freeFrom[column] ?? 0) > rowIndex) column++;
      const first = column;
      for (; column < first + colSpan; column++) freeFrom[column] = rowIndex + rowSpan;
      return first;
    });
  });
});
