import type { Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { CellSelection } from "prosemirror-tables";
import { findCellInfo } from "../base/findCellInfo";
import type { GridCell, TableCellGrid } from "./tableGrid";

interface TargetCell {
  pos: number;
  node: Node;
}

/** The cells that a command changes: the selected ones, else the one with the cursor. */
export function getTargetCellPositions(state: EditorState): TargetCell[] {
  const { selection } = state;
  if (selection instanceof CellSelection) {
    const cells: TargetCell[] = [];
    selection.forEachCell((node, pos) => cells.push({ pos, node }));
    return cells;
  }
  const info = findCellInfo(state);
  return info ? [{ pos: info.cellPos, node: selection.$from.node(info.cellDepth) }] : [];
}

/** The same cells with their places in the table. */
export const targetsInGrid = (grid: TableCellGrid, state: EditorState): GridCell[] =>
  getTargetCellPositions(state).flatMap(({ pos }) => grid.cellByPos.get(pos) ?? []);
