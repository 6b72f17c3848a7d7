import type { BorderSpec } from "../../../model/formatting";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import type { BorderAction, TableAction } from "../../ui/toolbar/table/tableAction";
import type { OpenDocument } from "../OpenDocument";
import { runCommand } from "./runCommand";

/** Changes the table around the selection, or its selected cells. */
export const applyTableAction = (open: OpenDocument, action: DocumentAction) =>
  runCommand(open, commandFor(action, open));

/** All but the one that opens a dialog. */
type DocumentAction = Exclude<TableAction, { type: "openTableProperties" }>;

const PLAIN_COMMANDS: Record<Exclude<TableAction & string, BorderAction>, EditorCommand> = {
  addRowAbove: commands.addRowAbove,
  addRowBelow: commands.addRowBelow,
  addColumnLeft: commands.addColumnLeft,
  addColumnRight: commands.addColumnRight,
  mergeCells: commands.mergeCells,
  splitCell: commands.splitCell,
  deleteRow: commands.deleteRow,
  deleteColumn: commands.deleteColumn,
  deleteTable: commands.deleteTable,
};

const onlyOn = (side: "top" | "bottom" | "left" | "right") => (border: BorderSpec) =>
  commands.setCellBorder(side, border, true);

const BORDER_COMMANDS: Record<BorderAction, (border: BorderSpec) => EditorCommand> = {
  borderAll: (border) => (state, dispatch) => commands.setAllTableBorders(state, dispatch, border),
  borderOutside: (border) => (state, dispatch) =>
    commands.setOutsideTableBorders(state, dispatch, border),
  borderInside: (border) => (state, dispatch) =>
    commands.setInsideTableBorders(state, dispatch, border),
  borderTop: onlyOn("top"),
  borderBottom: onlyOn("bottom"),
  borderLeft: onlyOn("left"),
  borderRight: onlyOn("right"),
  borderNone: () => commands.removeTableBorders,
};

/** Borders are drawn with the colour and width that the author chose last, or the colour last seen. */
function commandFor(action: DocumentAction, { selection }: OpenDocument): EditorCommand {
  if (typeof action === "string") {
    return isBorderAction(action)
      ? BORDER_COMMANDS[action](selection.borderSpec)
      : PLAIN_COMMANDS[action];
  }
  switch (action.type) {
    case "borderColor":
      selection.borderSpec = { ...selection.borderSpec, color: { rgb: action.color } };
      return commands.setTableBorderColor(action.color);
    case "borderWidth":
      selection.borderSpec = { ...selection.borderSpec, size: action.size };
      return commands.setTableBorderWidth(action.size);
    case "cellFillColor":
      return commands.setCellFillColor(action.color);
    case "cellVerticalAlign":
      return commands.setCellVerticalAlign(action.align);
    case "tableProperties":
      return commands.setTableProperties(action.props);
    case "toggleHeaderRow":
      return commands.toggleHeaderRow();
    case "distributeColumns":
      return commands.distributeColumns();
    case "autoFitContents":
      return commands.autoFitContents();
    case "toggleNoWrap":
      return commands.toggleNoWrap();
  }
}

const isBorderAction = (action: TableAction & string): action is BorderAction =>
  action in BORDER_COMMANDS;
