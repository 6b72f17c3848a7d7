/*
 * Joins a store for the selected cell with the document that the caller owns. A click stores
 * coordinates; each render looks the table up again by them and builds the context; an action
 * hands a new document to onChange and stores the moved selection. The hook keeps no document
 * itself, so a change shows only once the caller passes the new one back.
 */
import { useState, useSyncExternalStore } from "react";
import type { Document } from "../../../model/document";
import { TableSelectionManager } from "./TableSelectionManager";
import { applyTableAction, createTableContext } from "./tableActions";
import {
  deleteTableFromDocument,
  getTableFromDocument,
  updateTableInDocument,
} from "./tableOperations";

interface TableSelectionOptions {
  document?: Document | null;
  onChange?: (document: Document) => void;
}

/** The selected cell of one of the document's tables, and the actions on it. */
export function useTableSelection({ document, onChange }: TableSelectionOptions) {
  // The initialiser runs once per mounted component, so the selection outlasts its renders.
  const [manager] = useState(() => new TableSelectionManager());
  const { selectedCell } = useSyncExternalStore(manager.subscribe, manager.getSnapshot);
  // Always of the present document, so that no action brings back a table from before an edit.
  const table = document && selectedCell && getTableFromDocument(document, selectedCell.tableIndex);
  // Null as well when the stored coordinates name a table that the document no longer has.
  const context = table && selectedCell ? createTableContext(table, selectedCell) : null;

  const handleCellClick = (tableIndex: number, rowIndex: number, columnIndex: number) => {
    if (!document) return;
    const isThere = getTableFromDocument(document, tableIndex);
    if (isThere) manager.selectCell({ tableIndex, rowIndex, columnIndex });
    else manager.clearSelection();
  };

  const handleAction = (action: string) => {
    if (!document || !context) return;
    const { tableIndex } = context.selection;
    if (action === "deleteTable") {
      // The tables behind it move up by one number, so a kept selection would point into the next
      // table.
      manager.clearSelection();
      onChange?.(deleteTableFromDocument(document, tableIndex));
      return;
    }
    const change = applyTableAction(context, action);
    // A declined action leaves both the document and the selection alone.
    if (!change) return;
    onChange?.(updateTableInDocument(document, tableIndex, change.table));
    // These coordinates are meant for the changed table: after addRowAbove on row 0 they say row
    // 1.
    manager.selectCell(change.selection);
  };

  return {
    state: context ? { context, table: context.table, ...context.selection } : NOTHING_SELECTED,
    tableContext: context,
    handleCellClick,
    handleAction,
    clearSelection: manager.clearSelection,
    isCellSelected: manager.isCellSelected,
  };
}

/**
 * Has the same keys as a selected state, so callers can destructure either one.
 */
const NOTHING_SELECTED = {
  context: null,
  table: null,
  tableIndex: null,
  rowIndex: null,
  columnIndex: null,
} as const;
