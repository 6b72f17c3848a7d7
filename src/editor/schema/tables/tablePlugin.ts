/*
 * Gathers the table plugins, keys and commands into one extension. An entry under commands is a
 * function that takes the command's arguments and returns the editor command, which is then called
 * with state and dispatch. Keys are bound to editor commands directly, which return false to let
 * the key go on to other handlers.
 */
import { chainCommands } from "prosemirror-commands";
import { columnResizing } from "prosemirror-tables";
import type { BorderSpec } from "../../../model/formatting";
import { createExtension } from "../base/extension";
import { activeCellPlugin } from "./activeCell";
import { applyTableStyle } from "./applyTableStyle";
import {
  setCellBorder,
  setTableBorderColor,
  setTableBorders,
  setTableBorderWidth,
} from "./cellBorders";
import { goToCellAbove } from "./cellNavigation";
import {
  setCellFillColor,
  setCellMargins,
  setCellTextDirection,
  setCellVerticalAlign,
  toggleNoWrap,
} from "./changeCells";
import {
  autoFitContents,
  distributeColumns,
  setRowHeight,
  setTableProperties,
  toggleHeaderRow,
} from "./changeTable";
import { deleteTable, deleteTableIfSelected, preventMergeTowards } from "./deleteTable";
import { insertTable } from "./insertTable";
import { mergeCells, splitCell } from "./mergeCells";
import { openLineAboveTable } from "./openLineAboveTable";
import { selectColumn, selectRow, selectTable } from "./selectCells";
import { addColumnLeft, addColumnRight, deleteColumn } from "./tableColumns";
import { createTableEditing } from "./tableEditing";
import { addRowAbove, addRowBelow, deleteRow } from "./tableRows";

/**
 * The first command that returns true ends the chain, so a wholly selected table is dealt with
 * before a merge with a neighbour is considered. Backspace passes -1 and Delete 1.
 */
const deleteAtTable = (direction: 1 | -1) =>
  chainCommands(deleteTableIfSelected, preventMergeTowards(direction));

export const TablePluginExtension = createExtension({
  name: "tablePlugin",
  // A plugin listed earlier gets an event first, so dragging a column's edge comes before the
  // mouse handling of the table editing.
  onSchemaReady: () => ({
    plugins: [
      columnResizing({ handleWidth: 5, cellMinWidth: 25, lastColumnResizable: true }),
      createTableEditing(),
      activeCellPlugin,
    ],
    keyboardShortcuts: {
      Enter: openLineAboveTable,
      Backspace: deleteAtTable(-1),
      Delete: deleteAtTable(1),
      ArrowLeft: goToCellAbove,
    },
    commands: {
      insertTable,
      // Already a command on state and dispatch, so it is wrapped; registered bare, it would take
      // the caller's arguments for its state. Entries without a wrapper, such as insertTable,
      // build their command from the arguments.
      addRowAbove: () => addRowAbove,
      addRowBelow: () => addRowBelow,
      deleteRow: () => deleteRow,
      addColumnLeft: () => addColumnLeft,
      addColumnRight: () => addColumnRight,
      deleteColumn: () => deleteColumn,
      deleteTable: () => deleteTable,
      selectTable: () => selectTable,
      selectRow: () => selectRow,
      selectColumn: () => selectColumn,
      mergeCells: () => mergeCells,
      splitCell: () => splitCell,
      setCellBorder,
      setTableBorders,
      removeTableBorders: () => setTableBorders("none"),
      // An omitted border is passed on as undefined, which leaves the choice to setTableBorders.
      setAllTableBorders: (border?: BorderSpec) => setTableBorders("all", border),
      setOutsideTableBorders: (border?: BorderSpec) => setTableBorders("outside", border),
      setInsideTableBorders: (border?: BorderSpec) => setTableBorders("inside", border),
      setTableBorderColor,
      setTableBorderWidth,
      setCellFillColor,
      setCellVerticalAlign,
      setCellMargins,
      setCellTextDirection,
      toggleNoWrap,
      setRowHeight,
      toggleHeaderRow,
      distributeColumns,
      autoFitContents,
      setTableProperties,
      applyTableStyle,
    },
  }),
});
