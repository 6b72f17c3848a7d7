import type { EditorCommand } from "../../schema/base/extension";
import type { OpenDocument } from "../OpenDocument";

/** Runs it where the author writes, and gives the keyboard back to the text. Says whether there was anything to do. */
export function runCommand(openDocument: OpenDocument, command: EditorCommand): boolean {
  const view = openDocument.getActiveEditorView();
  if (!view || openDocument.props.readOnly) return false;
  const isDone = command(view.state, view.dispatch, view);
  // Who steps through sizes with the arrow keys stays in the field.
  if (!document.activeElement?.matches("[role='toolbar'] input")) openDocument.focusActiveEditor();
  return isDone;
}
