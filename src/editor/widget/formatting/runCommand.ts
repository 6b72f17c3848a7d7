import type { EditorCommand } from "../../schema/base/extension";
import type { OpenDocument } from "../OpenDocument";

/** Runs it where the author writes, and gives the keyboard back to the text. */
export function runCommand(open: OpenDocument, command: EditorCommand): void {
  const view = open.getActiveEditorView();
  if (!view || open.props.readOnly) return;
  command(view.state, view.dispatch, view);
  // Who steps through sizes with the arrow keys stays in the field.
  if (!document.activeElement?.matches("[role='toolbar'] input")) open.focusActiveEditor();
}
