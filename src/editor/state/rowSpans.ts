import type { Table } from "../../model/table";

/** By row and cell, as the table lists them; null for a cell that continues the one above. */
export type RowSpans = readonly (readonly (Readonly<RowSpan> | null)[])[];
type RowSpan = { rows: number };

/** Cells continue one another when they begin in the same column of the table grid. */
export function calculateRowSpans({ rows }: Table): RowSpans {
  const open = new Map<number, RowSpan>();
  return rows.map(({ cells }) => {
    const continued: RowSpan[] = [];
    let column = 0;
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
