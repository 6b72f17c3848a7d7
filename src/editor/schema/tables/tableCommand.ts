import type { EditorState, Transaction } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import { type ContextInTable, getTableContext } from "./tableContext";

/** A command on the table around the selection, which declines outside of tables. */
export const tableCommand =
  (
    change: (tr: Transaction, context: ContextInTable, state: EditorState) => void,
    applies: (context: ContextInTable) => boolean = () => true,
  ): EditorCommand =>
  (state, dispatch) => {
    const context = getTableContext(state);
    if (!context.isInTable || !applies(context)) return false;
    if (dispatch) {
      const { tr } = state;
      change(tr, context, state);
      dispatch(tr.scrollIntoView());
    }
    return true;
  };

/** Steps on attributes leave all positions alone, and with them cursor, comments and selections. */
export function setNodeAttrs(tr: Transaction, pos: number, attrs: object): void {
  const before = tr.doc.nodeAt(pos)?.attrs;
  for (const [name, value] of Object.entries(attrs)) {
    if (before?.[name] !== value) tr.setNodeAttribute(pos, name, value);
  }
}
