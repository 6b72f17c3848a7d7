import { Selection } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import { findCellInfo } from "../base/findCellInfo";

/** Declines in the table's last cell, so that Tab does there what it does in other text. */
export const goToNextCell: EditorCommand = goToCell(1);

/** Declines in the table's first cell. */
export const goToPrevCell: EditorCommand = goToCell(-1);

/** To the last cell of the table above. The browser's own left arrow would skip the whole table. */
export const goToCellAbove: EditorCommand = ({ doc, selection, tr }, dispatch, view) => {
  const { $from, empty } = selection;
  if (!empty || $from.parentOffset > 0 || !view?.endOfTextblock("left")) return false;
  const $above = doc.resolve($from.before());
  const found = $above.nodeBefore?.type.name === "table" && Selection.findFrom($above, -1, true);
  if (!found) return false;
  dispatch?.(tr.setSelection(found).scrollIntoView());
  return true;
};

/** To the start of the next cell, or to the end of the one before. */
function goToCell(direction: 1 | -1): EditorCommand {
  return (state, dispatch) => {
    const info = findCellInfo(state);
    if (!info) return false;
    const { $from } = state.selection;
    const hasNext = (depth: number) => {
      const next = $from.index(depth - 1) + direction;
      return next >= 0 && next < $from.node(depth - 1).childCount;
    };
    const { cellDepth, rowDepth } = info;
    const depth = [cellDepth, rowDepth].find(hasNext);
    if (!depth) return false;
    if (dispatch) {
      const edge = direction > 0 ? $from.after(depth) : $from.before(depth);
      const inNextCell = edge + direction * (1 + cellDepth - depth);
      const found = Selection.findFrom(state.doc.resolve(inNextCell), direction, true);
      if (found) dispatch(state.tr.setSelection(found).scrollIntoView());
    }
    return true;
  };
}
