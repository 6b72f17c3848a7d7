/*
 * Works out what a named action does to a table and where the selected cell is afterwards, without
 * touching the document or the stored selection. The context is made first and carries the counts
 * and the split flag that the action relies on. It describes one state of the table, so a changed
 * table needs a new context.
 */
import type { Table } from "../../../model/table";
import type { TableCellCoords } from "./TableSelectionManager";
import {
  addColumn,
  addRow,
  deleteColumnAt,
  deleteRowAt,
  getCellAt,
  getColumnCount,
  isMerged,
  splitCellAt,
} from "./tableOperations";

/** A table of the document model with its selected cell. */
export interface ModelTableContext {
  table: Table;
  selection: TableCellCoords;
  canSplitCell: boolean;
  rowCount: number;
  columnCount: number;
}

export function createTableContext(table: Table, selection: TableCellCoords): ModelTableContext {
  // Null when the row ends before the column; such a place can't be split.
  const cell = getCellAt(table, selection.rowIndex, selection.columnIndex);
  return {
    table,
    selection,
    canSplitCell: cell !== null && isMerged(cell),
    rowCount: table.rows.length,
    columnCount: getColumnCount(table),
  };
}

/** What an action makes of the table, and the cell that is selected then; null when it declines. */
export function applyTableAction(
  { table, selection, canSplitCell, rowCount, columnCount }: ModelTableContext,
  action: string,
): Pick<ModelTableContext, "table" | "selection"> | null {
  const { rowIndex, columnIndex } = selection;
  // Indices that are not given stay as they were, the table's own among them.
  const change = (changed: Table, moved: Partial<TableCellCoords> = {}) => ({
    table: changed,
    selection: { ...selection, ...moved },
  });
  switch (action) {
    case "addRowAbove":
      // The new row takes the selected row's index, so the same cell is now one further down: row
      // 0 becomes row 1.
      return change(addRow(table, rowIndex, "before"), { rowIndex: rowIndex + 1 });
    case "addRowBelow":
      return change(addRow(table, rowIndex));
    case "addColumnLeft":
      return change(addColumn(table, columnIndex, "before"), { columnIndex: columnIndex + 1 });
    case "addColumnRight":
      return change(addColumn(table, columnIndex));
    case "deleteRow":
      // Declining, rather than returning the unchanged table, lets the caller skip its change
      // callback.
      if (rowCount <= 1) return null;
      // After the deletion the last index is rowCount - 2: deleting row 1 of 2 selects row 0,
      // while deleting row 0 of 3 stays at 0.
      return change(deleteRowAt(table, rowIndex), { rowIndex: Math.min(rowIndex, rowCount - 2) });
    case "deleteColumn":
      if (columnCount <= 1) return null;
      return change(deleteColumnAt(table, columnIndex), {
        columnIndex: Math.min(columnIndex, columnCount - 2),
      });
    // The selection stays on its grid place, which after the split is a cell of its own.
    case "splitCell":
      return canSplitCell ? change(splitCellAt(table, rowIndex, columnIndex)) : null;
    default:
      return null;
  }
}
