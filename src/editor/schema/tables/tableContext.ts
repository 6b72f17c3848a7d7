import type { Node } from "prosemirror-model";
import type { EditorState } from "prosemirror-state";
import { CellSelection, TableMap } from "prosemirror-tables";
import type { ColorValue } from "../../../model/formatting";
import { findCellInfo } from "../base/findCellInfo";
import { type CellBorders, tableCellAttrs } from "../base/nodeAttrs";

/** The innermost table around the selection's start, as the toolbar and the commands need it. */
export type TableContext = { isInTable: false } | ContextInTable;

export interface ContextInTable {
  isInTable: true;
  table: Node;
  tablePos: number;
  rowIndex: number;
  /** Counted in the table grid, so that spanning cells take all their columns. */
  columnIndex: number;
  rowCount: number;
  columnCount: number;
  /** Also when a single cell is selected as a cell. */
  hasMultiCellSelection: boolean;
  canSplitCell: boolean;
  cellBorderColor?: ColorValue;
  cellBackgroundColor?: string;
}

/** Runs at every change of the selection: looks at nothing but the table around it. */
export function getTableContext(state: EditorState): TableContext {
  const info = findCellInfo(state);
  if (!info) return { isInTable: false };
  const { cellPos, cellDepth, tableDepth } = info;
  const { selection } = state;
  const { $from } = selection;
  const table = $from.node(tableDepth);
  const tablePos = $from.before(tableDepth);
  const grid = TableMap.get(table);
  const { colspan, rowspan, borders, backgroundColor } = tableCellAttrs($from.node(cellDepth));
  return {
    isInTable: true,
    table,
    tablePos,
    rowIndex: $from.index(tableDepth),
    columnIndex: grid.colCount(cellPos - tablePos - 1),
    rowCount: grid.height,
    columnCount: grid.width,
    hasMultiCellSelection: selection instanceof CellSelection,
    canSplitCell: colspan > 1 || rowspan > 1,
    cellBorderColor: visibleColor(borders ?? {}),
    cellBackgroundColor: backgroundColor || undefined,
  };
}

const visibleColor = ({ top, right, bottom, left }: CellBorders) =>
  [top, right, bottom, left].find(
    (border) => border?.color && border.style !== "none" && border.style !== "nil",
  )?.color;
