/*
 * Turns measured tables into absolutely placed HTML elements, cut to what one page shows of them.
 * Control goes from table to rows to cells, and a cell hands its blocks to `renderStack`, which
 * comes back for a table inside the cell, so nesting has no fixed depth. Blocks, measures and grid
 * are matched by index and must therefore describe the same state of the table. A page may begin
 * or end within a row: the fragment's limits then become a `Stretch` for each cell, by which lines
 * and nested rows are chosen.
 */
import type { BlockMeasure, TableCellMeasure, TableMeasure } from "./blockMeasure";
import type { TableFragment } from "./documentLayout";
import type { CellBorder, FlowBlock, FlowTableCell, TableBlock } from "./flowBlock";
import { DEFAULT_CELL_PADDING_X, DEFAULT_CELL_PADDING_Y } from "./flowTable";
import { getTableIndent } from "./layoutTable";
import {
  applyFragmentAttributes,
  applyPmPositions,
  createPaintedElement,
  type RenderContext,
  setAttributes,
  TABLE_CLASS_NAMES,
} from "./paintedPage";
import { renderLines } from "./paragraphPainting";
import { addUp, getTableGrid, type TableGrid } from "./tableGrid";
import { renderColumnHandles, renderRowHandles } from "./tableHandles";

const DEFAULT_CELL_PADDING = {
  top: DEFAULT_CELL_PADDING_Y,
  right: DEFAULT_CELL_PADDING_X,
  bottom: DEFAULT_CELL_PADDING_Y,
  left: DEFAULT_CELL_PADDING_X,
};

/** The rows of a table that stand on one page, and the handles that resize it. */
export function renderTableFragment(
  fragment: TableFragment,
  block: TableBlock,
  measure: TableMeasure,
  context: RenderContext,
  { document = globalThis.document }: { document?: Document } = {},
): HTMLDivElement {
  const { fromRow, toRow, width, height, repeatedRows = 0 } = fragment;
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.table, {
    position: "absolute",
    width: `${width}px`,
    height: `${height}px`,
    overflow: "hidden",
  });
  applyFragmentAttributes(element, fragment);

  const grid = getTableGrid(block, measure, fragment);
  const table = { block, measure, grid, context, document, fragment };
  // The first element with a row's index must be the row itself, so its handles stand behind it.
  element.append(
    ...renderColumnHandles(fragment, table.grid, document),
    ...renderRepeatedRows(table, repeatedRows),
    ...renderTableRows(table, fromRow, toRow),
    ...renderRowHandles(fragment, table.grid, document),
  );
  return element;
}

/** A table in a cell cannot be resized. */
export function renderNestedTable(
  block: TableBlock,
  measure: TableMeasure,
  rows: { from: number; to: number },
  context: RenderContext,
  document: Document,
): HTMLDivElement {
  // Only the first row matters to this grid: a nested table gets no fragment, so it repeats no
  // headings and its rows are never cut inside, only left out whole.
  const grid = getTableGrid(block, measure, { fromRow: rows.from });
  const table = { block, measure, grid, context, document };
  const className = `${TABLE_CLASS_NAMES.table} layout-nested-table`;
  // `rowTops` has one entry more than there are rows, the lower edge of the last. With tops 0, 20,
  // 50, 90, rows 1 to 3 and a hidden height of 20, the element is 90 - 20 = 70 pixels high.
  const element = createPaintedElement(document, "div", className, {
    width: `${measure.totalWidth}px`,
    height: `${(grid.rowTops[rows.to] ?? 0) - grid.hiddenHeight}px`,
  });
  setAttributes(element, { "data-block-id": block.id });
  applyPmPositions(element, block.pmStart, block.pmEnd);
  element.append(...renderTableRows(table, rows.from, rows.to));
  return element;
}

/**
 * What stays the same for all rows of one painted table, handed down in one record.
 */
interface PaintedTable {
  block: TableBlock;
  measure: TableMeasure;
  grid: TableGrid;
  context: RenderContext;
  document: Document;
  /** Absent for a table that stands whole in a cell. */
  fragment?: TableFragment;
}

function renderTableRows(table: PaintedTable, fromRow: number, toRow: number): HTMLDivElement[] {
  const { rowTops, hiddenHeight } = table.grid;
  // `slice` counts from 0 again, so `fromRow` is added back: with `fromRow` 3 the first element
  // painted is row 3, and its blocks and measures are looked up under that number.
  return rowTops
    .slice(fromRow, toRow)
    .map((top, index) => renderTableRow(table, fromRow + index, top - hiddenHeight));
}

/** Headings that belong to an earlier page. Here they are a mere picture: readers pass them over. */
function renderRepeatedRows(table: PaintedTable, count: number): HTMLDivElement[] {
  // These rows stand at the very top of the fragment, so their tops are used as they are, without
  // `hiddenHeight`.
  const rows = table.grid.rowTops
    .slice(0, count)
    .map((top, index) => renderTableRow(table, index, top));
  // `querySelectorAll` finds only descendants, hence the row itself is put in front. Without
  // classes and data attributes, no lookup by row index or document position can hit the copy
  // instead of the real row; the inline styles stay and keep its look.
  for (const element of rows.flatMap((row) => [row, ...row.querySelectorAll("*")])) {
    for (const name of element.getAttributeNames()) {
      if (name === "class" || name.startsWith("data-")) element.removeAttribute(name);
    }
  }
  for (const row of rows) row.style.pointerEvents = "none";
  return rows;
}

/**
 * `top` is where the row stands in the painted element, while `rowTop` below is its place in the
 * whole table. Cell heights are differences between grid tops, so they need the latter.
 */
function renderTableRow(table: PaintedTable, rowIndex: number, top: number): HTMLDivElement {
  const { block, measure, context, document } = table;
  const { rowTops, columnLefts, cellColumns } = table.grid;
  const rowTop = rowTops[rowIndex] ?? 0;
  const rowMeasure = measure.rows[rowIndex];
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.row, {
    position: "absolute",
    left: "0",
    top: `${top}px`,
    width: "100%",
    height: `${rowMeasure?.height ?? 0}px`,
  });
  setAttributes(element, { "data-row-index": rowIndex });

  for (const [cellIndex, cell] of (block.rows[rowIndex]?.cells ?? []).entries()) {
    const cellMeasure = rowMeasure?.cells[cellIndex];
    const columnIndex = cellColumns[rowIndex]?.[cellIndex] ?? 0;
    // A cell without a measure is skipped, but the others keep their own indices.
    if (!cellMeasure) continue;
    const { rowSpan = 1 } = cell;
    // A cell that goes on to the next page is painted whole here, and cut off by its table.
    const bottom = rowTops[rowIndex + rowSpan] ?? rowTops.at(-1) ?? 0;
    // With row tops 0, 30, 50, 90, a cell in row 1 that spans 2 rows ends at 90 and is 60 high. A
    // span that runs past the table ends at its last edge.
    const place = { x: columnLefts[columnIndex] ?? 0, height: bottom - rowTop };
    // Counted in the table, not on the page: a repeated row 0 draws its top border again.
    const borderFlags = { isFirstRow: rowIndex === 0, isFirstCol: columnIndex === 0 };
    const visible = getVisibleContent(table.fragment, rowIndex, cellIndex);
    const painted = renderTableCell(
      cell,
      cellMeasure,
      place,
      borderFlags,
      visible,
      context,
      document,
    );
    setAttributes(painted, {
      "data-cell-index": cellIndex,
      "data-column-index": columnIndex,
      "data-row-span": rowSpan > 1 ? rowSpan : undefined,
    });
    element.append(painted);
  }
  return element;
}

/** Of a cell's content, in pixels from its top. */
interface Stretch {
  from: number;
  to: number;
}

/**
 * Also the mark of an uncut cell: `renderTableCell` compares with these two values.
 */
const WHOLE: Stretch = { from: 0, to: Number.POSITIVE_INFINITY };

function getVisibleContent(
  fragment: TableFragment | undefined,
  rowIndex: number,
  cellIndex: number,
): Stretch {
  // With `fromRow` 2 and `toRow` 5, row 2 can start late, row 4 can end early and row 3 is whole.
  // If the page shows a single row, both limits apply to it. Without a fragment, or without an
  // entry for the cell, the fallback is `WHOLE`.
  const { fromRow, toRow, firstRowFrom, lastRowTo } = fragment ?? {};
  return {
    from: (rowIndex === fromRow && firstRowFrom?.[cellIndex]) || WHOLE.from,
    to: (toRow !== undefined && rowIndex === toRow - 1 && lastRowTo?.[cellIndex]) || WHOLE.to,
  };
}

/**
 * The cell becomes a flex column, so `justifyContent` moves its content vertically.
 */
const JUSTIFY_CONTENT = { top: "flex-start", center: "center", bottom: "flex-end" };

function renderTableCell(
  cell: FlowTableCell,
  measure: TableCellMeasure,
  { x, height }: { x: number; height: number },
  { isFirstRow, isFirstCol }: { isFirstRow: boolean; isFirstCol: boolean },
  visible: Stretch,
  context: RenderContext,
  document: Document,
): HTMLDivElement {
  const { top, right, bottom, left } = cell.padding ?? DEFAULT_CELL_PADDING;
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.cell, {
    position: "absolute",
    left: `${x}px`,
    top: "0",
    width: `${measure.width}px`,
    height: `${height}px`,
    overflow: "hidden",
    boxSizing: "border-box",
    padding: `${top}px ${right}px ${bottom}px ${left}px`,
  });
  const { style } = element;
  if (cell.borders) {
    // Neighbours share an edge, which only one of them draws.
    if (isFirstRow) style.borderTop = borderToCss(cell.borders.top);
    style.borderRight = borderToCss(cell.borders.right);
    style.borderBottom = borderToCss(cell.borders.bottom);
    if (isFirstCol) style.borderLeft = borderToCss(cell.borders.left);
  }
  if (cell.background) style.backgroundColor = cell.background;
  // Only an uncut cell is aligned. A part of a cell starts at the top, since the tops in it are
  // counted from the start of the stretch.
  const isWhole = visible.from === WHOLE.from && visible.to === WHOLE.to;
  if (cell.verticalAlign && isWhole) {
    style.display = "flex";
    style.flexDirection = "column";
    style.justifyContent = JUSTIFY_CONTENT[cell.verticalAlign];
  }
  applyPmPositions(element, cell.blocks[0]?.pmStart, cell.blocks.at(-1)?.pmEnd);
  element.append(renderCellContent(cell, measure, visible, context, document));
  return element;
}

function borderToCss({ width = 1, style = "solid", color = "#000000" }: CellBorder): string {
  // Missing parts take the defaults: a border with only a width of 2 gives "2px solid #000000".
  return width === 0 || style === "none" ? "none" : `${width}px ${style} ${color}`;
}

function renderCellContent(
  cell: FlowTableCell,
  { blocks, blockTops, contentHeight, width }: TableCellMeasure,
  visible: Stretch,
  context: RenderContext,
  document: Document,
): HTMLDivElement {
  const { left, right } = cell.padding ?? DEFAULT_CELL_PADDING;
  // The measured width includes the padding. Padding wider than the cell must not give a negative
  // width, which CSS would ignore.
  const contentWidth = Math.max(0, width - left - right);
  // The blocks inside are placed absolutely and give no height, so it is set here: content of 300
  // pixels seen from 100 to 250 gets 150. Without `flexShrink` 0, an aligned cell that is too low
  // would squeeze it.
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.cellContent, {
    position: "relative",
    width: `${contentWidth}px`,
    height: `${Math.min(contentHeight, visible.to) - visible.from}px`,
    flexShrink: "0",
  });
  const stack = { blocks: cell.blocks, measures: blocks, tops: blockTops, contentWidth, visible };
  element.append(...renderStack(stack, context, document));
  return element;
}

/** The blocks of a cell, a header or a footer. */
export interface PaintedStack {
  blocks: readonly FlowBlock[];
  /**
   * Goes with `blocks` index by index; a measure of another kind leaves its block unpainted.
   */
  measures: readonly BlockMeasure[];
  /** Where the text of each block begins, in pixels from the top. */
  tops: readonly number[];
  contentWidth: number;
  visible?: Stretch;
}

/** Everything but paragraphs and tables is left out. */
export function renderStack(
  { blocks, measures, tops, contentWidth, visible = WHOLE }: PaintedStack,
  context: RenderContext,
  document: Document,
): HTMLDivElement[] {
  return blocks.flatMap((block, index) => {
    const measure = measures[index];
    const top = tops[index] ?? 0;
    let painted: HTMLDivElement;
    let hidden: number;
    if (block.kind === "paragraph" && measure?.kind === "paragraph") {
      const lines = findVisible(
        measure.lines.map((line) => line.lineHeight),
        top,
        visible,
      );
      if (!lines) return [];
      painted = renderLines(block, measure, lines, contentWidth, context, document);
      painted.style.width = `${contentWidth}px`;
      hidden = lines.hidden;
    } else if (block.kind === "table" && measure?.kind === "table") {
      const rows = findVisible(
        measure.rows.map((row) => row.height),
        top,
        visible,
      );
      if (!rows) return [];
      painted = renderNestedTable(block, measure, rows, context, document);
      painted.style.left = `${getTableIndent(block, measure, contentWidth)}px`;
      hidden = rows.hidden;
    } else {
      return [];
    }
    // This also makes a nested table the frame of reference for its own absolutely placed rows.
    painted.style.position = "absolute";
    // `hidden` skips the lines or rows before the first visible one, and `visible.from` moves the
    // start of the stretch to 0. For a block at 5 with 20 pixels hidden and a stretch from 25,
    // that is 5 + 20 - 25 = 0.
    painted.style.top = `${top + hidden - visible.from}px`;
    return painted;
  });
}

/** Which of the lines or rows below `top` begin in the stretch, and how high those before them are. */
function findVisible(heights: readonly number[], top: number, { from, to }: Stretch) {
  // The last sum is the lower edge, where nothing begins. Three heights of 20 below a top of 5
  // begin at 5, 25 and 45; a stretch from 25 to 50 takes the second and third. As `from` counts
  // and `to` does not, a line that begins on the border of two stretches is in just one of them.
  const tops = addUp(heights).slice(0, -1);
  const first = tops.findIndex((y) => top + y >= from && top + y < to);
  if (first < 0) return null;
  const end = tops.findIndex((y) => top + y >= to);
  return { from: first, to: end < 0 ? heights.length : end, hidden: tops[first] ?? 0 };
}
