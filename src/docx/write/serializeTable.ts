import type { BlockContent } from "../../model/document";
import type { Table, TableCell, TableRow } from "../../model/table";
import { NO_ORIGINAL, type Original } from "./original";
import { serializeParagraph } from "./serializeParagraph";
import {
  serializeTableCellFormatting,
  serializeTableFormatting,
  serializeTableRowFormatting,
} from "./serializeTableFormatting";
import { element } from "./xmlText";

export function serializeTable(table: Table, original = NO_ORIGINAL): string {
  const rows = table.rows.map((row) => serializeTableRow(row, original));
  return `<w:tbl>${tableProperties(table, original)}${tableGrid(table, original)}${rows.join("")}</w:tbl>`;
}

/** The format wants both, even where there is nothing to say. */
export const tableProperties = (table: Table, original: Original): string =>
  original.keep(table, "w:tblPr", ({ formatting, propertyChanges }) =>
    serializeTableFormatting(formatting, propertyChanges),
  ) || "<w:tblPr/>";
export const tableGrid = (table: Table, original: Original): string =>
  original.keep(table, "w:tblGrid", ({ columnWidths }) => serializeTableGrid(columnWidths)) ||
  "<w:tblGrid/>";

export function serializeTableGrid(columnWidths: readonly number[] = []): string {
  const columns = columnWidths.map((width) => element("w:gridCol", { "w:w": width }));
  return columns.length > 0 ? element("w:tblGrid", {}, columns.join("")) : "";
}

export function serializeTableRow(row: TableRow, original = NO_ORIGINAL): string {
  const cells = row.cells.map((cell) => serializeTableCell(cell, original));
  return `<w:tr>${rowProperties(row, original)}${cells.join("")}</w:tr>`;
}

export const rowProperties = (row: TableRow, original: Original): string =>
  original.keep(row, "w:trPr", ({ formatting, propertyChanges, structuralChange }) =>
    serializeTableRowFormatting(formatting, propertyChanges, structuralChange),
  );

export function serializeTableCell(cell: TableCell, original = NO_ORIGINAL): string {
  const content = serializeCellContent(cell.content, original);
  return `<w:tc>${cellProperties(cell, original)}${content}</w:tc>`;
}

export const cellProperties = (cell: TableCell, original: Original): string =>
  original.keep(cell, "w:tcPr", ({ formatting, propertyChanges, structuralChange }) =>
    serializeTableCellFormatting(formatting, propertyChanges, structuralChange),
  );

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
