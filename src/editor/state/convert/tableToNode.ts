/*
 * Builds the table, row and cell nodes of the editing document from a model table. What depends on
 * the whole table is gathered once in a context; each row then places its cells in the grid, and
 * each placed cell is converted with the parts of the table style that apply to it. Cells that
 * continue a merge from above get no node, and a row left without cells is dropped. A table inside
 * a cell goes through the same path with a context of its own. The nodes carry their model
 * formatting in `_originalFormatting`, which tableFormatting.ts reads on the way back.
 */
import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
import type { TextFormatting } from "../../../model/formatting";
import { mergeFields } from "../../../model/mergeFormatting";
import { sum } from "../../../model/sum";
import type {
  CellMargins,
  ConditionalFormatStyle,
  Table,
  TableBorders,
  TableCell,
  TableCellFormatting,
  TableLook,
  TableMeasurement,
  TableRow,
} from "../../../model/table";
import type { CellBorders, SideMargins, TableCellAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { rememberBlocks, rememberCell, rememberRow } from "./blockOrigins";
import {
  type ConditionalCellFormat,
  type ConditionalFormats,
  combineFormats,
  conditionalFormatsOf,
  type TableRegion,
} from "./conditionalFormats";
import { calculateRowSpans, type RowSpans } from "./mergedCells";
import { markChangeOfPart } from "./openChanges";
import { convertModelParagraph, inheritedFormatting } from "./paragraphToNode";
import type { StyleResolver } from "./styleResolver";

/** What the cells need to know of the table around them. */
type TableContext = Readonly<{
  resolver: StyleResolver | undefined;
  formats: ConditionalFormats;
  /**
   * An empty record when the table has none, so that each flag reads as off.
   */
  look: TableLook;
  /** The table's own, else those of its style. */
  borders: TableBorders | undefined;
  cellMargins: SideMargins | undefined;
  /** The table grid in twips; absent when the table has none. */
  columnWidths: readonly number[] | undefined;
  /**
   * The length of the grid, else the spans of the first row added up: cells spanning 2 and 1 make
   * 3.
   */
  columnCount: number;
  /**
   * Counts the rows of the model, including those that get no node.
   */
  rowCount: number;
  /**
   * Looked up by row and by the cell's index within the row, not by its grid column.
   */
  rowSpans: RowSpans;
}>;

export function convertModelTable(table: Table, resolver: StyleResolver | undefined): Node {
  const { formatting, columnWidths, rows } = table;
  const context = contextOf(table, resolver);
  // The index is that of the model row even after a dropped one, as the bands and the test for the
  // last row count model rows.
  const rowNodes = rows.flatMap((row, index) => convertModelTableRow(row, index, context) ?? []);
  return schema.nodes.table.create(
    {
      styleId: formatting?.styleId,
      width: formatting?.width?.value,
      widthType: formatting?.width?.type,
      justification: formatting?.justification,
      columnWidths,
      floating: formatting?.floating,
      cellMargins: context.cellMargins,
      look: formatting?.look,
      _originalFormatting: formatting,
      _origins: [{}],
    },
    rowNodes.length > 0 ? rowNodes : emptyRow(),
  );
}

/** What a table's style gives to the text of its cells, row by row, but for those that only go on below. */
export function textFormatsOf(
  table: Table,
  resolver: StyleResolver | undefined,
): (TextFormatting | undefined)[][] {
  const context = contextOf(table, resolver);
  // A row whose cells all continue from above stays here as an empty list, although it has no
  // node.
  return table.rows.map((row, index) =>
    placeCells(row, index, context).map(({ conditional }) => conditional?.rPr),
  );
}

/**
 * Borders and margins of the table replace those of its style as a whole; sides are not mixed at
 * this step.
 */
function contextOf(table: Table, resolver: StyleResolver | undefined): TableContext {
  const { formatting, columnWidths, rows } = table;
  const styleId = formatting?.styleId;
  const style = styleId ? resolver?.getStyle(styleId)?.tblPr : undefined;
  return {
    resolver,
    formats: conditionalFormatsOf(resolver, styleId),
    look: formatting?.look ?? {},
    borders: formatting?.borders ?? style?.borders,
    cellMargins: marginValues(formatting?.cellMargins ?? style?.cellMargins),
    columnWidths,
    columnCount: columnWidths?.length ?? sum(rows[0]?.cells.map(gridSpan) ?? []),
    rowCount: rows.length,
    rowSpans: calculateRowSpans(table),
  };
}

const HORIZONTAL_BANDS = ["band1Horz", "band2Horz"] as const;
const VERTICAL_BANDS = ["band1Vert", "band2Vert"] as const;

/** Stands for a table without cells, since the editing document has no such table. */
const emptyRow = () =>
  schema.nodes.tableRow.create(null, schema.nodes.tableCell.createAndFill() ?? undefined);

/** Null for a row whose cells all belong to cells that begin above it. */
function convertModelTableRow(row: TableRow, index: number, context: TableContext): Node | null {
  const { formatting } = row;
  const cells = placeCells(row, index, context).map((placed) =>
    convertModelTableCell(placed, context),
  );
  if (cells.length === 0) return null;
  // A first row under `look.firstRow` is marked as a header even if its formatting does not say
  // so. On the way back the comparison with the loaded attributes keeps this mark out of the
  // formatting.
  const attrs = {
    height: formatting?.height?.value,
    heightRule: formatting?.heightRule,
    isHeader: isHeaderRow(index, context) || formatting?.header,
    markChange: markChangeOfPart(row),
    _originalFormatting: formatting,
    _origins: [{}],
  };
  return rememberRow(schema.nodes.tableRow.create(attrs, cells), row);
}

const isHeaderRow = (index: number, { look }: TableContext) => index === 0 && !!look.firstRow;

/** A cell with what the table's style gives it there. */
type PlacedCell = Readonly<{
  cell: TableCell;
  place: CellPlace;
  conditional: ConditionalCellFormat | undefined;
}>;

/** The cells that begin in a row. */
function placeCells(row: TableRow, rowIndex: number, context: TableContext): PlacedCell[] {
  const { formats, look, rowCount, rowSpans } = context;
  // A first or last row that the look sets apart has no band of its own.
  const isBanded =
    !look.noHBand &&
    !(look.firstRow && rowIndex === 0) &&
    !(look.lastRow && rowIndex === rowCount - 1);
  // Counting starts below a first row that is set apart: with it, row 1 gives (1 - 1) % 2 = 0 and
  // so band1Horz; without it, row 1 is band2Horz.
  const band = isBanded ? HORIZONTAL_BANDS[(rowIndex - (look.firstRow ? 1 : 0)) % 2] : undefined;
  let column = 0;
  return row.cells.flatMap((cell, index) => {
    const rowSpan = rowSpans[rowIndex]?.[index]?.rows;
    const place = { row: rowIndex, column, rowSpan: rowSpan ?? 0 };
    // Has to come before the return for continuing cells: they get no node but still take up grid
    // columns, and the cells after them would otherwise stand too far left.
    column += gridSpan(cell);
    if (!rowSpan) return [];
    const parts = partsOfCell(cell, row, place, band, context);
    return { cell, place, conditional: combineFormats(formats, parts) };
  });
}

/** Where a cell stands; `column` counts in the table grid. */
type CellPlace = Readonly<{ row: number; column: number; rowSpan: number }>;

const gridSpan = (cell: TableCell) => cell.formatting?.gridSpan ?? 1;

const isFirstColumn = (place: CellPlace) => place.column === 0;
/**
 * The right edge has to meet the end of the grid: column 1 with a span of 2 is last among 3
 * columns. In a row that stops short no cell is last by its place.
 */
const isLastColumn = (cell: TableCell, place: CellPlace, { columnCount }: TableContext) =>
  place.column + gridSpan(cell) === columnCount;

/** The parts of the table style that the cell shows. What row and cell say of themselves goes first. */
function partsOfCell(
  cell: TableCell,
  row: TableRow,
  place: CellPlace,
  rowBand: TableRegion | undefined,
  context: TableContext,
): ReadonlySet<TableRegion> {
  const { look, rowCount } = context;
  const ofRow = row.formatting?.conditionalFormat ?? {};
  const ofCell = cell.formatting?.conditionalFormat ?? {};
  // Any of the three can switch a part on. The cell must also lie in that part, by its place or by
  // a flag, so a cell further down that is flagged `firstRow` itself gets the look of the first
  // row.
  const isOn = (role: "firstRow" | "lastRow" | "firstColumn" | "lastColumn") =>
    look[role] || ofRow[role] || ofCell[role];

  const inFirstRow = ofCell.firstRow || ofRow.firstRow || place.row === 0;
  const inLastRow = ofCell.lastRow || ofRow.lastRow || place.row === rowCount - 1;
  // Unlike for rows, the flags of the row are not asked here: they can switch the column part on,
  // but don't put a cell into it.
  const inFirstColumn = ofCell.firstColumn || isFirstColumn(place);
  const inLastColumn = ofCell.lastColumn || isLastColumn(cell, place, context);
  const firstRow = inFirstRow && isOn("firstRow");
  const lastRow = inLastRow && isOn("lastRow");
  const firstColumn = inFirstColumn && isOn("firstColumn");
  const lastColumn = inLastColumn && isOn("lastColumn");

  // With a first column set apart, column 1 has index 0 and starts with band1Vert. Column 0 then
  // gets -1, which the check below keeps away from the remainder.
  const bandIndex = place.column - (look.firstColumn ? 1 : 0);
  const isBanded =
    !look.noVBand &&
    bandIndex >= 0 &&
    !(inFirstColumn && look.firstColumn) &&
    !(inLastColumn && look.lastColumn);
  const columnBand = isBanded ? VERTICAL_BANDS[bandIndex % 2] : undefined;

  // Runs from the whole table to the corners, and the Set keeps that order. In tables.test.ts the
  // later part wins where two give a fill: "v1" over "h1", "nw" over "row" and "col".
  const parts: [TableRegion | undefined, unknown][] = [
    ["wholeTable", true],
    [horizontalBand(ofCell) ?? horizontalBand(ofRow) ?? rowBand, true],
    [verticalBand(ofCell) ?? columnBand, true],
    ["firstRow", firstRow],
    ["lastRow", lastRow],
    ["firstCol", firstColumn],
    ["lastCol", lastColumn],
    ["nwCell", firstRow && firstColumn],
    ["neCell", firstRow && lastColumn],
    ["swCell", lastRow && firstColumn],
    ["seCell", lastRow && lastColumn],
  ];
  return new Set(parts.flatMap(([part, applies]) => (part && applies ? part : [])));
}

/**
 * Odd goes with band1, as index 0 does in HORIZONTAL_BANDS, and it wins if both flags are set.
 */
const horizontalBand = (flags: ConditionalFormatStyle): TableRegion | undefined =>
  flags.oddHBand ? "band1Horz" : flags.evenHBand ? "band2Horz" : undefined;
const verticalBand = (flags: ConditionalFormatStyle): TableRegion | undefined =>
  flags.oddVBand ? "band1Vert" : flags.evenVBand ? "band2Vert" : undefined;

function convertModelTableCell(
  { cell, place, conditional }: PlacedCell,
  context: TableContext,
): Node {
  const { formatting } = cell;
  // Own shading without a colour takes away that of the style.
  const shading = formatting?.shading ?? conditional?.tcPr?.shading;
  // First of two layers: the cell's margins over those of the style's parts. The result is then
  // laid over the margins of the table, so a cell that sets only its left margin keeps the table's
  // right one.
  const margins = mergeFields(conditional?.tcPr?.margins, formatting?.margins);
  // Depends on the look alone. Cells of a row that is a header only by its own formatting are
  // ordinary cells.
  const type = isHeaderRow(place.row, context) ? schema.nodes.tableHeader : schema.nodes.tableCell;
  const node = type.create(
    {
      colspan: gridSpan(cell),
      rowspan: place.rowSpan,
      ...cellWidth(cell, place, context),
      verticalAlign: formatting?.verticalAlign,
      backgroundColor: shading?.fill?.rgb,
      borders: cellBorders(cell, place, conditional?.tcPr, context),
      margins: mergeFields(context.cellMargins, marginValues(margins)),
      textDirection: formatting?.textDirection,
      noWrap: formatting?.noWrap,
      markChange: markChangeOfPart(cell),
      _originalFormatting: formatting,
      _origins: [{}],
    },
    convertCellContent(cell, conditional, context.resolver),
  );
  return rememberCell(node, cell);
}

const convertCellContent = (
  { content }: TableCell,
  conditional: ConditionalCellFormat | undefined,
  resolver: StyleResolver | undefined,
) => {
  // A nested table gets the resolver but not the text formatting that the style gives this cell;
  // paragraphs get both.
  const nodes = rememberBlocks(
    content.map((block) =>
      block.type === "table"
        ? { block, nodes: [convertModelTable(block, resolver)] }
        : {
            block,
            nodes: [convertModelParagraph(block, resolver, conditional?.rPr)],
            inherited: inheritedFormatting(block, resolver, conditional?.rPr),
          },
    ),
  );
  return nodes.length > 0 ? nodes : schema.nodes.paragraph.create();
};

/** Of the file's own width a percentage counts in fiftieths, on the node in whole percent. */
export const PERCENT_UNITS = 50;

/** The cell's own width, else its share of the table grid. */
function cellWidth(
  cell: TableCell,
  { column }: CellPlace,
  { columnWidths }: TableContext,
): Pick<TableCellAttrs, "width" | "widthType"> | undefined {
  const own = cell.formatting?.width;
  // The stored value 2500 is shown as 50 percent; cellWidth in tableFormatting.ts multiplies it
  // back.
  if (own?.type === "pct") return { width: own.value / PERCENT_UNITS, widthType: "pct" };
  if (own) return { width: own.value, widthType: own.type };
  const total = sum(columnWidths ?? []);
  // A grid whose widths add up to nothing would lead to a division by zero, so the cell stays
  // without a width.
  if (!columnWidths || total <= 0) return undefined;
  // On a grid of 2000, 3000 and 5000 a cell that spans the first two covers 5000 of 10000, which
  // is 50 percent.
  const covered = sum(columnWidths.slice(column, column + gridSpan(cell)));
  return { width: Math.round((covered / total) * 100), widthType: "pct" };
}

/** The table's borders by the cell's place, under those of the table style and of the cell. */
function cellBorders(
  cell: TableCell,
  place: CellPlace,
  conditional: TableCellFormatting | undefined,
  context: TableContext,
): CellBorders | undefined {
  const { borders, rowCount } = context;
  const own = cell.formatting?.borders;
  if (!borders && !conditional?.borders && !own) return undefined;
  // Later spreads win side by side: a cell that names only `bottom` keeps the other sides from the
  // style or the table. In the middle one of three rows both top and bottom start as `insideH`.
  return definedFields<CellBorders>({
    top: place.row === 0 ? borders?.top : borders?.insideH,
    bottom: place.row === rowCount - 1 ? borders?.bottom : borders?.insideH,
    left: isFirstColumn(place) ? borders?.left : borders?.insideV,
    right: isLastColumn(cell, place, context) ? borders?.right : borders?.insideV,
    ...conditional?.borders,
    ...own,
  });
}

/**
 * Drops the units, since the node holds margins as plain numbers.
 */
function marginValues(margins: CellMargins | undefined): SideMargins | undefined {
  if (!margins) return undefined;
  const value = (side: TableMeasurement | undefined) => side?.value;
  return definedFields<SideMargins>({
    top: value(margins.top),
    bottom: value(margins.bottom),
    left: value(margins.left),
    right: value(margins.right),
  });
}
