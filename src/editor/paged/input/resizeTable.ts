/*
 * Lets the mouse drag the edge of a column or row. The press reads the table's present lengths
 * from the document, or a row's height from the page if none is stored, and turns them into a
 * Resizing that knows how to write them back. While the mouse moves, only the handle and a list of
 * lengths change. The release looks the table up again and dispatches all changes in one
 * transaction. Mouse distances are screen pixels, so they are divided by the page scale before
 * they become twips.
 */
import type { Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import { updatePositionOf } from "../../../layout/paint/movedPages";
import { sum } from "../../../model/sum";
import { pixelsToTwips } from "../../../model/units";
import { tableAttrs, tableRowAttrs } from "../../schema/base/nodeAttrs";
import { setNodeAttrs } from "../../schema/tables/tableCommand";
import { buildTableGrid } from "../../schema/tables/tableGrid";
import { getPageScale } from "../geometry/coordinates";
import type { PagedView } from "../pipeline/PagedView";
import { followMouse } from "./followMouse";

/** Twips. */
const MIN_COLUMN_WIDTH = 300;
const MIN_ROW_HEIGHT = 200;

/** What dragging a handle changes; lengths are twips. */
interface Resizing {
  /**
   * Also the style property by which the handle is moved, and the choice between clientX and
   * clientY.
   */
  side: "left" | "top";
  minimum: number;
  /** What grows when the handle goes right or down, and what then shrinks. */
  lengths: readonly number[];
  /**
   * Gets the table as it stands at the release, which may differ from the one at the press.
   */
  write: (tr: Transaction, table: Node, lengths: readonly number[]) => void;
}

/** The painted edges of a table with which its columns and rows are dragged. */
export const TABLE_HANDLES = "[data-table-pm-start]";

/** Lets the mouse drag a handle, and gives the table its new size when it is let go. */
export function startTableResizing(
  paged: PagedView,
  pagesContainer: HTMLElement,
  handle: HTMLElement,
  press: { clientX: number; clientY: number },
): void {
  const scale = getPageScale(pagesContainer);
  // Has to come before the position is read from the handle in the next line.
  updatePositionOf(handle);
  const tablePos = Number(handle.dataset.tablePmStart);
  const table = findTable(paged, tablePos);
  const resizing = table && describeResizing(handle, table, tablePos, scale);
  if (!resizing) return;

  const { side, minimum, write } = resizing;
  let { lengths } = resizing;
  const start = handle.style[side];
  let moved = 0;
  handle.classList.add("dragging");
  followMouse(
    ({ clientX, clientY }) => {
      const distance = side === "left" ? clientX - press.clientX : clientY - press.clientY;
      // Only the way since the last move counts. At scale 2, 20 screen pixels are 10 page pixels,
      // or 150 twips.
      const step = Math.round(pixelsToTwips(distance / scale - moved));
      moved = distance / scale;
      handle.style[side] = `calc(${start} + ${moved}px)`;
      // Two columns trade width and keep their sum: a step of 150 makes [3000, 2000] into [3150,
      // 1850]. A single length just grows.
      const changed = lengths.map((length, index) => length + (index === 0 ? step : -step));
      // A step too far is left out; the next one back counts again.
      if (changed.every((length) => length >= minimum)) lengths = changed;
    },
    () => {
      handle.classList.remove("dragging");
      handle.style[side] = start;
      const current = findTable(paged, tablePos);
      // The first length tells enough, since a second one changes only together with it. A click
      // without a drag dispatches nothing.
      if (!paged.state || !current || lengths[0] === resizing.lengths[0]) return;
      const { tr } = paged.state;
      write(tr, current, lengths);
      paged.editing?.dispatch(tr);
    },
  );
}

function findTable({ state }: PagedView, pos: number): Node | null {
  // A missing position has become NaN, which fails the comparison and gives null too.
  const node = state && pos < state.doc.content.size ? state.doc.nodeAt(pos) : null;
  return node?.type.name === "table" ? node : null;
}

/** Null for columns that have no stored width. */
function describeResizing(
  handle: HTMLElement,
  table: Node,
  tablePos: number,
  scale: number,
): Resizing | null {
  const { columnIndex, rowIndex, isEdge } = handle.dataset;
  if (columnIndex !== undefined) {
    const column = Number(columnIndex);
    // An edge handle changes one column and so the width of the whole table.
    const count = isEdge ? 1 : 2;
    const lengths = tableAttrs(table).columnWidths?.slice(column, column + count) ?? [];
    if (lengths.length < count) return null;
    return {
      side: "left",
      minimum: MIN_COLUMN_WIDTH,
      lengths,
      write: (tr, current, widths) => setColumnWidths(tr, current, tablePos, column, widths),
    };
  }

  const row = Number(rowIndex);
  const node = table.maybeChild(row);
  if (!node) return null;
  const painted = handle.closest(".layout-table")?.querySelector(`[data-row-index="${row}"]`);
  const paintedHeight = (painted?.getBoundingClientRect().height ?? 0) / scale;
  return {
    side: "top",
    minimum: MIN_ROW_HEIGHT,
    lengths: [tableRowAttrs(node).height || Math.round(pixelsToTwips(paintedHeight))],
    write: (tr, current, [height]) => {
      // If rows have gone since the press, the last one is taken.
      const rowPos = tr.doc.resolve(tablePos + 1).posAtIndex(Math.min(row, current.childCount - 1));
      setNodeAttrs(tr, rowPos, { height, heightRule: "atLeast" });
    },
  };
}

function setColumnWidths(
  tr: Transaction,
  table: Node,
  tablePos: number,
  firstColumn: number,
  widths: readonly number[],
): void {
  const attrs = tableAttrs(table);
  const columnWidths = [...(attrs.columnWidths ?? [])];
  columnWidths.splice(firstColumn, widths.length, ...widths);
  // A table with a width of its own would press its columns back into it.
  const ownWidth =
    attrs.width && widths.length === 1 ? { width: sum(columnWidths), widthType: "dxa" } : {};
  setNodeAttrs(tr, tablePos, { columnWidths, ...ownWidth });
  // Cells that start in other columns find no width here and are left alone. New attributes change
  // no node's size, so the positions stay valid throughout.
  for (const { pos, colIdx } of buildTableGrid(table, tablePos).cellByPos.values()) {
    const width = widths[colIdx - firstColumn];
    if (width !== undefined) setNodeAttrs(tr, pos, { width, widthType: "dxa", colwidth: null });
  }
}
