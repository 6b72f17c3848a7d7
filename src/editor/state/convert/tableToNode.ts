import type { Node } from "prosemirror-model";
import { definedFields } from "../../../model/definedFields";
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
import { convertModelParagraph, inheritedFormatting } from "./paragraphToNode";
import type { StyleResolver } from "./styleResolver";

/** What the cells need to know of the table around them. */
type TableContext = Readonly<{
  resolver: StyleResolver | undefined;
  formats: ConditionalFormats;
  look: TableLook;
  /** The table's own, else those of its style. */
  borders: TableBorders | undefined;
  cellMargins: SideMargins | undefined;
  /** The table grid in twips; absent when the table has none. */
  columnWidths: readonly number[] | undefined;
  columnCount: number;
  rowCount: number;
  rowSpans: RowSpans;
}>;

export function convertModelTable(table: Table, resolver: StyleResolver | undefined): Node {
  const { formatting, columnWidths, rows } = table;
  const styleId = formatting?.styleId;
  const style = styleId ? resolver?.getStyle(styleId)?.tblPr : undefined;
  const look = formatting?.look ?? {};
  const cellMargins = marginValues(formatting?.cellMargins ?? style?.cellMargins);
  const context: TableContext = {
    resolver,
    formats: conditionalFormatsOf(resolver, styleId),
    look,
    borders: formatting?.borders ?? style?.borders,
    cellMargins,
    columnWidths,
    columnCount: columnWidths?.length ?? sum(rows[0]?.cells.map(gridSpan) ?? []),
    rowCount: rows.length,
    rowSpans: calculateRowSpans(table),
  };
  let bandedRows = 0;
  const rowNodes = rows.flatMap((row, rowIndex) => {
    const isBanded =
      !look.noHBand &&
      !(look.firstRow && rowIndex === 0) &&
      !(look.lastRow && rowIndex === rows.length - 1);
    const band = isBanded ? HORIZONTAL_BANDS[bandedRows++ % 2] : undefined;
    return convertModelTableRow(row, rowIndex, band, context) ?? [];
  });
  return schema.nodes.table.create(
    {
      styleId,
      width: formatting?.width?.value,
      widthType: formatting?.width?.type,
      justification: formatting?.justification,
      columnWidths,
      floating: formatting?.floating,
      cellMargins,
      look: formatting?.look,
      _originalFormatting: formatting,
      _origins: [{}],
    },
    rowNodes.length > 0 ? rowNodes : emptyRow(),
  );
}

const HORIZONTAL_BANDS = ["band1Horz", "band2Horz"] as const;
const VERTICAL_BANDS = ["band1Vert", "band2Vert"] as const;

/** Stands for a table without cells, since the editing document has no such table. */
const emptyRow = () =>
  schema.nodes.tableRow.create(null, schema.nodes.tableCell.createAndFill() ?? undefined);

/** Null for a row whose cells all belong to cells that begin above it. */
function convertModelTableRow(
  row: TableRow,
  rowIndex: number,
  band: TableRegion | undefined,
  context: TableContext,
): Node | null {
  const { formatting } = row;
  const isHeaderRow = rowIndex === 0 && (context.look.firstRow ?? false);
  const cells: Node[] = [];
  let column = 0;
  for (const [index, cell] of row.cells.entries()) {
    const rowSpan = context.rowSpans[rowIndex]?.[index]?.rows;
    if (rowSpan) {
      const place = { row: rowIndex, column, rowSpan, isHeaderRow };
      const parts = partsOfCell(cell, row, place, band, context);
      cells.push(
        convertModelTableCell(cell, place, combineFormats(context.formats, parts), context),
      );
    }
    column += gridSpan(cell);
  }
  if (cells.length === 0) return null;
  const attrs = {
    height: formatting?.height?.value,
    heightRule: formatting?.heightRule,
    isHeader: isHeaderRow || formatting?.header,
    _originalFormatting: formatting,
    _origins: [{}],
  };
  return rememberRow(schema.nodes.tableRow.create(attrs, cells), row);
}

/** Where a cell stands; `column` counts in the table grid. */
type CellPlace = Readonly<{ row: number; column: number; rowSpan: number; isHeaderRow: boolean }>;

const gridSpan = (cell: TableCell) => cell.formatting?.gridSpan ?? 1;

const isFirstColumn = (place: CellPlace) => place.column === 0;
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
  const isOn = (role: "firstRow" | "lastRow" | "firstColumn" | "lastColumn") =>
    look[role] || ofRow[role] || ofCell[role];

  const inFirstRow = ofCell.firstRow || ofRow.firstRow || place.row === 0;
  const inLastRow = ofCell.lastRow || ofRow.lastRow || place.row === rowCount - 1;
  const inFirstColumn = ofCell.firstColumn || isFirstColumn(place);
  const inLastColumn = ofCell.lastColumn || isLastColumn(cell, place, context);
  const firstRow = inFirstRow && isOn("firstRow");
  const lastRow = inLastRow && isOn("lastRow");
  const firstColumn = inFirstColumn && isOn("firstColumn");
  const lastColumn = inLastColumn && isOn("lastColumn");

  const bandIndex = place.column - (look.firstColumn ? 1 : 0);
  const isBanded =
    !look.noVBand &&
    bandIndex >= 0 &&
    !(inFirstColumn && look.firstColumn) &&
    !(inLastColumn && look.lastColumn);
  const columnBand = isBanded ? VERTICAL_BANDS[bandIndex % 2] : undefined;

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

const horizontalBand = (flags: ConditionalFormatStyle): TableRegion | undefined =>
  flags.oddHBand ? "band1Horz" : flags.evenHBand ? "band2Horz" : undefined;
const verticalBand = (flags: ConditionalFormatStyle): TableRegion | undefined =>
  flags.oddVBand ? "band1Vert" : flags.evenVBand ? "band2Vert" : undefined;

function convertModelTableCell(
  cell: TableCell,
  place: CellPlace,
  conditional: ConditionalCellFormat | undefined,
  context: TableContext,
): Node {
  const { formatting } = cell;
  // Own shading without a colour takes away that of the style.
  const shading = formatting?.shading ?? conditional?.tcPr?.shading;
  const margins = mergeFields(conditional?.tcPr?.margins, formatting?.margins);
  const type = place.isHeaderRow ? schema.nodes.tableHeader : schema.nodes.tableCell;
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
  if (own?.type === "pct") return { width: own.value / PERCENT_UNITS, widthType: "pct" };
  if (own) return { width: own.value, widthType: own.type };
  const total = sum(columnWidths ?? []);
  if (!columnWidths || total <= 0) return undefined;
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
  return definedFields<CellBorders>({
    top: place.row === 0 ? borders?.top : borders?.insideH,
    bottom: place.row === rowCount - 1 ? borders?.bottom : borders?.insideH,
    left: isFirstColumn(place) ? borders?.left : borders?.insideV,
    right: isLastColumn(cell, place, context) ? borders?.right : borders?.insideV,
    ...conditional?.borders,
    ...own,
  });
}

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
