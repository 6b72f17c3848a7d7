import { Fragment, type Node, Slice } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { CellSelection, isInTable } from "prosemirror-tables";

/**
 * Copied cells as paragraphs, where the caret is in a cell: the toolkit would put them in the place of the
 * cells around. Those for selected cells are left to it.
 */
export function cellsAsParagraphs(slice: Slice, state: EditorState): Slice {
  if (!isInTable(state) || state.selection instanceof CellSelection) return slice;
  const paragraphs: Node[] = [];
  let hasCells = false;
  slice.content.descendants((node) => {
    hasCells ||= /cell$/.test(node.type.spec.tableRole);
    if (node.isTextblock) paragraphs.push(node);
    return !node.isTextblock;
  });
  return hasCells ? new Slice(Fragment.from(paragraphs), 0, 0) : slice;
}
