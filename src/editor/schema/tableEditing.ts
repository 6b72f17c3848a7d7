import { keydownHandler } from "prosemirror-keymap";
import { Plugin } from "prosemirror-state";
import { tableEditing } from "prosemirror-tables";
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
        return spec.props?.handlePaste?.call(this, view, event, slice);
      },
    },
    appendTransaction(transactions, before, state) {
      const filled = selectsGap(state.selection) && fillGaps(state);
      return filled || spec.appendTransaction?.call(this, transactions, before, state);
    },
  });
}
