import { Fragment, type Node, Slice } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { CellSelection, isInTable } from "prosemirror-tables";

/**
 * Copied cells as paragraphs, where the caret is in a cell: the toolkit would put them in the place of the
 * cells around. Those for selected cells are left to it.
 */
export function cellsAsParagraphs(slice: Slice, state: EditorState): Slice {
  if (!isInTable(state) || state.selection instanceof CellSelection || !holdsCells(slice)) {
    return slice;
  }
  const paragraphs: Node[] = [];
  slice.content.descendants((node) => {
    if (node.isTextblock) paragraphs.push(node);
    return !node.isTextblock;
  });
  return new Slice(Fragment.from(paragraphs), 0, 0);
}

/** Words that were copied within one cell come with that cell around them, and are none. */
function holdsCells(slice: Slice): boolean {
  let { content } = slice;
  let open = Math.min(slice.openStart, slice.openEnd);
  let first = content.firstChild;
  while (first && content.childCount === 1 && (open > 0 || first.type.spec.tableRole === "table")) {
    content = first.content;
    first = content.firstChild;
    open--;
  }
  return ["row", "cell", "header_cell"].includes(first?.type.spec.tableRole);
}
