import { sum } from "../model/sum";
import type { BlockMeasure, TableCellMeasure, TableRowMeasure } from "./blockMeasure";

/**
 * A row that goes on over a page's foot is cut between the lines of its cells. By cell, the pixels
 * of content that stand before the cut.
 */
export type RowCut = readonly number[];

/** What fits into `room` pixels of a row behind `from`; null when the row cannot be cut there. */
export function splitRow(
  { cells }: TableRowMeasure,
  from: RowCut,
  room: number,
): { cut: RowCut; height: number } | null {
  const cut: number[] = [];
  let height = 0;
  let goesOn = false;
  for (const [index, cell] of cells.entries()) {
    const start = from[index] ?? 0;
    const padding = cell.height - cell.contentHeight;
    const pieces = listPieces(cell).filter(({ top }) => top >= start);
    const next = pieces.findIndex(({ bottom }) => bottom - start + padding > room);
    if (next === 0) return null;
    goesOn ||= next > 0;
    const last = pieces.at(next < 0 ? -1 : next - 1);
    cut.push(pieces[next]?.top ?? cell.contentHeight);
    height = Math.max(height, (last?.bottom ?? start) - start + padding);
  }
  return goesOn ? { cut, height } : null;
}

/** The height of what is left of a row. */
export const getRestHeight = ({ cells }: TableRowMeasure, from: RowCut) =>
  Math.max(0, ...cells.map((cell, index) => cell.height - (from[index] ?? 0)));

/** What stays together, in pixels from the top of the cell's content. */
const listPieces = ({ blocks, blockTops }: TableCellMeasure) =>
  blocks.flatMap((block, index) => {
    let bottom = blockTops[index] ?? 0;
    return getPieceHeights(block).map((height) => {
      const top = bottom;
      bottom += height;
      return { top, bottom };
    });
  });

/** Rows of an inner table, or lines of text, of which the first two and the last two are one piece. */
function getPieceHeights(measure: BlockMeasure): number[] {
  if (measure.kind === "table") return measure.rows.map((row) => row.height);
  if (measure.kind !== "paragraph") return [];
  const heights = measure.lines.map((line) => line.lineHeight);
  const head = heights.splice(0, 2);
  const tail = heights.length > 1 ? heights.splice(-2) : heights.splice(0);
  return heights.length > 0 || tail.length > 1
    ? [sum(head), ...heights, sum(tail)]
    : [sum([...head, ...tail])];
}
