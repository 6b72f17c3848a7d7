/*
 * Selects a whole table, row or column as a cell selection. Each command supplies a function that
 * lists cells of the grid, and `selectCells` uses just the first and the last of them as opposite
 * corners. It declines outside a table or when the list is empty.
 */
import { CellSelection } from "prosemirror-tables";
import type { EditorCommand } from "../base/extension";
import { type ContextInTable, getTableContext } from "./tableContext";
import {
  buildTableGrid,
  cellInColumn,
  cellsInRow,
  type GridCell,
  ownCells,
  type TableCellGrid,
} from "./tableGrid";

export const selectTable = selectCells((grid) => {
  const top = cellsInRow(grid, 0);
  const bottom = cellsInRow(grid, grid.totalRows - 1);
  // In "a b c / d e" nothing lies below c, so the corners are c and d instead of a and e.
  const isWhole = cellInColumn(grid, grid.totalRows - 1, grid.totalCols - 1);
  // When the last row ends early, the other two corners span the table.
  return isWhole ? [...top, ...bottom] : [...top.slice(-1), ...bottom.slice(0, 1)];
});

/**
 * A row covered only by cells from higher rows has none of its own, and the command declines.
 */
export const selectRow = selectCells((grid, { rowIndex }) => ownCells(grid, rowIndex));

export const selectColumn = selectCells((grid, { columnIndex }) =>
  Array.from({ length: grid.totalRows }, (_, row) => cellInColumn(grid, row, columnIndex)).filter(
    (cell) => cell !== undefined,
  ),
);

/** Selects the rectangle between the first and the last of the cells. */
function selectCells(
  choose: (grid: TableCellGrid, context: ContextInTable) => GridCell[],
): EditorCommand {
  return (state, dispatch) => {
    const context = getTableContext(state);
    if (!context.isInTable) return false;
    const cells = choose(buildTableGrid(context.table, context.tablePos), context);
    const [first, last] = [cells[0], cells.at(-1)];
    if (!first || !last) return false;
    dispatch?.(state.tr.setSelection(CellSelection.create(state.doc, first.pos, last.pos)));
    return true;
  };
}
