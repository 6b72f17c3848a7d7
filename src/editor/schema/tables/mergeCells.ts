/*
 * Merges the selected cells into the first one, and gives blank paragraphs that come from a split
 * the document's style. Merging reads the grid and the cell nodes from the table as it was,
 * deletes the other cells, then enlarges the first and puts their text into it. That first cell
 * stands before everything that is deleted, so its position holds through all steps.
 */
import { Fragment, type Node } from "prosemirror-model";
import {
  CellSelection,
  mergeCells as canMergeCells,
  splitCell as toolkitSplit,
} from "prosemirror-tables";
import { amendCommand } from "../base/amendCommand";
import type { EditorCommand } from "../base/extension";
import { tableCellAttrs } from "../base/nodeAttrs";
import { attrsOfStyle } from "../base/paragraphStyles";
import { setNodeAttrs, tableCommand } from "./tableCommand";
import { boundsOf, buildTableGrid, ownCells, removeRow } from "./tableGrid";
import { targetsInGrid } from "./targetCells";

/**
 * Joins the selected cells and their text. The toolkit's own command would leave rows without
 * cells behind, which cannot be; here such rows go.
 */
export const mergeCells: EditorCommand = (state, dispatch) =>
  canMergeCells(state) && merge(state, dispatch);

const merge = tableCommand((tr, { table, tablePos }, state) => {
  const grid = buildTableGrid(table, tablePos);
  const selected = targetsInGrid(grid, state);
  const [merged, ...others] = selected;
  if (!merged) return;
  const { top, bottom, left, right } = boundsOf(selected);
  let rowspan = bottom - top + 1;
  // From the bottom up, so that the positions of rows and cells still to come stay valid.
  for (let row = bottom; row >= top; row--) {
    const own = ownCells(grid, row);
    const joined = own.filter((cell) => others.includes(cell));
    // With a whole 2 by 2 table selected, row 1 goes and `rowspan` falls from 2 to 1; row 0 stays,
    // since `others` lacks the merged cell.
    if (joined.length === own.length) {
      removeRow(tr, grid, row);
      rowspan--;
    } else {
      for (const { pos, node } of joined.toReversed()) tr.delete(pos, pos + node.nodeSize);
    }
  }
  const { colspan, colwidth } = tableCellAttrs(merged.node);
  const newColspan = right - left + 1;
  // `colwidth` needs one entry for each column spanned; 0 means no set width.
  const addedWidths = Array.from({ length: newColspan - colspan }, () => 0);
  setNodeAttrs(tr, merged.pos, {
    colspan: newColspan,
    rowspan,
    colwidth: colwidth && [...colwidth, ...addedWidths],
  });
  const text = others
    .filter(({ node }) => !isEmpty(node))
    .reduce((all, { node }) => all.append(node.content), Fragment.empty);
  if (text.size > 0) {
    const end = merged.pos + merged.node.nodeSize - 1;
    // An empty first cell gives up its blank paragraph; otherwise the text goes behind its own.
    tr.replaceWith(isEmpty(merged.node) ? merged.pos + 1 : end, end, text);
  }
  tr.setSelection(CellSelection.create(tr.doc, merged.pos));
});

/** The new cells of the toolkit know nothing of the document's styles. */
export const splitCell: EditorCommand = amendCommand(toolkitSplit, (tr, state) => {
  const { from, to } = tr.changedRange() ?? { from: 0, to: 0 };
  tr.doc.nodesBetween(from, to, (node, pos) => {
    if (!node.isTextblock) return true;
    // Equal to a newly made block, so one with text or attributes of its own is left alone.
    if (node.eq(node.type.create())) setNodeAttrs(tr, pos, attrsOfStyle(state));
    return false;
  });
  return tr;
});

const isEmpty = (cell: Node) => cell.childCount === 1 && cell.child(0).childCount === 0;
