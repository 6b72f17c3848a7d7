import { convertTable } from "../../../layout/flow/flowTable";
import { fitColumnsToText } from "../../../layout/measure/fitColumnsToText";
import { pixelsToTwips, twipsToPixels } from "../../../model/units";
import type { EditorCommand } from "../../schema/base/extension";
import * as commands from "../../schema/commands";
import { getTableContext } from "../../schema/tables/tableContext";
import { tableWidthInTwips } from "../../schema/tables/tableWidth";
import { findTableCommand, type TableAction } from "../../ui/commands/tableCommands";
import type { OpenDocument } from "../OpenDocument";
import { getTextWidth } from "../page/getTextWidth";
import { runCommand } from "./runCommand";

/** Changes the table around the selection, or its selected cells. */
export const applyTableAction = (openDocument: OpenDocument, action: DocumentAction) =>
  runCommand(openDocument, commandFor(action, openDocument));

/** All but the one that opens a dialog. */
type DocumentAction = Exclude<TableAction, { type: "openTableProperties" }>;

/** Borders are drawn with the colour and width that the author chose last, or the colour last seen. */
function commandFor(action: DocumentAction, openDocument: OpenDocument): EditorCommand {
  const { selection } = openDocument;
  if (typeof action === "string") return findTableCommand(action, selection.borderSpec);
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
    case "autoFitContents":
      return commands.autoFitContents(measureColumns(openDocument));
    default:
      return findTableCommand(action, selection.borderSpec);
  }
}

/** How wide the text wants the columns of the selected table, in twips. */
function measureColumns(openDocument: OpenDocument): number[] | undefined {
  const state = openDocument.getActiveEditorView()?.state;
  if (!state) return undefined;
  const context = getTableContext(state);
  if (!context.isInTable) return undefined;
  const { theme, styles, layoutSettings: settings } = openDocument.getDocument().package;
  const { table, tablePos } = context;
  const block = convertTable(table, tablePos, { theme, styles, settings });
  // A table in a cell has no more room than it takes now.
  const isInCell = state.doc.resolve(tablePos).depth > 0;
  const room = isInCell ? twipsToPixels(tableWidthInTwips(table)) : getTextWidth(openDocument);
  return fitColumnsToText(block, room).map((px) => Math.ceil(pixelsToTwips(px)));
}
