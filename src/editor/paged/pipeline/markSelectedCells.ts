/*
 * Brings the class on the painted table cells into line with the selection.
 */
import type { Selection } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import { readPositions } from "../geometry/paintedRuns";

const SELECTED = "layout-table-cell-selected";

/** Marks the painted cells that are selected as cells, and no others. */
export function markSelectedCells(pagesContainer: Element, selection: Selection): void {
  const cells: { from: number; to: number }[] = [];
  if (selection instanceof CellSelection) {
    selection.forEachCell((cell, pos) => cells.push({ from: pos, to: pos + cell.nodeSize }));
  }
  // With cells selected, every painted cell is visited, so that old marks go as new ones come;
  // otherwise only marked ones need clearing.
  const painted = cells.length > 0 ? `.layout-table-cell` : `.${SELECTED}`;
  for (const element of pagesContainer.querySelectorAll(painted)) {
    const { start } = readPositions(element);
    element.classList.toggle(
      SELECTED,
      cells.some(({ from, to }) => from <= start && start < to),
    );
  }
}
