import type { TableCellMeasure, TableMeasure } from "./blockMeasure";
import type { TableFragment } from "./documentLayout";
import type { CellBorder, FlowTableCell, TableBlock } from "./flowBlock";
import { DEFAULT_CELL_PADDING_X, DEFAULT_CELL_PADDING_Y } from "./flowTable";
import {
  applyFragmentAttributes,
  applyPmPositions,
  createPaintedElement,
  type RenderContext,
  setAttributes,
  TABLE_CLASS_NAMES,
} from "./paintedPage";
import { renderWholeParagraph } from "./paragraphPainting";
import { getTableGrid, type TableGrid } from "./tableGrid";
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
  const { fromRow, toRow, width, height } = fragment;
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.table, {
    position: "absolute",
    width: `${width}px`,
    height: `${height}px`,
    overflow: "hidden",
  });
  applyFragmentAttributes(element, fragment);

  const table = { block, measure, grid: getTableGrid(block, measure), context, document };
  // The first element with a row's index must be the row itself, so its handles stand behind it.
  element.append(
    ...renderColumnHandles(fragment, table.grid, document),
    ...renderTableRows(table, fromRow, toRow),
    ...renderRowHandles(fragment, table.grid, document),
  );
  return element;
}

/** A table in a cell stands there whole and cannot be resized. */
export function renderNestedTable(
  block: TableBlock,
  measure: TableMeasure,
  context: RenderContext,
  document: Document,
): HTMLDivElement {
  const { justification } = block;
  const table = { block, measure, grid: getTableGrid(block, measure), context, document };
  const className = `${TABLE_CLASS_NAMES.table} layout-nested-table`;
  const element = createPaintedElement(document, "div", className, {
    position: "relative",
    display: "block",
    width: `${measure.totalWidth}px`,
    height: `${table.grid.rowTops.at(-1)}px`,
    marginLeft: justification === "center" || justification === "right" ? "auto" : "",
    marginRight: justification === "center" ? "auto" : "",
  });
  setAttributes(element, { "data-block-id": block.id });
  applyPmPositions(element, block.pmStart, block.pmEnd);
  element.append(...renderTableRows(table, 0, block.rows.length));
  return element;
}

interface PaintedTable {
  block: TableBlock;
  measure: TableMeasure;
  grid: TableGrid;
  context: RenderContext;
  document: Document;
}

function renderTableRows(table: PaintedTable, fromRow: number, toRow: number): HTMLDivElement[] {
  const { rowTops } = table.grid;
  const rows: HTMLDivElement[] = [];
  for (let rowIndex = fromRow; rowIndex < toRow; rowIndex++) {
    rows.push(renderTableRow(table, rowIndex, (rowTops[rowIndex] ?? 0) - (rowTops[fromRow] ?? 0)));
  }
  return rows;
}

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
    if (!cellMeasure) continue;
    const { rowSpan = 1 } = cell;
    // A cell that goes on to the next page is painted whole here, and cut off by its table.
    const bottom = rowTops[rowIndex + rowSpan] ?? rowTops.at(-1) ?? 0;
    const place = { x: columnLefts[columnIndex] ?? 0, height: bottom - rowTop };
    const borderFlags = { isFirstRow: rowIndex === 0, isFirstCol: columnIndex === 0 };
    const painted = renderTableCell(cell, cellMeasure, place, borderFlags, context, document);
    setAttributes(painted, {
      "data-cell-index": cellIndex,
      "data-column-index": columnIndex,
      "data-row-span": rowSpan > 1 ? rowSpan : undefined,
    });
    element.append(painted);
  }
  return element;
}

const JUSTIFY_CONTENT = { top: "flex-start", center: "center", bottom: "flex-end" };

function renderTableCell(
  cell: FlowTableCell,
  measure: TableCellMeasure,
  { x, height }: { x: number; height: number },
  { isFirstRow, isFirstCol }: { isFirstRow: boolean; isFirstCol: boolean },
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
  if (cell.verticalAlign) {
    style.display = "flex";
    style.flexDirection = "column";
    style.justifyContent = JUSTIFY_CONTENT[cell.verticalAlign];
  }
  applyPmPositions(element, cell.blocks[0]?.pmStart, cell.blocks.at(-1)?.pmEnd);
  element.append(renderCellContent(cell, measure, context, document));
  return element;
}

function borderToCss({ width = 1, style = "solid", color = "#000000" }: CellBorder): string {
  return width === 0 || style === "none" ? "none" : `${width}px ${style} ${color}`;
}

/** The cell's paragraphs and tables, one below the other. */
function renderCellContent(
  cell: FlowTableCell,
  measure: TableCellMeasure,
  context: RenderContext,
  document: Document,
): HTMLDivElement {
  const { left, right } = cell.padding ?? DEFAULT_CELL_PADDING;
  const width = Math.max(0, measure.width - left - right);
  const element = createPaintedElement(document, "div", TABLE_CLASS_NAMES.cellContent, {
    position: "relative",
    width: `${width}px`,
  });
  for (const [index, block] of cell.blocks.entries()) {
    const blockMeasure = measure.blocks[index];
    if (block.kind === "paragraph" && blockMeasure?.kind === "paragraph") {
      element.append(renderWholeParagraph(block, blockMeasure, width, context, document));
    } else if (block.kind === "table" && blockMeasure?.kind === "table") {
      element.append(renderNestedTable(block, blockMeasure, context, document));
    }
  }
  return element;
}
