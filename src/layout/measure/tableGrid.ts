import { remember } from "../../model/remember";
import type { CellBorder, FlowTableRow, TableBlock } from "../flow/flowBlock";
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

/** Whether a cell draws the line above it and the one before it. */
export interface OwnLines {
  above: boolean;
  before: boolean;
}

/** By row and cell. Neighbours share a line: the upper or the left one draws it, if it has one there. */
export const getOwnLines = remember((rows: readonly FlowTableRow[]): OwnLines[][] => {
  const cellColumns = getCellColumns(rows);
  /** By column, whether the last cell there draws the line below it and the one behind it. */
  const below: boolean[] = [];
  const behind: boolean[] = [];
  return rows.map(({ cells }, rowIndex) =>
    cells.map(({ borders, colSpan = 1 }, cellIndex) => {
      const first = cellColumns[rowIndex]?.[cellIndex] ?? 0;
      const own = { above: false, before: !behind[first - 1] };
      for (let column = first; column < first + colSpan; column++) {
        if (!below[column]) own.above = true;
        below[column] = isDrawn(borders?.bottom);
        behind[column] = isDrawn(borders?.right);
      }
      return own;
    }),
  );
});

const isDrawn = (border: CellBorder | undefined) =>
  border !== undefined && border.width !== 0 && border.style !== "none";

/** The pixels that the line above a row takes when the row has to draw it. */
export const getLineAbove = ({ cells }: Pick<FlowTableRow, "cells"> = { cells: [] }) =>
  Math.max(0, ...cells.map(({ borders }) => borders?.top.room ?? 0));
