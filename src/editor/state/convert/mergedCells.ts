import type { Node } from "prosemirror-model";
import type { Table, TableCell, TableRow } from "../../../model/table";
import { updateRecord } from "../../../model/updateRecord";
import { tableCellAttrs } from "../../schema/base/nodeAttrs";

/** By row and cell, as the table lists them; null for a cell that continues the one above. */
export type RowSpans = readonly (readonly (Readonly<RowSpan> | null)[])[];
type RowSpan = { rows: number };

/** Cells continue one another when they begin in the same column of the table grid. */
export function calculateRowSpans({ rows }: Table): RowSpans {
  const open = new Map<number, RowSpan>();
  return rows.map(({ cells, formatting: row }) => {
    const continued: RowSpan[] = [];
    let column = row?.gridBefore ?? 0;
    const spans = cells.map(({ formatting }) => {
      const above = formatting?.vMerge === "continue" ? open.get(column) : undefined;
      const span = above ? null : { rows: 1 };
      if (above) continued.push(above);
      else if (span && formatting?.vMerge === "restart") open.set(column, span);
      else open.delete(column);
      column += formatting?.gridSpan ?? 1;
      return span;
    });
    // A row that only continues others has no place in the editing document, so it does not count.
    if (continued.length < cells.length) for (const span of continued) span.rows++;
    return spans;
  });
}

type CellOfNode = Readonly<{ node: Node; cell: TableCell }>;

/**
 * In the file a cell that spans several rows goes on in each of them with a cell of its own. Adds
 * these to the cells that nodes stand for, row by row. `oldRows` are the rows as read, whose own
 * such cells are kept.
 */
export function addContinuedCells(
  rows: readonly (readonly CellOfNode[])[],
  oldRows: readonly (TableRow | undefined)[],
): TableCell[][] {
  /** By grid column: the cells from above that reach into the present row. */
  const spans = new Map<number, { columns: number; rows: number; above: TableCell }>();
  return rows.map((row, index) => {
    const cells: TableCell[] = [];
    const nodes = [...row];
    let column = 0;
    for (;;) {
      const span = spans.get(column);
      const next = span ? undefined : nodes.shift();
      if (span) {
        cells.push(continuedCell(span, column, oldRows[index]));
        span.rows--;
        if (span.rows === 0) spans.delete(column);
        column += span.columns;
      } else if (next) {
        const { colspan, rowspan } = tableCellAttrs(next.node);
        cells.push(next.cell);
        if (rowspan > 1)
          spans.set(column, { columns: colspan, rows: rowspan - 1, above: next.cell });
        column += colspan;
      } else {
        const further = [...spans.keys()].filter((start) => start > column);
        if (further.length === 0) return cells;
        column = Math.min(...further);
      }
    }
  });
}

/** What became of its column is said by the cell `above`, where that begins. */
function continuedCell(
  { columns, above }: Readonly<{ columns: number; above: TableCell }>,
  column: number,
  oldRow: TableRow | undefined,
): TableCell {
  let start = 0;
  for (const cell of oldRow?.cells ?? []) {
    const { vMerge, gridSpan = 1 } = cell.formatting ?? {};
    if (start === column && vMerge === "continue" && gridSpan === columns) {
      const { structuralChange } = above;
      const isSettled = !structuralChange && cell.structuralChange?.type !== "tableCellMerge";
      return isSettled ? updateRecord(cell, { structuralChange }) : cell;
    }
    start += gridSpan;
  }
  return {
    type: "tableCell",
    formatting: columns > 1 ? { gridSpan: columns, vMerge: "continue" } : { vMerge: "continue" },
    content: [{ type: "paragraph", content: [] }],
  };
}
