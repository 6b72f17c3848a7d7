import type { EditorState, Transaction } from "prosemirror-state";
import type { EditorCommand } from "./extension";

/** The command with something more in its transaction. `before` is the state that it ran on. */
export const amendCommand =
  (
    command: EditorCommand,
    amend: (tr: Transaction, before: EditorState) => Transaction,
  ): EditorCommand =>
  (state, dispatch, view) =>
    command(state, dispatch && ((tr) => dispatch(amend(tr, state))), view);
