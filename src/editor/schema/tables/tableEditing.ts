import { chainCommands } from "prosemirror-commands";
import { keydownHandler } from "prosemirror-keymap";
import {
  type EditorState,
  Plugin,
  type Selection,
  TextSelection,
  type Transaction,
} from "prosemirror-state";
import { CellSelection, tableEditing } from "prosemirror-tables";
import type { EditorView } from "prosemirror-view";
import { isArrival } from "../base/arrivingText";
import { deleteTableIfSelected } from "./deleteTable";
import { emptyCells } from "./emptyCells";
import { fillGaps, selectsGap } from "./shortRows";

/** The toolkit's table editing, put right where it would lose text. */
export function createTableEditing(): Plugin {
  const { spec } = tableEditing();
  const deleteCells = chainCommands(deleteTableIfSelected, emptyCells);
  const handleDeletion = keydownHandler({ Backspace: deleteCells, Delete: deleteCells });
  return new Plugin({
    ...spec,
    props: {
      ...spec.props,
      // The toolkit would only empty the cells of a wholly selected table, and forget how they are formatted.
      handleKeyDown(view, event) {
        return (
          handleDeletion(view, event) ||
          spec.props?.handleKeyDown?.call(this, view, event) ||
          keepsCells(view.state.selection, event)
        );
      },
      handlePaste(view, event, slice) {
        const filled = slice.content.firstChild?.type.spec.tableRole && fillGaps(view.state);
        if (filled) view.dispatch(filled);
        return pasteWhole(view, (like) => spec.props?.handlePaste?.call(this, like, event, slice));
      },
    },
    appendTransaction(transactions, before, state) {
      if (transactions.some(isArrival)) return null;
      const { selection } = state;
      const filled = selectsGap(selection) && fillGaps(state);
      // After a deletion the toolkit would search all the rest of the book for broken tables to mend.
      const known = transactions.some(changesTable) ? before : state;
      const mended = filled || spec.appendTransaction?.call(this, transactions, known, state);
      // The toolkit would select the first paragraph alone if the last place is the start of another.
      if (!mended || !leavesTable(selection)) return mended;
      return mended.setSelection(selection.map(mended.doc, mended.mapping));
    },
  });
}

/** Where no further cells can be selected, the browser would select text in the first one instead. */
const keepsCells = (selection: Selection, { key, shiftKey }: KeyboardEvent) =>
  selection instanceof CellSelection && shiftKey && /^(?:Arrow|Home|End|Page)/.test(key);

/** Whether there is a table where a text was changed. */
function changesTable(transaction: Transaction): boolean {
  const { from, to } = transaction.changedRange() ?? { from: 0, to: 0 };
  let hasTable = false;
  transaction.doc.nodesBetween(from, to, ({ isTextblock, type }) => {
    hasTable ||= type.spec.tableRole === "table";
    return !hasTable && !isTextblock;
  });
  return hasTable;
}

/** Whether text is selected that begins or ends outside of the table around the other end. */
const leavesTable = (selection: Selection) =>
  selection instanceof TextSelection &&
  !/table|row/.test(
    selection.$from.node(selection.$from.sharedDepth(selection.to)).type.spec.tableRole,
  );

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
