import type { BlockContent, Document } from "../../../model/document";
import { sum } from "../../../model/sum";
import type { Table, TableCell, TableCellFormatting, TableRow } from "../../../model/table";

// Changes of a table of the document model. Columns are counted in the table grid; what a change
// does not touch is shared with the table before it.

/** Twips: an inch. */
const DEFAULT_COLUMN_WIDTH = 1440;

type Position = "before" | "after";

export const getColumnCount = ({ rows }: Table): number => Math.max(0, ...rows.map(columnsOf));

export function getCellAt(table: Table, rowIndex: number, columnIndex: number): TableCell | null {
  const row = table.rows[rowIndex];
  return row?.cells[cellIndexAt(row, columnIndex)] ?? null;
}

export const createEmptyCell = (formatting: TableCellFormatting = {}): TableCell => ({
  type: "tableCell",
  content: [{ type: "paragraph", content: [], formatting: {} }],
  formatting,
});

/** Looks like the template, but is no header row, and has cells up to the last column. */
export function createEmptyRow(templateRow: TableRow, columnCount: number): TableRow {
  const cells = templateRow.cells.map(({ formatting: { vMerge, ...formatting } = {} }) =>
    createEmptyCell(formatting),
  );
  const missing = Math.max(0, columnCount - columnsOf(templateRow));
  return {
    type: "tableRow",
    cells: [...cells, ...Array.from({ length: missing }, () => createEmptyCell())],
    formatting: { ...templateRow.formatting, header: false },
  };
}

export function addRow(table: Table, atIndex: number, position: Position = "after"): Table {
  const template = table.rows[atIndex] ?? table.rows[0];
  if (!template) return table;
  const row = createEmptyRow(template, getColumnCount(table));
  return { ...table, rows: table.rows.toSpliced(placeBeside(atIndex, position), 0, row) };
}

export function addColumn(table: Table, atIndex: number, position: Position = "after"): Table {
  const rows = table.rows.map((row) => {
    const index = cellIndexAt(row, atIndex);
    const place = index < 0 ? row.cells.length : placeBeside(index, position);
    return { ...row, cells: row.cells.toSpliced(place, 0, createEmptyCell()) };
  });
  const { columnWidths } = table;
  if (!columnWidths?.length) return { ...table, rows };
  const width = columnWidths[atIndex] || columnWidths[0] || DEFAULT_COLUMN_WIDTH;
  return {
    ...table,
    rows,
    columnWidths: columnWidths.toSpliced(placeBeside(atIndex, position), 0, width),
  };
}

/** The last row stays. */
export const deleteRowAt = (table: Table, rowIndex: number): Table =>
  table.rows.length > 1 ? { ...table, rows: table.rows.toSpliced(rowIndex, 1) } : table;

/** A cell that spans further columns gets narrower and keeps its text. The last column stays. */
export function deleteColumnAt(table: Table, columnIndex: number): Table {
  if (getColumnCount(table) <= 1) return table;
  const rows = table.rows.map((row) => {
    const index = cellIndexAt(row, columnIndex);
    const cell = row.cells[index];
    if (!cell) return row;
    const gridSpan = spanOf(cell) - 1;
    const left = gridSpan > 0 ? [{ ...cell, formatting: { ...cell.formatting, gridSpan } }] : [];
    return { ...row, cells: row.cells.toSpliced(index, 1, ...left) };
  });
  const columnWidths = table.columnWidths?.filter((_, column) => column !== columnIndex);
  return columnWidths ? { ...table, rows, columnWidths } : { ...table, rows };
}

/** One cell for each place that the merged cell covers. */
export function splitCellAt(table: Table, rowIndex: number, columnIndex: number): Table {
  const merged = getCellAt(table, rowIndex, columnIndex);
  if (!merged || !isMerged(merged)) return table;
  const isContinued = (row: number) =>
    getCellAt(table, row, columnIndex)?.formatting?.vMerge === "continue";
  let end = rowIndex + 1;
  if (merged.formatting?.vMerge === "restart") while (isContinued(end)) end++;
  const rows = table.rows.map((row, index) => {
    const at = cellIndexAt(row, columnIndex);
    const cell = row.cells[at];
    if (index < rowIndex || index >= end || !cell) return row;
    const { gridSpan = 1, vMerge, ...formatting } = cell.formatting ?? {};
    const added = Array.from({ length: gridSpan - 1 }, () => createEmptyCell(formatting));
    return { ...row, cells: row.cells.toSpliced(at, 1, { ...cell, formatting }, ...added) };
  });
  return { ...table, rows };
}

/** Whether the cell covers more than one place. */
export const isMerged = (cell: TableCell): boolean =>
  spanOf(cell) > 1 || cell.formatting?.vMerge === "restart";

const spanOf = (cell: TableCell) => cell.formatting?.gridSpan ?? 1;

const columnsOf = ({ cells }: TableRow) => sum(cells.map(spanOf));

const placeBeside = (index: number, position: Position) =>
  position === "before" ? index : index + 1;

/** The index of the cell that covers the column, or -1 when the row ends before it. */
function cellIndexAt({ cells }: TableRow, column: number): number {
  let end = 0;
  return cells.findIndex((cell) => {
    end += spanOf(cell);
    return column < end;
  });
}

// The tables of the body by their number from 0; those inside cells do not count.

export const getTableFromDocument = (doc: Document, tableIndex: number): Table | null =>
  doc.package.document.content.filter((block) => block.type === "table")[tableIndex] ?? null;

export const updateTableInDocument = (doc: Document, tableIndex: number, newTable: Table) =>
  replaceTable(doc, tableIndex, [newTable]);

export const deleteTableFromDocument = (doc: Document, tableIndex: number) =>
  replaceTable(doc, tableIndex, []);

function replaceTable(
  doc: Document,
  tableIndex: number,
  replacement: readonly BlockContent[],
): Document {
  const body = doc.package.document;
  let tableCount = 0;
  const content = body.content.flatMap((block) =>
    block.type === "table" && tableCount++ === tableIndex ? replacement : block,
  );
  return { ...doc, package: { ...doc.package, document: { ...body, content } } };
}
