/*
 * Turns a block of the flow into its measure for a given width and caches it by block and room.
 * Paragraphs are broken into lines elsewhere, while images and breaks are answered directly. A
 * table settles its column widths first, then sends the blocks of each cell through `measureBlock`
 * again, so tables can nest and cell content is cached too. Cell heights then give the row
 * heights, and these the height of the table.
 */
import type { BlockMeasure, TableCellMeasure, TableMeasure, TableRowMeasure } from "./blockMeasure";
import type { FloatingArea } from "./floatingZones";
import type { FlowBlock, FlowTableCell, FlowTableRow, TableBlock } from "./flowBlock";
import { DEFAULT_IMAGE_SIZE } from "./flowImage";
import { DEFAULT_CELL_PADDING_X, DEFAULT_CELL_PADDING_Y } from "./flowTable";
import { getCachedMeasure, setCachedMeasure } from "./measureCache";
import { measureParagraph, type ParagraphMeasureOptions } from "./measureParagraph";
import { getCellColumns } from "./tableGrid";

/** Pixels. */
const DEFAULT_CELL_WIDTH = 100;
/** Pixels, of a row that does not say how high it is. */
const TABLE_MIN_ROW_HEIGHT = 24;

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
  // The same paragraph breaks differently beside other zones or at another height, so all three go
  // into the key. Without zones the plain width will do, and a block that merely moves down keeps
  // its measure.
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
  const explicitWidth = resolveTableWidthPx(block.width, block.widthType, contentWidth);
  const columnWidths = fitColumns(block, explicitWidth, contentWidth);
  const cellColumns = getCellColumns(block.rows);
  const rows = block.rows.map((row, rowIndex): TableRowMeasure => {
    const cells = row.cells.map((cell, cellIndex) => {
      const column = cellColumns[rowIndex]?.[cellIndex] ?? 0;
      const spanned = columnWidths.slice(column, column + (cell.colSpan ?? 1));
      // A cell beyond the grid gets an empty slice, whose sum of 0 makes way for the cell's own
      // width.
      return measureCell(cell, sum(spanned) || (cell.width ?? DEFAULT_CELL_WIDTH));
    });
    return { cells, height: resolveRowHeight(row, Math.max(0, ...cells.map(heightOf))) };
  });
  return {
    kind: "table",
    rows,
    columnWidths,
    totalWidth: sum(columnWidths) || (explicitWidth ?? contentWidth),
    totalHeight: sum(rows.map(heightOf)),
  };
}

/** The width that a table asks for, in pixels, or undefined when it leaves that to its columns. */
export function resolveTableWidthPx(
  width: number | undefined,
  widthType: string | undefined,
  contentWidth: number,
): number | undefined {
  if (!width) return undefined;
  // 2500 in a column of 600 pixels gives 300.
  if (widthType === "pct") return (contentWidth * width) / 5000; // fiftieths of a percent
  const isInTwips = widthType === undefined || widthType === "dxa" || widthType === "auto";
  // 3000 twips are 150 points, which become 200 pixels.
  return isInTwips ? Math.round((width / 20) * 1.333) : undefined;
}

/** The grid of the table, stretched or shrunk to the width that the table asks for. */
function fitColumns(
  { columnWidths = [], rows }: TableBlock,
  explicitWidth: number | undefined,
  contentWidth: number,
): number[] {
  if (columnWidths.length === 0) {
    const count = sum((rows[0]?.cells ?? []).map((cell) => cell.colSpan ?? 1));
    // Without a grid the first row sets the count: cells that span 1, 2 and 1 share 400 pixels as
    // four columns of 100. With no rows the list is empty, and the division by 0 leaves no trace.
    return Array<number>(count).fill((explicitWidth ?? contentWidth) / count);
  }
  const total = sum(columnWidths);
  // Here the block's own array is handed out and ends up in the measure, so callers must not
  // change it.
  if (!explicitWidth || total === 0 || Math.abs(total - explicitWidth) <= 1) return columnWidths;
  // Columns of 100 and 300 in a table of 200 become 50 and 150.
  return columnWidths.map((width) => (width * explicitWidth) / total);
}

function measureCell(cell: FlowTableCell, width: number): TableCellMeasure {
  const {
    top = DEFAULT_CELL_PADDING_Y,
    bottom = DEFAULT_CELL_PADDING_Y,
    left = DEFAULT_CELL_PADDING_X,
    right = DEFAULT_CELL_PADDING_X,
  } = cell.padding ?? {};
  // Padding wider than the cell would otherwise leave a negative width.
  const contentWidth = Math.max(1, width - left - right);
  const blocks = cell.blocks.map((block) => measureBlock(block, contentWidth));
  const height = top + bottom + sum(blocks.map(getTotalHeight));
  return { blocks, width, height, colSpan: cell.colSpan, rowSpan: cell.rowSpan };
}

function resolveRowHeight({ height, heightRule }: FlowTableRow, contentHeight: number): number {
  // An exact row keeps its height even when its content is higher.
  if (height && heightRule === "exact") return height;
  // A stated minimum replaces the default one: content of 8 with a minimum of 10 gives 10, not 24.
  if (height && heightRule === "atLeast") return Math.max(contentHeight, height);
  return Math.max(contentHeight, TABLE_MIN_ROW_HEIGHT);
}

/** The room that a block takes in the flow, 0 for one that does not say. */
export const getTotalHeight = (measure: BlockMeasure) =>
  "totalHeight" in measure ? measure.totalHeight : 0;

const heightOf = ({ height }: { height: number }) => height;

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
