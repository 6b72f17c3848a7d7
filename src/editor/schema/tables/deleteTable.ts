import { CellSelection } from "prosemirror-tables";
import type { EditorSchema } from "../base/editorSchema";
import type { EditorCommand } from "../base/extension";
import { createParagraph } from "../base/paragraphStyles";
import { tableCommand } from "./tableCommand";
import { getTableContext } from "./tableContext";

export const deleteTable = tableCommand((tr, { table, tablePos }, state) => {
  const $table = tr.doc.resolve(tablePos);
  const tableEnd = tablePos + table.nodeSize;
  // What holds the table must keep a block.
  if ($table.parent.childCount > 1) tr.delete(tablePos, tableEnd);
  else tr.replaceWith(tablePos, tableEnd, createParagraph(state));
});

/** Applies when every cell of the table is selected, those of tables inside it included. */
export const deleteTableIfSelected: EditorCommand = (state, dispatch) => {
  const context = getTableContext(state);
  if (!context.isInTable || !(state.selection instanceof CellSelection)) return false;
  let cellCount = 0;
  context.table.descendants((node) => {
    if (/cell$/.test(node.type.spec.tableRole)) cellCount++;
    return !node.isTextblock;
  });
  return state.selection.ranges.length >= cellCount && deleteTable(state, dispatch);
};

/** Swallows a key that deletes an empty paragraph beside a table: without it two tables could join. */
export const preventTableMergeAtGap: EditorCommand = (state) =>
  preventMergeTowards(-1)(state) || preventMergeTowards(1)(state);

/** Lets the key delete the paragraph towards text, though a table stands on the other side. */
export const preventMergeTowards =
  (direction: 1 | -1): EditorCommand =>
  ({ schema, selection }) => {
    const { nodes }: EditorSchema = schema;
    const { $from, empty } = selection;
    const { parent } = $from;
    if (!empty || parent.type !== nodes.paragraph || parent.childCount > 0) return false;
    return $from.node(-1).maybeChild($from.index(-1) + direction)?.type === nodes.table;
  };
