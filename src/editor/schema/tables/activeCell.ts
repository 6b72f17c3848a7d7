/*
 * Gives the table cell around the cursor the class "activeCell" through a decoration, which leaves
 * the document itself unchanged.
 */
import { Plugin, PluginKey } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import { Decoration, DecorationSet } from "prosemirror-view";
import { findCellInfo } from "../base/findCellInfo";

const activeCellKey = new PluginKey("activeCell");

/** Marks the cell with the cursor. */
export const activeCellPlugin = new Plugin({
  key: activeCellKey,
  props: {
    decorations(state) {
      // A selection of whole cells gets no such mark.
      const info = state.selection instanceof CellSelection ? null : findCellInfo(state);
      if (!info) return null;
      const { cellPos, cellDepth } = info;
      // A node decoration must span exactly one node, hence the end just behind the cell.
      const cellEnd = state.selection.$from.after(cellDepth);
      return DecorationSet.create(state.doc, [
        Decoration.node(cellPos, cellEnd, { class: "activeCell" }),
      ]);
    },
  },
});
