import { Slice } from "prosemirror-model";
import { type EditorState, Selection, type Transaction } from "prosemirror-state";
import { CellSelection, TableMap } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import { deleteTableIfSelected } from "./deleteTable";
import { getTableContext } from "./tableContext";
import { buildTableGrid, cellsInRow, rowRange } from "./tableGrid";
import { takeRowOut } from "./tableRows";

// Who selects all cells of a row means the row: it can be cut and comes in as a row again.

export const selectsRows = (selection: Selection): selection is CellSelection =>
  selection instanceof CellSelection && selection.isRowSelection();

/** Rows with both their ends are whole; without these, their cells may be a part of them. */
export function copyWholeRows(slice: Slice, { state }: EditorView): Slice {
  const isRows = slice.content.firstChild?.type.name === "tableRow";
  return isRows && selectsRows(state.selection) ? new Slice(slice.content, 0, 0) : slice;
}

/** With the last of its rows the table goes too. */
export function takeRowsOut(state: EditorState, { $anchorCell, $headCell }: CellSelection) {
  let { tr } = state;
  if (deleteTableIfSelected(state, (deletion) => (tr = deletion))) return tr;
  const start = $anchorCell.start(-1);
  const grid = TableMap.get($anchorCell.node(-1));
  const { top, bottom } = grid.rectBetween($anchorCell.pos - start, $headCell.pos - start);
  for (let rowIndex = bottom - 1; rowIndex >= top; rowIndex--) {
    const table = tr.doc.nodeAt(start - 1);
    if (table) takeRowOut(tr, { table, tablePos: start - 1, rowIndex });
  }
  const place = tr.doc.resolve(tr.doc.resolve(start).posAtIndex(top));
  return tr.setSelection(Selection.near(place, bottom === grid.height ? -1 : 1));
}

/** Puts them above the row with the caret, or above all rows with which that shares a merged cell. */
export function pasteWholeRows({ state, dispatch }: EditorView, slice: Slice): boolean {
  const { content, openStart, openEnd } = slice;
  const isWhole = openStart + openEnd === 0 && content.firstChild?.type.name === "tableRow";
  const context = getTableContext(state);
  if (!isWhole || !context.isInTable || context.hasMultiCellSelection) return false;
  const grid = buildTableGrid(context.table, context.tablePos);
  let { rowIndex } = context;
  while (cellsInRow(grid, rowIndex).some(({ rowIdx }) => rowIdx < rowIndex)) rowIndex--;
  const { from } = rowRange(grid, rowIndex);
  const tr: Transaction = state.tr.insert(from, content);
  tr.setSelection(Selection.near(tr.doc.resolve(from + content.size), -1));
  dispatch(tr.scrollIntoView().setMeta("paste", true).setMeta("uiEvent", "paste"));
  return true;
}
