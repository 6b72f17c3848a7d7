import { keydownHandler } from "prosemirror-keymap";
import { type EditorState, Plugin } from "prosemirror-state";
import { tableEditing } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import { deleteTableIfSelected } from "./deleteTable";
import { fillGaps, selectsGap } from "./shortRows";

/** The toolkit's table editing, put right where it would lose text. */
export function createTableEditing(): Plugin {
  const { spec } = tableEditing();
  const deleteSelectedTable = keydownHandler({
    Backspace: deleteTableIfSelected,
    Delete: deleteTableIfSelected,
  });
  return new Plugin({
    ...spec,
    props: {
      ...spec.props,
      // These keys would only empty the cells of a wholly selected table.
      handleKeyDown(view, event) {
        return (
          deleteSelectedTable(view, event) || spec.props?.handleKeyDown?.call(this, view, event)
        );
      },
      handlePaste(view, event, slice) {
        const filled = slice.content.firstChild?.type.spec.tableRole && fillGaps(view.state);
        if (filled) view.dispatch(filled);
        return pasteWhole(view, (like) => spec.props?.handlePaste?.call(this, like, event, slice));
      },
    },
    appendTransaction(transactions, before, state) {
      const filled = selectsGap(state.selection) && fillGaps(state);
      return filled || spec.appendTransaction?.call(this, transactions, before, state);
    },
  });
}

/**
 * When it has pasted cells the toolkit selects them, and throws if the last place among them belongs
 * to a merged cell at the table's edge. The cells are all there by then.
 */
function pasteWhole(view: EditorView, paste: (like: EditorView) => unknown): boolean {
  const { tr } = view.state;
  const state: EditorState = Object.create(view.state, { tr: { value: tr } });
  const like: EditorView = Object.create(view, { state: { value: state } });
  try {
    return Boolean(paste(like));
  } catch (error) {
    if (!tr.docChanged) throw error;
    view.dispatch(tr.scrollIntoView());
    return true;
  }
}
