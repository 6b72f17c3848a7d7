/*
 * Turns a border choice into new `borders` attributes for the selected cells and for the cells
 * next to them. Each command hands `changeBorders` a function that first sees all target cells and
 * then returns one that picks the edges of a single cell. The results gather in a map by cell
 * position, which later cells read before the document, and reach the transaction only at the end.
 * Where two cells share an edge, a chosen side is written to both.
 */
import type { BorderSpec } from "../../../model/formatting";
import type { EditorCommand } from "../base/extension";
import { type CellBorders, tableCellAttrs } from "../base/nodeAttrs";
import { tableCommand } from "./tableCommand";
import {
  boundsOf,
  buildTableGrid,
  cellStartingAt,
  type GridCell,
  lastColumn,
  lastRow,
  type TableCellGrid,
} from "./tableGrid";
import { targetsInGrid } from "./targetCells";

type Side = keyof CellBorders;
const SIDES = ["top", "bottom", "left", "right"] as const satisfies readonly Side[];
const OPPOSITE = { top: "bottom", bottom: "top", left: "right", right: "left" } as const;

/**
 * An object rather than undefined, so it counts as a chosen side in `changeBorders` and taking a
 * line away reaches the neighbour too.
 */
const NO_BORDER: BorderSpec = { style: "none" };
const THIN_BLACK: BorderSpec = { style: "single", size: 4, color: { rgb: "000000" } };

type BorderPreset = "all" | "outside" | "inside" | "none";

/** "outside" and "inside" go by the rectangle around the selected cells. */
export const setTableBorders = (preset: BorderPreset, border = THIN_BLACK): EditorCommand =>
  changeBorders((cells) => {
    const { top, bottom, left, right } = boundsOf(cells);
    // "none" matches neither word and ends at `NO_BORDER`. With "outside" on two by two cells, the
    // upper left one gets lines at top and left, none at bottom and right.
    const choose = (isOutside: boolean) =>
      preset === "all" || preset === (isOutside ? "outside" : "inside") ? border : NO_BORDER;
    return (cell) => ({
      top: choose(cell.rowIdx === top),
      bottom: choose(lastRow(cell) === bottom),
      left: choose(cell.colIdx === left),
      right: choose(lastColumn(cell) === right),
    });
  });

/** Without a border the side gets none; `clearOthers` takes the border of the other sides too. */
export const setCellBorder = (
  side: Side | "all",
  border = NO_BORDER,
  clearOthers = false,
): EditorCommand =>
  changeBorders(() => () => {
    const edges: CellBorders = {};
    for (const one of SIDES) {
      if (side === "all" || side === one) edges[one] = border;
      else if (clearOthers) edges[one] = NO_BORDER;
    }
    return edges;
  });

/** Hex digits with or without "#". A side without a border gets a thin one. */
export const setTableBorderColor = (color: string): EditorCommand =>
  restyleBorders({ color: { rgb: color.replace(/^#/, "") } });

/** Eighths of a point. */
export const setTableBorderWidth = (size: number): EditorCommand => restyleBorders({ size });

const restyleBorders = (change: Partial<BorderSpec>) =>
  changeBorders(() => (_cell, borders) => {
    // Later spreads win: a double line of size 4 that is given size 8 stays double, and the thin
    // black line only fills in missing fields.
    const restyle = (border?: BorderSpec) => ({ ...THIN_BLACK, ...border, ...change });
    return {
      top: restyle(borders.top),
      bottom: restyle(borders.bottom),
      left: restyle(borders.left),
      right: restyle(borders.right),
    };
  });

type ChooseEdges = (cell: GridCell, borders: CellBorders) => CellBorders;

/** Each selected cell gets new edges; its neighbours get the same on the sides that they share. */
function changeBorders(prepare: (targets: readonly GridCell[]) => ChooseEdges): EditorCommand {
  return tableCommand((tr, { table, tablePos }, state) => {
    const grid = buildTableGrid(table, tablePos);
    const targets = targetsInGrid(grid, state);
    const chooseEdges = prepare(targets);
    const changed = new Map<number, CellBorders>();
    // Pending borders come first; otherwise a cell changed both as target and as neighbour would
    // lose the earlier change.
    const bordersOf = ({ pos, node }: GridCell) =>
      changed.get(pos) ?? tableCellAttrs(node).borders ?? {};
    for (const cell of targets) {
      const edges = chooseEdges(cell, bordersOf(cell));
      changed.set(cell.pos, { ...bordersOf(cell), ...edges });
      for (const side of SIDES) {
        const neighbour = edges[side] && neighbourAcross(grid, cell, side);
        // Either the side was not chosen or no cell begins across it.
        if (!neighbour) continue;
        changed.set(neighbour.pos, { ...bordersOf(neighbour), [OPPOSITE[side]]: edges[side] });
      }
    }
    // Attributes do not change sizes, so the positions taken from the grid still hold.
    for (const [pos, borders] of changed) tr.setNodeAttribute(pos, "borders", borders);
  });
}

/** None when the cell on the other side begins in another column. */
function neighbourAcross(grid: TableCellGrid, cell: GridCell, side: Side): GridCell | undefined {
  const { rowIdx, colIdx } = cell;
  switch (side) {
    case "top":
      return cellStartingAt(grid, rowIdx - 1, colIdx);
    case "bottom":
      // A cell over rows 0 and 1 has its lower neighbour in row 2.
      return cellStartingAt(grid, lastRow(cell) + 1, colIdx);
    case "left":
      return cellStartingAt(grid, rowIdx, colIdx - 1);
    case "right":
      return cellStartingAt(grid, rowIdx, lastColumn(cell) + 1);
  }
}
