import type { EditorCommand } from "../../schema/base/extension";
import type { OpenDocument } from "../OpenDocument";

/** Runs it where the author writes, and gives the keyboard back to the text. Says whether there was anything to do. */
export function runCommand(open: OpenDocument, command: EditorCommand): boolean {
  const view = open.getActiveEditorView();
  if (!view || open.props.readOnly) return false;
  const isDone = command(view.state, view.dispatch, view);
  // Who steps through sizes with the arrow keys stays in the field.
  if (!document.activeElement?.matches("[role='toolbar'] input")) open.focusActiveEditor();
  return isDone;
}
