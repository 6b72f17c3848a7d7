/*
 * Builds the commands that insert or delete one table row without breaking merged cells. Each
 * change starts from a grid of the table as it stands before the change, and the positions in that
 * grid guide the edits. On insertion, a cell that crosses the new boundary gets longer and each
 * other cell of the row gets a new neighbour. On deletion, a cell that reaches further down is
 * first carried into the next row. The row removal also works on a transaction that already holds
 * steps, so rows can be taken out one after another.
 */
import type { Transaction } from "prosemirror-state";
import type { MarkChange } from "../../../model/paragraph";
import type { EditorSchema } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { tableCellAttrs, tableRowAttrs } from "../base/nodeAttrs";
import { DEFAULT_ROW_HEIGHT } from "./insertTable";
import { createCellLike } from "./newCell";
import { tableCommand } from "./tableCommand";
import type { ContextInTable } from "./tableContext";
import {
  buildTableGrid,
  cellPosInRow,
  cellsInRow,
  type GridCell,
  isColumnDeleted,
  lastRow,
  ownCells,
  removeRow,
  rowRange,
  type TableCellGrid,
} from "./tableGrid";

export const addRowAbove = addRow("above");
export const addRowBelow = addRow("below");

function addRow(side: "above" | "below"): EditorCommand {
  return tableCommand((tr, { table, tablePos, rowIndex }, state) => {
    const { nodes }: EditorSchema = state.schema;
    const grid = buildTableGrid(table, tablePos);
    // The index that the new row will have. Below row 0 it is 1, so a cell that covers rows 0 and
    // 1 crosses it and goes from rowspan 2 to 3.
    const newIndex = side === "above" ? rowIndex : rowIndex + 1;
    const cells = cellsInRow(grid, rowIndex).flatMap((cell) => {
      // A cell that spans the place grows instead.
      const isSpanning = cell.rowIdx < newIndex && lastRow(cell) >= newIndex;
      // Setting an attribute moves no positions, so the row range of the grid still holds for the
      // insertion below.
      if (isSpanning) tr.setNodeAttribute(cell.pos, "rowspan", cell.rowspan + 1);
      return isSpanning
        ? []
        : createCellLike(cell.node, { markChange: deletionOfColumn(grid, cell) });
    });
    // The new row takes its height from the row with the cursor; a height of 0 or none falls back
    // to the default.
    const { height, heightRule } = tableRowAttrs(table.child(rowIndex));
    const attrs = { height: height || DEFAULT_ROW_HEIGHT, heightRule: heightRule ?? "atLeast" };
    const { from, to } = rowRange(grid, rowIndex);
    tr.insert(side === "above" ? from : to, nodes.tableRow.create(attrs, cells));
  });
}

/** What is suggested for all of a column goes for a new cell, too: it would be left over. */
const deletionOfColumn = (grid: TableCellGrid, { node, colIdx }: GridCell): MarkChange | null =>
  isColumnDeleted(grid, colIdx) ? tableCellAttrs(node).markChange : null;

/**
 * Another row must remain that is not itself suggested for deletion.
 */
export const deleteRow = tableCommand(takeRowOut, ({ table, rowIndex }) =>
  table.children.some(
    (row, index) => index !== rowIndex && tableRowAttrs(row).markChange?.type !== "deletion",
  ),
);

/** The table must have others. */
export function takeRowOut(
  tr: Transaction,
  { table, tablePos, rowIndex }: Pick<ContextInTable, "table" | "tablePos" | "rowIndex">,
): void {
  const grid = buildTableGrid(table, tablePos);
  // The table already reflects the steps before this point, so only later ones may shift the
  // grid's positions.
  const stepCount = tr.steps.length;
  for (const { node, colIdx, rowspan } of ownCells(grid, rowIndex)) {
    // A cell that reaches further keeps its text and begins a row later.
    if (rowspan === 1) continue;
    // Each cell inserted in this loop pushes the following places back, hence the mapping.
    const pos = tr.mapping.slice(stepCount).map(cellPosInRow(grid, rowIndex + 1, colIdx));
    // With rowspan 3 in row 0 the cell begins again in row 1 with rowspan 2. This must happen
    // before the row goes.
    tr.insert(pos, node.type.create({ ...node.attrs, rowspan: rowspan - 1 }, node.content));
  }
  removeRow(tr, grid, rowIndex);
}
