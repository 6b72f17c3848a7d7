/*
 * Turns flow blocks into measures for a given width. Tables lead back here: their columns are
 * settled first, then the blocks in each cell are measured at the width left to them, and the row
 * heights follow from the cells. Blocks and cells keep their measures in a cache, by their record
 * and the room they had, so a changed block has to be a new record to be measured again.
 */
import { sum } from "../../model/sum";
import { twipsToPixels } from "../../model/units";
import type { FloatingArea } from "../flow/floatingZones";
import type { FlowBlock, FlowTableCell, FlowTableRow, TableBlock } from "../flow/flowBlock";
import { DEFAULT_IMAGE_SIZE } from "../flow/flowImage";
import { DEFAULT_CELL_PADDING_X, DEFAULT_CELL_PADDING_Y } from "../flow/flowTable";
import type { BlockMeasure, TableCellMeasure, TableMeasure } from "./blockMeasure";
import { getCachedMeasure, setCachedMeasure } from "./measureCache";
import { measureParagraph, type ParagraphMeasureOptions } from "./measureParagraph";
import { stackBlocks } from "./stackBlocks";
import { getCellColumns, getLineAbove, getOwnLines } from "./tableGrid";

/** Pixels. */
const DEFAULT_CELL_WIDTH = 100;

/**
 * Measures one block in a column of `contentWidth` pixels. Only paragraphs make way for floating
 * objects; `cumulativeY` is where the block stands from the origin of their zones.
 */
export function measureBlock(
  block: FlowBlock,
  contentWidth: number,
  floatingZones: readonly FloatingArea[] = [],
  cumulativeY = 0,
): BlockMeasure {
  const isBeside = block.kind === "paragraph" && floatingZones.length > 0;
  // The key names all that the result depends on. Beside floating objects that includes the zones
  // and the height of the paragraph; otherwise the bare width will do, and `measureBlocks` looks
  // up blocks with nothing beside them by that same number.
  const room = isBeside ? JSON.stringify([contentWidth, floatingZones, cumulativeY]) : contentWidth;
  let measure = getCachedMeasure(block, room);
  if (!measure) {
    const options = { floatingZones, paragraphYOffset: cumulativeY };
    measure = measureByKind(block, contentWidth, options);
    setCachedMeasure(block, room, measure);
  }
  return measure;
}

function measureByKind(
  block: FlowBlock,
  contentWidth: number,
  options: ParagraphMeasureOptions,
): BlockMeasure {
  // There is no default, so a kind of block without a case here would come back as undefined.
  switch (block.kind) {
    case "paragraph":
      return measureParagraph(block, contentWidth, options);
    case "table":
      return measureTableBlock(block, contentWidth);
    case "image": {
      const { width = DEFAULT_IMAGE_SIZE, height = DEFAULT_IMAGE_SIZE } = block;
      return { kind: "image", width, height };
    }
    case "pageBreak":
    case "columnBreak":
    case "sectionBreak":
      return { kind: block.kind };
  }
}

export function measureTableBlock(block: TableBlock, contentWidth: number): TableMeasure {
  // A table without a usable width of its own gives undefined here, and its columns then decide.
  const explicitWidth = resolveTableWidthPx(block.width, block.widthType, contentWidth);
  const columnWidths = fitColumns(block, explicitWidth, contentWidth);
  const cellColumns = getCellColumns(block.rows);
  const cells = block.rows.map((row, rowIndex) =>
    row.cells.map((cell, cellIndex) => {
      const column = cellColumns[rowIndex]?.[cellIndex] ?? 0;
      const spanned = columnWidths.slice(column, column + (cell.colSpan ?? 1));
      // The sum is 0 when the cell lies beyond the grid or its columns have no width; then the
      // cell's own width counts, or else the default.
      return measureCell(cell, sum(spanned) || (cell.width ?? DEFAULT_CELL_WIDTH));
    }),
  );
  const heights = measureRowHeights(block.rows, cells);
  return {
    kind: "table",
    rows: cells.map((rowCells, index) => ({ cells: rowCells, height: heights[index] ?? 0 })),
    columnWidths,
    totalWidth: sum(columnWidths) || (explicitWidth ?? contentWidth),
    totalHeight: sum(heights),
  };
}

/** What a cell over several rows needs beyond their heights is added to the last of them. */
function measureRowHeights(
  rows: readonly FlowTableRow[],
  cells: readonly (readonly TableCellMeasure[])[],
): number[] {
  // Grows by one entry per row, so while a row is handled it holds just the heights of the rows
  // above it.
  const heights: number[] = [];
  const ownLines = getOwnLines(rows);
  const endingCells = rows.map((): { firstRow: number; height: number }[] => []);
  for (const [index, row] of rows.entries()) {
    // A line above the row is as much a part of each cell that begins there, so it is added to
    // them all. The room of a bottom line is already in the height from `measureCell`.
    const lineAbove = ownLines[index]?.some(({ above }) => above) ? getLineAbove(row) : 0;
    for (const { height, rowSpan = 1 } of cells[index] ?? []) {
      // A span that reaches past the end of the table is cut off at its last row, or the cell's
      // height would be lost.
      const lastRow = Math.min(index + rowSpan, rows.length) - 1;
      endingCells[lastRow]?.push({ firstRow: index, height: height + lineAbove });
    }
    // A cell of one row subtracts nothing, since its first row has no entry yet. One of 80 pixels
    // over two rows, the first of them 20 high, still wants 60 from the second.
    const wanted = (endingCells[index] ?? []).map(
      ({ firstRow, height }) => height - sum(heights.slice(firstRow)),
    );
    heights.push(resolveRowHeight(row, Math.max(0, ...wanted)));
  }
  return heights;
}

/** The width that a table asks for, in pixels, or undefined when it leaves that to its columns. */
export function resolveTableWidthPx(
  width: number | undefined,
  widthType: string | undefined,
  contentWidth: number,
): number | undefined {
  if (!width) return undefined;
  // 2500 is half: in a column of 600 pixels that makes 300.
  if (widthType === "pct") return (contentWidth * width) / 5000; // fiftieths of a percent
  const isInTwips = widthType === undefined || widthType === "dxa" || widthType === "auto";
  return isInTwips ? Math.round(twipsToPixels(width)) : undefined;
}

/** The grid of the table, stretched or shrunk to the width that the table asks for. */
function fitColumns(
  { columnWidths = [], rows }: TableBlock,
  explicitWidth: number | undefined,
  contentWidth: number,
): number[] {
  // Without a grid only the first row tells how many columns there are, spans included; they share
  // the width evenly.
  if (columnWidths.length === 0) {
    const count = sum((rows[0]?.cells ?? []).map((cell) => cell.colSpan ?? 1));
    return Array<number>(count).fill((explicitWidth ?? contentWidth) / count);
  }
  const total = sum(columnWidths);
  // A difference of up to a pixel is left alone. The array returned here is the block's own, so it
  // must not be changed by those who get it.
  if (!explicitWidth || total === 0 || Math.abs(total - explicitWidth) <= 1) return columnWidths;
  // All columns keep their proportions: [50, 25, 25, 50] stretched to 300 becomes [100, 50, 50,
  // 100].
  return columnWidths.map((width) => (width * explicitWidth) / total);
}

function measureCell(cell: FlowTableCell, width: number): TableCellMeasure {
  // Cells are remembered apart from their table, so a new table record that still holds the same
  // cell at the same width does not measure it again.
  const known = getCachedMeasure(cell, width);
  if (known) return known;
  const {
    top = DEFAULT_CELL_PADDING_Y,
    bottom = DEFAULT_CELL_PADDING_Y,
    left = DEFAULT_CELL_PADDING_X,
    right = DEFAULT_CELL_PADDING_X,
  } = cell.padding ?? {};
  // Padding can be wider than the cell; the blocks still get one pixel, never zero or less.
  const contentWidth = Math.max(1, width - left - right);
  const blocks = cell.blocks.map((block) => measureBlock(block, contentWidth));
  const { tops: blockTops, height: contentHeight } = stackBlocks(cell.blocks, blocks);
  const { colSpan, rowSpan } = cell;
  const height = top + contentHeight + bottom + (cell.borders?.bottom.room ?? 0);
  const measure = { blocks, blockTops, contentHeight, width, height, colSpan, rowSpan };
  setCachedMeasure(cell, width, measure);
  return measure;
}

/** A height without a rule is the least that the row has. */
function resolveRowHeight({ height, heightRule }: FlowTableRow, contentHeight: number): number {
  // An exact height holds even when the content is higher. An exact height of 0 does not count,
  // and the content decides.
  if (height && heightRule === "exact") return height;
  return Math.max(contentHeight, height ?? 0);
}
