import { sum } from "../../model/sum";
import type { FlowBlock, FlowTableCell, TableBlock } from "../flow/flowBlock";
import { DEFAULT_CELL_PADDING_X } from "../flow/flowTable";
import { getLineIndents } from "./lineIndents";
import { measureBlock } from "./measureBlock";
import { getDrawnShare } from "./measureParagraph";
import { getCellColumns } from "./tableGrid";

/** Pixels; there is still room to click into an empty column. */
const MIN_COLUMN_WIDTH = 25;

/**
 * How wide the columns of a table are, in pixels, when no line in it is broken. If that is more than
 * `room`, the narrow ones keep their width and the others share the rest.
 */
export function fitColumnsToText({ rows }: TableBlock, room: number): number[] {
  const cellColumns = getCellColumns(rows);
  const cells = rows.flatMap((row, rowIndex) =>
    row.cells.map((cell, cellIndex) => ({
      column: cellColumns[rowIndex]?.[cellIndex] ?? 0,
      span: cell.colSpan ?? 1,
      width: getWidthWanted(cell, room),
    })),
  );
  const count = Math.max(0, ...cells.map(({ column, span }) => column + span));
  const columns = Array<number>(count).fill(MIN_COLUMN_WIDTH);
  // A cell over several columns only widens them when the others have not done so.
  for (const { column, span, width } of cells.toSorted((a, b) => a.span - b.span)) {
    const missing = width - sum(columns.slice(column, column + span));
    if (missing <= 0) continue;
    for (let index = column; index < column + span; index++) columns[index]! += missing / span;
  }
  return shareRoom(columns, room);
}

function getWidthWanted({ blocks, padding }: FlowTableCell, room: number): number {
  const { left = DEFAULT_CELL_PADDING_X, right = DEFAULT_CELL_PADDING_X } = padding ?? {};
  return left + Math.max(0, ...blocks.map((block) => getWidestLine(block, room))) + right;
}

function getWidestLine(block: FlowBlock, room: number): number {
  const measure = measureBlock(block, room);
  if (measure.kind === "table") return measure.totalWidth;
  if (block.kind !== "paragraph" || measure.kind !== "paragraph") return 0;
  const { first, markerWidth, following, right } = getLineIndents(block.attrs ?? {});
  const drawnShare = getDrawnShare(block);
  return Math.max(
    ...measure.lines.map(
      ({ width }, index) =>
        (index === 0 ? first + markerWidth : following) + width / drawnShare + right,
    ),
  );
}

function shareRoom(wanted: readonly number[], room: number): number[] {
  const shared = [...wanted];
  let rest = room;
  const fromNarrow = [...wanted.keys()].sort((a, b) => wanted[a]! - wanted[b]!);
  for (const [index, column] of fromNarrow.entries()) {
    const width = Math.min(wanted[column]!, rest / (wanted.length - index));
    shared[column] = width;
    rest -= width;
  }
  return shared;
}
