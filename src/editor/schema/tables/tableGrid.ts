import type { Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { TableMap } from "prosemirror-tables";
import { tableCellAttrs } from "../base/nodeAttrs";

/** A cell in its place: the row and the column of the table grid where it begins. */
export interface GridCell {
  rowIdx: number;
  colIdx: number;
  colspan: number;
  rowspan: number;
  pos: number;
  node: Node;
}

export interface TableCellGrid {
  cellByPos: ReadonlyMap<number, GridCell>;
  /** By "row,column": the cell that begins in the column and covers the row. */
  cellByRC: ReadonlyMap<string, number>;
  totalRows: number;
  totalCols: number;
}

export function buildTableGrid(table: Node, tablePos: number): TableCellGrid {
  const { map, width, height } = TableMap.get(table);
  const cellByPos = new Map<number, GridCell>();
  const cellByRC = new Map<string, number>();
  for (const [index, offset] of map.entries()) {
    // The toolkit writes 0 where a row ends before the table does.
    const node = offset && table.nodeAt(offset);
    if (!node) continue;
    const pos = tablePos + 1 + offset;
    const rowIdx = Math.floor(index / width);
    const colIdx = index % width;
    const known = cellByPos.get(pos);
    if (!known) {
      const { colspan, rowspan } = tableCellAttrs(node);
      cellByPos.set(pos, { rowIdx, colIdx, colspan, rowspan, pos, node });
    }
    if (!known || known.colIdx === colIdx) cellByRC.set(`${rowIdx},${colIdx}`, pos);
  }
  return { cellByPos, cellByRC, totalRows: height, totalCols: width };
}

export const cellStartingAt = (
  { cellByPos, cellByRC }: TableCellGrid,
  row: number,
  column: number,
) => cellByPos.get(cellByRC.get(`${row},${column}`) ?? -1);

/** From left to right, with the cells that reach into the row from above. */
export const cellsInRow = (grid: TableCellGrid, row: number): GridCell[] =>
  Array.from({ length: grid.totalCols }, (_, column) => cellStartingAt(grid, row, column)).filter(
    (cell) => cell !== undefined,
  );

/** The cells that begin in the row. */
export const ownCells = (grid: TableCellGrid, row: number): GridCell[] =>
  cellsInRow(grid, row).filter(({ rowIdx }) => rowIdx === row);

/** The cell that covers the column in that row; none where the row is too short. */
export const cellInColumn = (grid: TableCellGrid, row: number, column: number) =>
  cellsInRow(grid, row).find((cell) => cell.colIdx <= column && column <= lastColumn(cell));

const numbersTo = (count: number) => Array.from({ length: count }, (_, number) => number);

/** Whether the column will be gone when what is suggested has been accepted. */
export const isColumnDeleted = (grid: TableCellGrid, column: number): boolean =>
  numbersTo(grid.totalRows).every((row) => {
    const cell = cellInColumn(grid, row, column); // a row can end before it
    return !cell || cell.node.attrs.markChange?.type === "deletion";
  });

export const hasOtherColumns = (grid: TableCellGrid, column: number): boolean =>
  numbersTo(grid.totalCols).some((other) => other !== column && !isColumnDeleted(grid, other));

export const lastColumn = ({ colIdx, colspan }: GridCell) => colIdx + colspan - 1;
export const lastRow = ({ rowIdx, rowspan }: GridCell) => rowIdx + rowspan - 1;

/** From right before the row to right behind it. */
export function rowRange(grid: TableCellGrid, row: number): { from: number; to: number } {
  const cells = ownCells(grid, row);
  const [first, last] = [cells[0], cells.at(-1)];
  if (!first || !last) throw new RangeError(`Row ${row} has no cells of its own`);
  return { from: first.pos - 1, to: last.pos + last.node.nodeSize + 1 };
}

/** Where a cell goes that is to begin in the column. */
export const cellPosInRow = (grid: TableCellGrid, row: number, column: number): number =>
  ownCells(grid, row).find(({ colIdx }) => colIdx >= column)?.pos ?? rowRange(grid, row).to - 1;

/** Takes a row out and shortens the cells that reach into it from above. */
export function removeRow(tr: Transaction, grid: TableCellGrid, row: number): void {
  for (const { pos, rowIdx } of cellsInRow(grid, row)) {
    const cell = rowIdx < row && tr.doc.nodeAt(pos);
    if (cell) tr.setNodeAttribute(pos, "rowspan", tableCellAttrs(cell).rowspan - 1);
  }
  const { from, to } = rowRange(grid, row);
  tr.delete(from, to);
}

/** The rectangle around the cells; its last row and column belong to it. */
export const boundsOf = (cells: readonly GridCell[]) => ({
  top: Math.min(...cells.map(({ rowIdx }) => rowIdx)),
  bottom: Math.max(...cells.map(lastRow)),
  left: Math.min(...cells.map(({ colIdx }) => colIdx)),
  right: Math.max(...cells.map(lastColumn)),
});
