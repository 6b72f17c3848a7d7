/*
 * Paints the rows of a table that stand on one page as absolutely positioned elements, down to the
 * blocks inside each cell. Both ways in, for a table on the page and for one in a cell, gather
 * blocks, measures, grid and shown rows into one `PaintedTable`, from which rows, cells and cell
 * contents are made in turn as page parts. A part pairs a `source`, the values its look depends
 * on, with a `paint` that builds the element; `paintWhole` takes such parts together with the
 * stale element. A table inside a cell comes back through `createStack` and `getPainter` to
 * `renderNestedTable`.
 */
import type { CellBorder, FlowBlock, FlowTableCell, TableBlock } from "../flow/flowBlock";
import { DEFAULT_CELL_PADDING_X, DEFAULT_CELL_PADDING_Y } from "../flow/flowTable";
import { movePositions, showPiece } from "../flow/movePositions";
import type { RenderContext } from "../flow/renderContext";
import { describeNumbers } from "../flow/renderContext";
import type { BlockMeasure, TableCellMeasure, TableMeasure } from "../measure/blockMeasure";
import { getOwnLines, getTableGrid, type OwnLines, type TableGrid } from "../measure/tableGrid";
import type { TableFragment } from "../paginate/documentLayout";
import { getTableIndent } from "../paginate/layoutTable";
import { listEdges } from "../paginate/splitRow";
import {
  applyFragmentAttributes,
  applyPmPositions,
  createPaintedElement,
  setAttributes,
  TABLE_CLASS_NAMES,
} from "./paintedPage";
import { type PagePart, paintWhole } from "./paintParts";
import { renderLines } from "./paragraphPainting";
import { createColumnHandles, createRowHandles } from "./tableHandles";

const DEFAULT_CELL_PADDING = {
  top: DEFAULT_CELL_PADDING_Y,
  right: DEFAULT_CELL_PADDING_X,
  bottom: DEFAULT_CELL_PADDING_Y,
  left: DEFAULT_CELL_PADDING_X,
};

/**
 * The rows of a table that stand on one page, and the handles that resize it. What looks the same in
 * `stale` stays there.
 */
export function renderTableFragment(
  fragment: TableFragment,
  block: TableBlock,
  measure: TableMeasure,
  context: RenderContext,
  { document = globalThis.document, stale }: { document?: Document; stale?: HTMLElement } = {},
): HTMLElement {
  const { fromRow, toRow, width, height, repeatedRows = 0 } = fragment;
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.table, {
    position: "absolute",
    width: `${width}px`,
    height: `${height}px`,
    overflow: "clip",
  });
  applyFragmentAttributes(element, fragment);

  const grid = getTableGrid(block, measure, fragment);
  const numbers = describeNumbers(context);
  // With repeated headings no row counts as the top of the page, so the first row draws its upper
  // line only where `getOwnLines` says so.
  const pageTop = repeatedRows > 0 ? undefined : fromRow;
  const table = { block, measure, grid, context, numbers, document, shown: fragment, pageTop };
  // The first element with a row's index must be the row itself, so its handles stand behind it.
  const parts = [
    ...createColumnHandles(fragment, grid, document),
    ...createRepeatedRows(table, repeatedRows),
    ...createRows(table, fromRow, toRow),
    ...createRowHandles(fragment, grid, document),
  ];
  return paintWhole(element, parts, stale);
}

/** The rows between `from` and `to` of a table in a cell, which cannot be resized. */
export function renderNestedTable(
  block: TableBlock,
  measure: TableMeasure,
  { from, to, left }: { from: number; to: number; left: number },
  context: RenderContext,
  document: Document,
  stale?: HTMLElement,
): HTMLElement {
  const grid = getTableGrid(block, measure, { fromRow: from });
  // No cuts are given here, so `getVisibleContent` shows the cells of an inner table whole: its
  // rows are left out or painted, but not split.
  const shown = { fromRow: from, toRow: to };
  // Without `pageTop`, the first row of an inner table gets no upper line of its own accord, even
  // when the table goes on from an earlier page.
  const table = {
    block,
    measure,
    grid,
    context,
    numbers: describeNumbers(context),
    document,
    shown,
  };
  const className = `${TABLE_CLASS_NAMES.table} layout-nested-table`;
  // `position` and `top` are missing because the `update` in `createStack` sets them. With
  // `rowTops` 0, 20, 50, 90, a `hiddenHeight` of 20 and `to` 3, the height is 90 - 20 = 70.
  const element = createPaintedElement(document, "div", className, {
    width: `${measure.totalWidth}px`,
    height: `${(grid.rowTops[to] ?? 0) - grid.hiddenHeight}px`,
    left: `${left}px`,
  });
  setAttributes(element, { "data-block-id": block.id });
  applyPmPositions(element, block.pmStart, block.pmEnd);
  return paintWhole(element, createRows(table, from, to), stale);
}

interface PaintedTable {
  block: TableBlock;
  measure: TableMeasure;
  grid: TableGrid;
  context: RenderContext;
  /** What the context lets the cells show. */
  numbers: string;
  document: Document;
  shown: ShownRows;
  /** The row that begins the page, unless headings stand above it. */
  pageTop?: number;
}

/** The rows that stand on one page. */
type ShownRows = Pick<
  TableFragment,
  "fromRow" | "toRow" | "repeatedRows" | "firstRowFrom" | "lastRowTo"
>;

function createRows(table: PaintedTable, fromRow: number, toRow: number): PagePart[] {
  const { rowTops, hiddenHeight } = table.grid;
  // `index` counts within the slice, so `fromRow` is added to get the row's index in the table.
  // With `rowTops` 0, 20, 50 and a `hiddenHeight` of 20, rows 1 and 2 stand at 0 and 30.
  return rowTops
    .slice(fromRow, toRow)
    .map((top, index) => createRow(table, fromRow + index, top - hiddenHeight));
}

/** Headings that belong to an earlier page. Here they are a mere picture: readers pass them over. */
const createRepeatedRows = (table: PaintedTable, count: number): PagePart[] =>
  table.grid.rowTops.slice(0, count).map((top, index) => {
    const { source, paint } = createRow(table, index, top);
    // The extra word keeps this source apart from that of the real row. The row's `update` is not
    // passed on, so `movePositions` is not run on a copy that has lost its names.
    return { source: ["repeated", ...source], paint: () => withoutNames(paint()) };
  });

function withoutNames(painted: HTMLElement): HTMLElement {
  for (const element of [painted, ...painted.querySelectorAll("*")]) {
    // `getAttributeNames` returns an array of its own, so removing attributes inside the loop
    // skips none. Inline styles stay, and with them place, size and borders.
    for (const name of element.getAttributeNames()) {
      if (name === "class" || name.startsWith("data-")) element.removeAttribute(name);
    }
  }
  painted.style.pointerEvents = "none";
  return painted;
}

function createRow(table: PaintedTable, rowIndex: number, top: number): PagePart {
  const height = table.measure.rows[rowIndex]?.height ?? 0;
  // Only the first shown row carries frames: a cell that began higher up has no row of its own
  // here to stand in. They come before the cells, so the cells lie on top.
  const frames = rowIndex === table.shown.fromRow ? createFrames(table, rowIndex) : [];
  const cells = [...frames, ...createCells(table, rowIndex)];
  const revisionId = table.block.rows[rowIndex]?.revisionId;
  // The sources of all cells are flattened into that of the row, so a change in one cell also
  // shows in its row. `paint` then hands `stale` on to the cells, each of which has its own
  // source.
  return {
    source: [rowIndex, top, height, revisionId, ...cells.flatMap(({ source }) => source)],
    paint(stale) {
      const element = createPaintedElement(table.document, "div", TABLE_CLASS_NAMES.row, {
        position: "absolute",
        left: "0",
        top: `${top}px`,
        width: "100%",
        height: `${height}px`,
      });
      setAttributes(element, { "data-row-index": rowIndex, "data-revision-id": revisionId });
      return paintWhole(element, cells, stale);
    },
    update: movePositions,
  };
}

/** Of cells that span rows of this page and began on an earlier one, where their text stands. */
const createFrames = (table: PaintedTable, fromRow: number): PagePart[] =>
  table.block.rows.slice(0, fromRow).flatMap(({ cells }, rowIndex) =>
    cells.flatMap((cell, cellIndex) => {
      const cellMeasure = table.measure.rows[rowIndex]?.cells[cellIndex];
      // A cell in row 2 with `rowSpan` 3 covers rows 2 to 4. For `fromRow` 4 it gets a frame (5 >
      // 4), for `fromRow` 5 it does not.
      if (!cellMeasure || rowIndex + (cell.rowSpan ?? 1) <= fromRow) return [];
      const place = placeCell(table, rowIndex, cellIndex, fromRow);
      // Emptied of blocks, the cell still paints its borders and background. This object is new on
      // each call, so `source` names the original `cell` instead.
      const frame = { ...cell, blocks: [] };
      return {
        source: ["frame", cell, cellMeasure, ...Object.values(place)],
        paint: () =>
          withoutNames(renderTableCell(frame, cellMeasure, place, table.context, table.document)),
      };
    }),
  );

function createCells(table: PaintedTable, rowIndex: number): PagePart[] {
  const { block, measure, context, numbers, document, shown } = table;
  return (block.rows[rowIndex]?.cells ?? []).flatMap((cell, cellIndex) => {
    const cellMeasure = measure.rows[rowIndex]?.cells[cellIndex];
    if (!cellMeasure) return [];
    // The order matters: `placeCell` fills in the whole stretch, and the visible one must
    // overwrite it.
    const place = {
      ...placeCell(table, rowIndex, cellIndex),
      ...getVisibleContent(shown, rowIndex, cellIndex),
    };
    return {
      source: [cell, cellMeasure, ...Object.values(place), numbers],
      paint: (stale) => renderTableCell(cell, cellMeasure, place, context, document, stale),
      update: (element) => showPiece(element, cell.blocks[0] ?? {}),
    };
  });
}

/** As far as it stands on this page, which shows its rows from `topRow` on. */
function placeCell(
  { block, grid, shown, pageTop }: PaintedTable,
  rowIndex: number,
  cellIndex: number,
  topRow = rowIndex,
): CellPlace {
  const { rowTops, columnLefts, cellColumns } = grid;
  // A cell's index in its row need not be its column, as spans push later cells along; the grid
  // knows the column, and `x` follows from it.
  const columnIndex = cellColumns[rowIndex]?.[cellIndex] ?? 0;
  const { rowSpan = 1 } = block.rows[rowIndex]?.cells[cellIndex] ?? {};
  const top = rowTops[topRow] ?? 0;
  // A cell that spans rows of the next page as well ends with this one: its text must stand here.
  const endRow = Math.min(rowIndex + rowSpan, shown.toRow);
  // With `rowTops` 0, 20, 50, 90, a cell in row 1 that spans 3 rows ends at row 3 if `toRow` is 3,
  // so its height is 90 - 20 = 70. For a frame, `top` is that of the first shown row.
  const height = (rowTops[endRow] ?? top) - top;
  const lines = getOwnLines(block.rows)[rowIndex]?.[cellIndex];
  return {
    x: columnLefts[columnIndex] ?? 0,
    height,
    rowIndex,
    cellIndex,
    columnIndex,
    above: topRow === pageTop || (topRow === rowIndex && lines?.above === true),
    before: lines?.before === true,
    ...WHOLE,
  };
}

/** Of a cell's content, in pixels from its top. */
interface Stretch {
  from: number;
  /**
   * Exclusive: a line that begins exactly here belongs to the next stretch.
   */
  to: number;
}

/**
 * An infinite end needs no knowledge of the content's height; `Math.min` in `createCellContent`
 * brings it down to the real one.
 */
const WHOLE: Stretch = { from: 0, to: Number.POSITIVE_INFINITY };

function getVisibleContent(
  { fromRow, toRow, firstRowFrom, lastRowTo }: ShownRows,
  rowIndex: number,
  cellIndex: number,
): Stretch {
  // The cuts concern only the outer rows, and `toRow` is exclusive. For rows 2 to 5 with 40 in
  // `firstRowFrom` and 60 in `lastRowTo`, row 2 shows its cell from 40 on, row 3 all of it, row 4
  // up to 60. A row that is both first and last takes both cuts.
  return {
    from: (rowIndex === fromRow && firstRowFrom?.[cellIndex]) || WHOLE.from,
    to: (rowIndex === toRow - 1 && lastRowTo?.[cellIndex]) || WHOLE.to,
  };
}

/** Where a cell stands, and what of its content can be seen there. */
interface CellPlace extends Stretch, OwnLines {
  /** Pixels from the left edge of the row. */
  x: number;
  height: number;
  rowIndex: number;
  cellIndex: number;
  columnIndex: number;
}

const JUSTIFY_CONTENT = { top: "flex-start", center: "center", bottom: "flex-end" };

function renderTableCell(
  cell: FlowTableCell,
  measure: TableCellMeasure,
  place: CellPlace,
  context: RenderContext,
  document: Document,
  stale?: HTMLElement,
): HTMLElement {
  const { x, height, cellIndex, columnIndex, above, before } = place;
  const { rowSpan = 1 } = cell;
  const { top, right, bottom, left } = cell.padding ?? DEFAULT_CELL_PADDING;
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.cell, {
    position: "absolute",
    left: `${x}px`,
    top: "0",
    width: `${measure.width}px`,
    height: `${height}px`,
    overflow: "clip",
    boxSizing: "border-box",
    padding: `${top}px ${right}px ${bottom}px ${left}px`,
  });
  const { style } = element;
  // Right and bottom lines are drawn for every cell with borders, top and left ones only when
  // `above` or `before` is set, which keeps two neighbours from both drawing the line between
  // them.
  if (cell.borders) {
    if (above) style.borderTop = borderToCss(cell.borders.top);
    style.borderRight = borderToCss(cell.borders.right);
    style.borderBottom = borderToCss(cell.borders.bottom);
    if (before) style.borderLeft = borderToCss(cell.borders.left);
  }
  if (cell.background) style.backgroundColor = cell.background;
  const isWhole = place.from === WHOLE.from && place.to === WHOLE.to;
  // A cut cell is not aligned: its piece of the text begins right below the padding.
  if (cell.verticalAlign && isWhole) {
    style.display = "flex";
    style.flexDirection = "column";
    style.justifyContent = JUSTIFY_CONTENT[cell.verticalAlign];
  }
  applyPmPositions(element, cell.blocks[0]?.pmStart, cell.blocks.at(-1)?.pmEnd);
  setAttributes(element, {
    "data-cell-index": cellIndex,
    "data-column-index": columnIndex,
    "data-row-span": rowSpan > 1 ? rowSpan : undefined,
  });
  return paintWhole(element, [createCellContent(cell, measure, place, context, document)], stale);
}

/**
 * An empty border gives "1px solid #000000"; a width of 0 or the style "none" gives plain "none",
 * whatever the colour.
 */
function borderToCss({ width = 1, style = "solid", color = "#000000" }: CellBorder): string {
  return width === 0 || style === "none" ? "none" : `${width}px ${style} ${color}`;
}

function createCellContent(
  cell: FlowTableCell,
  measure: TableCellMeasure,
  visible: Stretch,
  context: RenderContext,
  document: Document,
): PagePart {
  const { left, right } = cell.padding ?? DEFAULT_CELL_PADDING;
  // A cell narrower than its padding gets 0 rather than a negative width: 10 - 8 - 8 becomes 0.
  const contentWidth = Math.max(0, measure.width - left - right);
  const { blocks: measures, blockTops: tops, contentHeight } = measure;
  return {
    source: [cell, measure, visible.from, visible.to, describeNumbers(context)],
    paint(stale) {
      // The blocks are placed absolutely, so this box needs `position` to hold them and an
      // explicit height: content of 100 seen from 40 to 60 gives 20. `flexShrink` keeps an aligned
      // cell that is too low from squeezing it.
      const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.cellContent, {
        position: "relative",
        width: `${contentWidth}px`,
        height: `${Math.min(contentHeight, visible.to) - visible.from}px`,
        flexShrink: "0",
      });
      const stack = { blocks: cell.blocks, measures, tops, contentWidth, visible };
      return paintWhole(element, createStack(stack, context, document), stale);
    },
    update: movePositions,
  };
}

/** The blocks of a cell, a header or a footer. */
export interface PaintedStack {
  blocks: readonly FlowBlock[];
  /**
   * Runs parallel to `blocks`, as does `tops`: the same index means the same block.
   */
  measures: readonly BlockMeasure[];
  /** Where the text of each block begins, in pixels from the top. */
  tops: readonly number[];
  contentWidth: number;
  visible?: Stretch;
}

/** Everything but paragraphs and tables is left out. */
export function createStack(
  { blocks, measures, tops, contentWidth, visible = WHOLE }: PaintedStack,
  context: RenderContext,
  document: Document,
): PagePart[] {
  const numbers = describeNumbers(context);
  return blocks.flatMap((block, index) => {
    const measure = measures[index];
    const part = findVisible(listEdges(measure, tops[index] ?? 0), visible);
    const paint = part && getPainter(block, measure, part, contentWidth, context, document);
    if (!paint) return [];
    // `part.top` is left out, since `update` sets it: a block that merely moved has the same
    // source as before. Which lines or rows are seen does count.
    return {
      source: [block, measure, part.from, part.to, contentWidth, numbers],
      paint,
      // `part.top` is measured from the top of the whole content, so the hidden pixels come off: a
      // first line at 45 in a stretch from 40 stands at 5.
      update(element) {
        element.style.position = "absolute";
        element.style.top = `${part.top - visible.from}px`;
        showPiece(element, block);
      },
    };
  });
}

/**
 * Block and measure must be of the same kind; otherwise the answer is null and `createStack` drops
 * the block.
 */
function getPainter(
  block: FlowBlock,
  measure: BlockMeasure | undefined,
  part: { from: number; to: number },
  contentWidth: number,
  context: RenderContext,
  document: Document,
): PagePart["paint"] | null {
  if (block.kind === "paragraph" && measure?.kind === "paragraph") {
    return (stale) => {
      const options = { document, stale };
      const lines = renderLines(block, measure, part, contentWidth, context, options);
      lines.style.width = `${contentWidth}px`;
      return lines;
    };
  }
  if (block.kind === "table" && measure?.kind === "table") {
    return (stale) => {
      const left = getTableIndent(block, measure, contentWidth);
      return renderNestedTable(block, measure, { ...part, left }, context, document, stale);
    };
  }
  return null;
}

/** Which of the lines or rows between these edges begin in the stretch, and where the first does. */
function findVisible(edges: readonly number[], { from, to }: Stretch) {
  // The last edge is where the final piece ends, not where one begins. For edges 0, 20, 40, 60 and
  // a stretch from 20 on, the pieces begin at 0, 20, 40, and the result is `from` 1, `to` 3, `top`
  // 20.
  const tops = edges.slice(0, -1);
  const first = tops.findIndex((top) => top >= from && top < to);
  if (first < 0) return null;
  // No piece begins behind the stretch when this is -1; then all up to the last one are shown.
  const end = tops.findIndex((top) => top >= to);
  return { from: first, to: end < 0 ? tops.length : end, top: tops[first] ?? 0 };
}
