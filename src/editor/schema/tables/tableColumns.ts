/*
 * Adds and removes columns row by row, then shares the width out anew. The grid is built once from
 * the table as it was, and going from the last row to the first keeps its positions usable while
 * the transaction changes. A merged cell across the column is widened or narrowed where it begins
 * and passed over in its lower rows. Only when all rows are done does `shareOutWidth` count the
 * columns.
 */
import type { Transaction } from "prosemirror-state";
import { TableMap } from "prosemirror-tables";
import type { EditorCommand } from "../base/extension";
import { tableCellAttrs } from "../base/nodeAttrs";
import { createCellLike } from "./newCell";
import { setNodeAttrs, tableCommand } from "./tableCommand";
import {
  buildTableGrid,
  cellInColumn,
  cellPosInRow,
  type GridCell,
  hasOtherColumns,
  lastColumn,
  ownCells,
  removeRow,
} from "./tableGrid";
import { tableWidthInTwips } from "./tableWidth";

export const addColumnLeft = addColumn("left");
export const addColumnRight = addColumn("right");

function addColumn(side: "left" | "right"): EditorCommand {
  return tableCommand((tr, { table, tablePos, columnIndex }) => {
    const grid = buildTableGrid(table, tablePos);
    // From the last row to the first, so that the positions still to come stay valid.
    for (let row = grid.totalRows - 1; row >= 0; row--) {
      const cell = cellInColumn(grid, row, columnIndex);
      if (cell && side === "left" && cell.colIdx < columnIndex) {
        // The new column runs through this cell, which grows instead.
        if (cell.rowIdx === row) changeSpan(tr, cell, columnIndex, 1);
        continue;
      }
      // A row that ends before the column gets its cell at the end.
      const neighbour = cell ?? ownCells(grid, row).at(-1);
      if (!neighbour) continue;
      // To the right of a cell over columns 1 and 2 the new one belongs in column 3.
      const column = cell && side === "left" ? columnIndex : lastColumn(neighbour) + 1;
      const colwidth = tableCellAttrs(neighbour.node).colwidth?.slice(0, 1) ?? null;
      // The new cell spans a single row, so beside a cell over two rows each of them gets its own.
      const added = createCellLike(neighbour.node, { colspan: 1, colwidth });
      tr.insert(cellPosInRow(grid, row, column), added);
    }
    shareOutWidth(tr, tablePos);
  });
}

export const deleteColumn = tableCommand(
  (tr, { table, tablePos, columnIndex }) => {
    const grid = buildTableGrid(table, tablePos);
    for (let row = grid.totalRows - 1; row >= 0; row--) {
      const cell = cellInColumn(grid, row, columnIndex);
      // Passes over rows without a cell there, and cells that began higher up: their turn comes in
      // their first row.
      if (cell?.rowIdx !== row) continue;
      if (cell.colspan > 1) changeSpan(tr, cell, columnIndex, -1);
      else if (ownCells(grid, row).length === 1) removeRow(tr, grid, row);
      else tr.delete(cell.pos, cell.pos + cell.node.nodeSize);
    }
    shareOutWidth(tr, tablePos);
  },
  ({ table, tablePos, columnIndex }) =>
    hasOtherColumns(buildTableGrid(table, tablePos), columnIndex),
);

/** Gives a cell a column more or less at that place. */
function changeSpan(tr: Transaction, cell: GridCell, column: number, by: 1 | -1): void {
  const { colspan, colwidth } = tableCellAttrs(cell.node);
  // For a cell from column 1 with widths 100, 120 and 80, column 2 is entry 1: adding gives 100,
  // 0, 120, 80 and removing gives 100, 80.
  const at = column - cell.colIdx;
  const widths = by > 0 ? colwidth?.toSpliced(at, 0, 0) : colwidth?.toSpliced(at, 1);
  setNodeAttrs(tr, cell.pos, { colspan: colspan + by, colwidth: widths ?? null });
}

/** Equal columns, in percent for the cells of the first row. */
function shareOutWidth(tr: Transaction, tablePos: number): void {
  // Read from the transaction, as the table has changed; its own position has not, since the
  // changes were all inside it.
  const table = tr.doc.nodeAt(tablePos);
  if (!table) return;
  const { width: columnCount } = TableMap.get(table);
  const width = Math.floor(100 / columnCount);
  // The 2 below steps into the table and into its first row, where `offset` counts from.
  table.child(0).forEach((_cell, offset) => {
    setNodeAttrs(tr, tablePos + 2 + offset, { width, widthType: "pct" });
  });
  // The table's list is in twips, unlike the cells' percentages: 9360 over 4 columns give 2340
  // each, beside 25 percent.
  const columnWidth = Math.floor(tableWidthInTwips(table) / columnCount);
  const columnWidths = Array.from({ length: columnCount }, () => columnWidth);
  tr.setNodeAttribute(tablePos, "columnWidths", columnWidths);
}
