import type { EditorState } from "prosemirror-state";

/** Where the innermost cell around the selection's start stands, with its row and table. */
interface CellInfo {
  cellDepth: number;
  cellPos: number;
  rowDepth: number;
  tableDepth: number;
}

export function findCellInfo({ selection: { $from } }: EditorState): CellInfo | null {
  for (let depth = $from.depth; depth > 0; depth--) {
    if (/cell$/.test($from.node(depth).type.spec.tableRole)) {
      const cellPos = $from.before(depth);
      return { cellDepth: depth, cellPos, rowDepth: depth - 1, tableDepth: depth - 2 };
    }
  }
  return null;
}

/** Whether the selection starts in a cell, however deep. */
export const isInTableCell = (state: EditorState) => findCellInfo(state) !== null;
