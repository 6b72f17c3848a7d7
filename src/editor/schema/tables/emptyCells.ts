import { CellSelection } from "prosemirror-tables";
import type { EditorCommand } from "../base/extension";
import { createParagraph } from "../base/paragraphStyles";

/** Takes the text out of the selected cells. What is written there next is formatted like their first line. */
export const emptyCells: EditorCommand = (state, dispatch) => {
  const { selection, tr } = state;
  if (!(selection instanceof CellSelection)) return false;
  selection.forEachCell(({ firstChild, nodeSize }, pos) => {
    const line = firstChild?.isTextblock ? firstChild.copy() : createParagraph(state);
    tr.replaceWith(tr.mapping.map(pos + 1), tr.mapping.map(pos + nodeSize - 1), line);
  });
  dispatch?.(tr);
  return true;
};
