import type { BlockMeasure, TableCellMeasure, TableRowMeasure } from "../measure/blockMeasure";
import { addUp } from "../measure/tableGrid";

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
    const { start, padding, pieces } = listRest(cell, from[index]);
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

/** The room that `splitRow` needs to cut what is left of a row. */
export const getLeastHeight = ({ cells }: TableRowMeasure, from: RowCut) =>
  Math.max(
    ...cells.map((cell, index) => {
      const { start, padding, pieces } = listRest(cell, from[index]);
      return (pieces[0]?.bottom ?? start) - start + padding;
    }),
  );

const listRest = (cell: TableCellMeasure, start = 0) => ({
  start,
  padding: cell.height - cell.contentHeight,
  pieces: listPieces(cell).filter(({ top }) => top >= start),
});

/** The lines and rows in a cell, in pixels from the top of its content. In a cell, none stay together. */
const listPieces = ({ blocks, blockTops }: TableCellMeasure) =>
  blocks.flatMap((block, index) => {
    const edges = listEdges(block, blockTops[index] ?? 0);
    return edges.slice(1).map((bottom, piece) => ({ top: edges[piece] ?? 0, bottom }));
  });

/**
 * Where the lines or rows of a block begin that stands at `top`, and where the last one ends. Rows are
 * cut at these very numbers: added up in another way, they could lie on the other side of a cut.
 */
export const listEdges = (measure: BlockMeasure | undefined, top: number) =>
  addUp(listHeights(measure), top);

function listHeights(measure: BlockMeasure | undefined): number[] {
  if (measure?.kind === "paragraph") return measure.lines.map((line) => line.lineHeight);
  return measure?.kind === "table" ? measure.rows.map((row) => row.height) : [];
}
