import { sum } from "../../model/sum";
import type { TableBlock } from "../flow/flowBlock";
import type { BlockMeasure, TableMeasure, TableRowMeasure } from "../measure/blockMeasure";
import { getLineAbove } from "../measure/tableGrid";
import type { TableFragment } from "./documentLayout";
import type { Paginator } from "./paginator";
import { getLeastHeight, getRestHeight, type RowCut, splitRow } from "./splitRow";

/** Splits between rows, and rows that have more lines than the page has room for between those. */
export function layoutTable(
  block: TableBlock,
  measure: BlockMeasure | undefined,
  paginator: Paginator,
): void {
  if (measure?.kind !== "table") throw new Error("layoutTable: expected table measure");
  const { rows, totalWidth } = measure;
  const indent = getTableIndent(block, measure, paginator.columnWidth);
  const headingCount = countHeadings(block);
  let fromRow = 0;
  let firstRowFrom: RowCut | undefined;
  while (fromRow < rows.length) {
    const room = paginator.getAvailableHeight() - paginator.getSpaceAbove(0);
    const start = { fromRow, firstRowFrom };
    const continuesFromPrev = fromRow > 0 || firstRowFrom !== undefined;
    const lineAbove = continuesFromPrev ? getLineAbove(block.rows[fromRow]) : 0;
    const part =
      takeRowsBelowHeadings(block, measure, start, room) ??
      addLineAbove(
        takeRows(block, measure, start, room - lineAbove) ??
          (paginator.isAtTop() ? takeRow(block, measure, start) : null),
        lineAbove,
      );
    // Headings alone at the foot of a page would head nothing.
    if (part && (part.toRow > headingCount || paginator.isAtTop())) {
      const { toRow, lastRowTo, heights, headings = [] } = part;
      const height = sum([...headings, ...heights]);
      const fragment: TableFragment = {
        kind: "table",
        blockId: block.id,
        x: 0,
        y: 0,
        width: totalWidth,
        height,
        pmStart: block.pmStart,
        pmEnd: block.pmEnd,
        fromRow,
        toRow,
        continuesFromPrev,
        continuesOnNext: toRow < rows.length || lastRowTo !== undefined,
        ...findRowEnds(block, fromRow, toRow),
      };
      if (headings.length > 0) fragment.repeatedRows = headings.length;
      if (firstRowFrom) fragment.firstRowFrom = firstRowFrom;
      if (lastRowTo) fragment.lastRowTo = lastRowTo;
      if (continuesFromPrev || lastRowTo) fragment.rowHeights = heights;
      paginator.addFragment(fragment, height);
      fragment.x += indent;
      fromRow = lastRowTo ? toRow - 1 : toRow;
      firstRowFrom = lastRowTo;
    }
    if (fromRow < rows.length) paginator.advance();
  }
}

/** Rows that stand again above the others on every page; none where there are no others. */
export const countHeadings = ({ rows }: TableBlock) =>
  Math.max(
    0,
    rows.findIndex((row) => !row.isRepeated),
  );

/** How far behind the table's start some of its rows begin and end, unless the table does there. */
export const findRowEnds = (block: TableBlock, fromRow: number, toRow: number) => ({
  textStart: fromRow > 0 ? getRowStart(block, fromRow) : undefined,
  textEnd: getRowStart(block, toRow),
});

function getRowStart({ rows, pmStart }: TableBlock, row: number): number | undefined {
  const textStart = rows[row]?.cells[0]?.blocks[0]?.pmStart;
  if (textStart === undefined || pmStart === undefined) return undefined;
  return textStart - 2 - pmStart; // before the row and its first cell
}

/** How far a table in the flow stands from the left edge of its column. */
export function getTableIndent(
  { justification, indent = 0 }: TableBlock,
  { totalWidth }: TableMeasure,
  columnWidth: number,
): number {
  if (justification === "center") return (columnWidth - totalWidth) / 2;
  return justification === "right" ? columnWidth - totalWidth : indent;
}

interface TableStart {
  fromRow: number;
  firstRowFrom?: RowCut;
}

interface TablePart {
  toRow: number;
  heights: number[];
  lastRowTo?: RowCut;
  /** The heights of the rows that stand once more above these. */
  headings?: number[];
}

/** The first row of a page draws the line that it shares with the one before it. */
const addLineAbove = (part: TablePart | null, height: number): TablePart | null =>
  part && { ...part, heights: part.heights.map((own, row) => (row === 0 ? own + height : own)) };

/** Null where the table does not go on from an earlier page, and where the headings take all room. */
function takeRowsBelowHeadings(
  block: TableBlock,
  measure: TableMeasure,
  start: TableStart,
  room: number,
): TablePart | null {
  const count = countHeadings(block);
  if (count === 0 || start.fromRow < count) return null;
  const headings = measure.rows.slice(0, count).map((row) => row.height);
  const part = takeRows(block, measure, start, room - sum(headings));
  return part && { ...part, headings };
}

/** As much as the room takes; null when that is nothing. */
function takeRows(
  { rows }: TableBlock,
  measure: TableMeasure,
  { fromRow, firstRowFrom }: TableStart,
  room: number,
): TablePart | null {
  const heights: number[] = [];
  let left = room;
  for (let toRow = fromRow; toRow < rows.length; toRow++) {
    const row = measure.rows[toRow];
    if (!row) break;
    const from = toRow === fromRow ? firstRowFrom : undefined;
    const height = from ? getRestHeight(row, from) : row.height;
    if (height > left) {
      const part = canSplit(rows[toRow], row) ? splitRow(row, from ?? [], left) : null;
      if (part)
        return { toRow: toRow + 1, heights: [...heights, part.height], lastRowTo: part.cut };
      return toRow > fromRow ? { toRow, heights } : null;
    }
    heights.push(height);
    left -= height;
  }
  return { toRow: rows.length, heights };
}

/** The text of a merged cell must not need the rows below. */
const canSplit = (row: TableBlock["rows"][number] | undefined, measure: TableRowMeasure) =>
  row !== undefined &&
  !row.cantSplit &&
  row.heightRule !== "exact" &&
  row.cells.every(
    ({ rowSpan = 1 }, index) =>
      rowSpan === 1 || (measure.cells[index]?.height ?? 0) <= measure.height,
  );

/** As little of a row as stays together, though it runs past the page's foot. */
function takeRow(
  { rows }: TableBlock,
  measure: TableMeasure,
  { fromRow, firstRowFrom = [] }: TableStart,
): TablePart {
  const toRow = fromRow + 1;
  const row = measure.rows[fromRow];
  if (!row) return { toRow, heights: [] };
  const room = getLeastHeight(row, firstRowFrom);
  const part = canSplit(rows[fromRow], row) ? splitRow(row, firstRowFrom, room) : null;
  if (part) return { toRow, heights: [part.height], lastRowTo: part.cut };
  return { toRow, heights: [getRestHeight(row, firstRowFrom)] };
}
