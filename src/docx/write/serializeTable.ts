import type { BlockContent } from "../../model/document";
import type { Table, TableCell, TableRow } from "../../model/table";
import { NO_ORIGINAL } from "./original";
import { serializeParagraph } from "./serializeParagraph";
import {
  serializeTableCellFormatting,
  serializeTableFormatting,
  serializeTableRowFormatting,
} from "./serializeTableFormatting";
import { element } from "./xmlText";

export function serializeTable(table: Table, original = NO_ORIGINAL): string {
  const rows = table.rows.map((row) => serializeTableRow(row, original));
  return `<w:tbl>${original.inOrder("w:tblPr", propertiesOfTable(table))}${gridOfTable(table)}${rows.join("")}</w:tbl>`;
}

// The format wants both, even where there is nothing to say.
export const propertiesOfTable = ({ formatting, propertyChanges }: Table): string =>
  serializeTableFormatting(formatting, propertyChanges) || "<w:tblPr/>";
export const gridOfTable = ({ columnWidths }: Table): string =>
  serializeTableGrid(columnWidths) || "<w:tblGrid/>";

export function serializeTableGrid(columnWidths: readonly number[] = []): string {
  const columns = columnWidths.map((width) => element("w:gridCol", { "w:w": width }));
  return columns.length > 0 ? element("w:tblGrid", {}, columns.join("")) : "";
}

export function serializeTableRow(row: TableRow, original = NO_ORIGINAL): string {
  const cells = row.cells.map((cell) => serializeTableCell(cell, original));
  return `<w:tr>${original.inOrder("w:trPr", propertiesOfRow(row))}${cells.join("")}</w:tr>`;
}

export const propertiesOfRow = (row: TableRow): string =>
  serializeTableRowFormatting(row.formatting, row.propertyChanges, row.structuralChange);

export function serializeTableCell(cell: TableCell, original = NO_ORIGINAL): string {
  const content = serializeCellContent(cell.content, original);
  return `<w:tc>${original.inOrder("w:tcPr", propertiesOfCell(cell))}${content}</w:tc>`;
}

export const propertiesOfCell = (cell: TableCell): string =>
  serializeTableCellFormatting(cell.formatting, cell.propertyChanges, cell.structuralChange);

export const serializeCellContent = (
  content: readonly BlockContent[],
  original = NO_ORIGINAL,
): string =>
  content.map((block) => serializeBlockContent(block, original)).join("") + endOfCell(content);

/** The format wants a paragraph at the end of every cell, behind a table too. */
export const endOfCell = (content: readonly BlockContent[]): string =>
  content.at(-1)?.type === "paragraph" ? "" : "<w:p/>";

export function serializeBlockContent(block: BlockContent, original = NO_ORIGINAL): string {
  switch (block.type) {
    case "paragraph":
      return original.textOfBlock(block) ?? serializeParagraph(block, original);
    case "table":
      return original.textOfBlock(block) ?? serializeTable(block, original);
    default:
      return "";
  }
}
