import type { FlowRun, ParagraphBlock } from "../../../layout/flow/flowBlock";
import type { MeasuredLine } from "../../../layout/measure/blockMeasure";
import { getTableGrid } from "../../../layout/measure/tableGrid";
import type { PageFragment } from "../../../layout/paginate/documentLayout";
import { sliceRunsForLine } from "../../../layout/paint/linePainting";
import type { BlockLookup } from "../../../layout/paint/paintedPage";

/** A line where the layout has put it, in pixels from the page's top left corner. */
export interface PlacedLine {
  line: MeasuredLine;
  runs: readonly FlowRun[];
  /** The left edge of the paragraph. */
  left: number;
  /** Where the text begins. */
  x: number;
  y: number;
  /** Both ends belong to the line: where it is wrapped, its end is the start of the next one. */
  start: number;
  end: number;
}

interface Column {
  left: number;
  top: number;
  width: number;
}

/** The lines of a fragment in the order of the text; in a table, cell by cell. */
export function placeLines(fragment: PageFragment, blockLookup: BlockLookup): PlacedLine[] {
  const { block, measure } = blockLookup.get(fragment.blockId) ?? {};
  const { x: left, y: top, width } = fragment;
  if (
    fragment.kind === "paragraph" &&
    block?.kind === "paragraph" &&
    measure?.kind === "paragraph"
  ) {
    const lines = measure.lines.slice(fragment.fromLine, fragment.toLine);
    return stackLines(block, lines, { left, top, width });
  }
  if (fragment.kind !== "table" || block?.kind !== "table" || measure?.kind !== "table") return [];

  const { rowTops, columnLefts, cellColumns, hiddenHeight } = getTableGrid(
    block,
    measure,
    fragment,
  );
  const lines: PlacedLine[] = [];
  for (let row = fragment.fromRow; row < fragment.toRow; row++) {
    const rowTop = top + (rowTops[row] ?? 0) - hiddenHeight;
    for (const [index, cell] of (block.rows[row]?.cells ?? []).entries()) {
      const { blocks = [], width = 0 } = measure.rows[row]?.cells[index] ?? {};
      const cellLeft = left + (columnLefts[cellColumns[row]?.[index] ?? 0] ?? 0);
      let cellTop = rowTop;
      for (const [blockIndex, inner] of cell.blocks.entries()) {
        const innerMeasure = blocks[blockIndex];
        if (inner.kind !== "paragraph" || innerMeasure?.kind !== "paragraph") continue;
        const column = { left: cellLeft, top: cellTop, width };
        lines.push(...stackLines(inner, innerMeasure.lines, column));
        cellTop += innerMeasure.totalHeight;
      }
    }
  }
  return lines;
}

function stackLines(
  block: ParagraphBlock,
  lines: readonly MeasuredLine[],
  { left, top, width }: Column,
): PlacedLine[] {
  const behindAllRuns = block.runs.at(-1)?.pmEnd ?? (block.pmStart ?? 0) + 1;
  let y = top;
  return lines.map((line) => {
    const runs = sliceRunsForLine(block, line);
    const start = runs[0]?.pmStart ?? behindAllRuns;
    const last = runs.at(-1);
    // Behind a line break, the next line has begun.
    const end = (last?.kind === "lineBreak" ? last.pmStart : last?.pmEnd) ?? start;
    const placed = { line, runs, left, x: left + getTextLeft(block, line, width), y, start, end };
    y += line.lineHeight;
    return placed;
  });
}

function getTextLeft({ attrs }: ParagraphBlock, line: MeasuredLine, width: number): number {
  const { left = 0, right = 0 } = attrs?.indent ?? {};
  const free = Math.max(0, width - left - right - line.width);
  if (attrs?.alignment === "center") return left + free / 2;
  return attrs?.alignment === "right" ? left + free : left;
}
