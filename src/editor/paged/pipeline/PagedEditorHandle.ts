import type { EditorState, Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { DocumentLayout } from "../../../layout/paginate/documentLayout";
import type { Document } from "../../../model/document";
import type { CaretPosition } from "../geometry/coordinates";

/** What the host of a paged editor can do with it. The answers are always those of the moment. */
export interface PagedEditorHandle {
  /** The edited document, null as long as none is open. */
  getDocument(): Document | null;
  getState(): EditorState | null;
  getView(): EditorView | null;
  focus(): void;
  blur(): void;
  isFocused(): boolean;
  dispatch(transaction: Transaction): void;
  undo(): boolean;
  redo(): boolean;
  setSelection(anchor: number, head?: number): void;
  /** Null until all pages are there. */
  getLayout(): DocumentLayout | null;
  /** Lays out and paints at once instead of in the next frame. */
  relayout(): void;
  /** Scrolls to what is painted with exactly that start; does nothing when there is none. */
  scrollToPosition(pos: number): void;
  getCaretPosition(): CaretPosition | null;
  /** What is painted beside the caret. */
  findCaretRun(): Element | null;
}
