/*
 * Keeps one selected table cell, or null, in a snapshot that subscribers are told about. Selecting
 * replaces the cell before it, so two are never selected at once.
 */
import { Subscribable } from "../history/Subscribable";

/** A cell of one of the body's tables; the column is counted in the table grid. */
export interface TableCellCoords {
  tableIndex: number;
  rowIndex: number;
  columnIndex: number;
}

export class TableSelectionManager extends Subscribable<{ selectedCell: TableCellCoords | null }> {
  constructor() {
    super({ selectedCell: null });
  }

  /**
   * An arrow field keeps its "this", so it can be handed on as a bare function.
   */
  selectCell = (selectedCell: TableCellCoords): void => this.setSnapshot({ selectedCell });

  clearSelection = (): void => this.setSnapshot({ selectedCell: null });

  getSelectedCell = (): TableCellCoords | null => this.getSnapshot().selectedCell;

  isCellSelected = (tableIndex: number, rowIndex: number, columnIndex: number): boolean => {
    const cell = this.getSelectedCell();
    // Without a selection the first comparison is undefined against a number, so the null cell is
    // not read further.
    return (
      cell?.tableIndex === tableIndex &&
      cell.rowIndex === rowIndex &&
      cell.columnIndex === columnIndex
    );
  };
}
