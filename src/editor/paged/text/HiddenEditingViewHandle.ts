import type { Command, EditorState, Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { Document } from "../../../model/document";

/**
 * What can be done with the off-screen view in which the text is really edited. Before it exists and
 * after it has gone, the answers are null or false and the rest does nothing.
 */
export interface HiddenEditingViewHandle {
  getState(): EditorState | null;
  getView(): EditorView | null;
  /** The edited document, null as long as none is open. */
  getDocument(): Document | null;
  /** Does what `getDocument` has to do in small steps, for whoever can wait. */
  prepareDocument(): Iterator<void> | null;
  focus(): void;
  blur(): void;
  isFocused(): boolean;
  dispatch(transaction: Transaction): void;
  executeCommand(command: Command): boolean;
  undo(): boolean;
  redo(): boolean;
  canUndo(): boolean;
  canRedo(): boolean;
  /** Selects text; a position without text stands for the nearest one that has some. */
  setSelection(anchor: number, head?: number): void;
  /** Selects the node at `pos` as a whole; puts the caret there when that cannot be done. */
  setNodeSelection(pos: number): void;
  /** Selects table cells, given by the positions before them. */
  setCellSelection(anchorCellPos: number, headCellPos: number): void;
}
