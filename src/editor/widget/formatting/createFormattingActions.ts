/*
 * Builds the handlers that toolbar and keys share, all bound to one open document. Changes to the
 * text are passed on to commands and helpers that get this document, while whatever needs more
 * input from the author goes to the `dialogs` callbacks. Each handler reads the active editor or
 * selection when it is called, so the object can be kept while the document changes. Undo and redo
 * depend on whether a header or footer is being edited.
 */
import { pixelsToTwips } from "../../../model/units";
import * as commands from "../../schema/commands";
import { getSelectedText } from "../../schema/input/getSelectedText";
import { insertPageBreak } from "../../schema/paragraphs/insertPageBreak";
import type { FormatAction } from "../../ui/commands/formatCommands";
import type { TableAction } from "../../ui/commands/tableCommands";
import type { TransformValue, WrapValue } from "../../ui/toolbar/image/imageOptions";
import { stepThroughHistory } from "../history/stepThroughHistory";
import type { OpenDocument } from "../OpenDocument";
import { getTextWidth } from "../page/getTextWidth";
import { printPages } from "../page/printPages";
import { applyFormat } from "./applyFormat";
import { applyTableAction } from "./applyTableAction";
import { transformImage, wrapImage } from "./changeImage";
import { readSelectedLink, type SelectedLink } from "./links";
import { runCommand } from "./runCommand";

/** What toolbar and keys ask to have opened. */
interface Openers {
  openLink: (selected: SelectedLink) => void;
  openTableProperties: () => void;
  openImageProperties: () => void;
  /** With the selected text, or "" for what was looked for last. */
  openFind: (text: string) => void;
  openReplace: (text: string) => void;
  /** Shows a short message. */
  tell: (message: string) => void;
}

/**
 * Shown when the command for the table of contents returns false.
 */
const NO_HEADINGS =
  "There are no headings yet. Give the titles of your chapters the style “Heading 1”.";

/**
 * Derived from the function, so a handler added to the returned object is part of the type at
 * once.
 */
export type FormattingActions = ReturnType<typeof createFormattingActions>;

/** What toolbar and keys do to the open document. */
export function createFormattingActions(openDocument: OpenDocument, dialogs: Openers) {
  // While a header or footer is open, its own editor takes the step; otherwise the document's
  // history does. The editor is looked up at each call, because it comes and goes.
  const step = (direction: "undo" | "redo") => {
    const { editor } = openDocument.headerFooter;
    if (editor) editor[direction]();
    else stepThroughHistory(openDocument, direction);
  };
  // `readSelectedLink` gives null without an active editor or in a read-only document, and then no
  // dialog opens.
  const openLink = () => {
    const selected = readSelectedLink(openDocument);
    if (selected) dialogs.openLink(selected);
  };
  // Falls back to "" when no editor is active, so the search dialogs can open all the same.
  const selectedText = () => {
    const state = openDocument.getActiveEditorView()?.state;
    return state ? getSelectedText(state) : "";
  };
  return {
    onUndo: () => step("undo"),
    onRedo: () => step("redo"),
    onPrint: () => printPages(openDocument),
    // A link needs an address first, so this one action leads to the dialog; the others are
    // applied directly.
    onFormat: (action: FormatAction) =>
      action === "insertLink" ? openLink() : applyFormat(openDocument, action),
    onTableAction: (action: TableAction) => {
      // A table action is either a plain string or an object with a `type`. The `typeof` check has
      // to come first, or `type` could not be read from the union.
      if (typeof action !== "string" && action.type === "openTableProperties") {
        dialogs.openTableProperties();
      } else applyTableAction(openDocument, action);
    },
    onImageWrapType: (value: WrapValue) => wrapImage(openDocument, value),
    onImageTransform: (value: TransformValue) => transformImage(openDocument, value),
    onOpenImageProperties: dialogs.openImageProperties,
    // The table is made as wide as the text. Widths in the document are twips, and the conversion
    // from pixels can leave a fraction, hence the rounding.
    onInsertTable: (rows: number, columns: number) =>
      runCommand(
        openDocument,
        commands.insertTable(rows, columns, Math.round(pixelsToTwips(getTextWidth(openDocument)))),
      ),
    onInsertPageBreak: () => runCommand(openDocument, insertPageBreak),
    onInsertTOC: () => {
      if (!runCommand(openDocument, commands.generateTOC)) dialogs.tell(NO_HEADINGS);
    },
    openLink,
    openFind: () => dialogs.openFind(selectedText()),
    openReplace: () => dialogs.openReplace(selectedText()),
  };
}
