import { redoDepth, undoDepth } from "prosemirror-history";
import type { OpenDocument } from "../OpenDocument";

/** Whether there is something to undo or to redo where the author writes. */
export function canStep(openDocument: OpenDocument, direction: "undo" | "redo"): boolean {
  const { headerFooter, history } = openDocument;
  const state = openDocument.getActiveEditorView()?.state;
  const depth = direction === "undo" ? undoDepth : redoDepth;
  if (state && depth(state) > 0) return true;
  // The text knows nothing of the page setup, the headers and the footers.
  const versions = direction === "undo" ? history.getUndoStack() : history.getRedoStack();
  return !headerFooter.getSnapshot() && versions.length > 0;
}
