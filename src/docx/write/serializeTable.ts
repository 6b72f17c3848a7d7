/*
 * Writes tables, rows and cells by recursion. serializeTable puts the properties of a part first,
 * then its own parts, each through serializeBlockContent, which comes back here for whatever is
 * not a paragraph; so a table inside a cell needs no special case. `original` is handed down
 * unchanged to every level.
 */
import type { BlockContent } from "../../model/document";
import { partsOf, type TablePart } from "../../model/table";
import { NO_ORIGINAL } from "./original";
import { serializeParagraph } from "./serializeParagraph";
import {
  serializeTableCellFormatting,
  serializeTableFormatting,
  serializeTableRowFormatting,
} from "./serializeTableFormatting";
import { element } from "./xmlText";

export const serializeBlockContent = (
  record: BlockContent | TablePart,
  original = NO_ORIGINAL,
): string =>
  record.type === "paragraph"
    ? serializeParagraph(record, original)
    : serializeTable(record, original);

/** A table, or one of its rows or cells. */
export function serializeTable(part: TablePart, original = NO_ORIGINAL): string {
  // The keys are element names without their prefix, and their order is the order of the output:
  // `tblPr` before `tblGrid`.
  const properties = Object.entries(propertiesOfTable(part)).map(([name, text]) =>
    original.inOrder(`w:${name}`, text),
  );
  const parts = partsOf(part).map((one) => serializeBlockContent(one, original));
  return tableAround(part, [...properties, ...parts, endOfCell(part)].join(""));
}

/** The elements before the parts of a table, row or cell. */
export function propertiesOfTable(part: TablePart): Readonly<Record<string, string>> {
  switch (part.type) {
    case "table":
      // The format wants both, even where there is nothing to say.
      return {
        tblPr: serializeTableFormatting(part.formatting, part.propertyChanges) || "<w:tblPr/>",
        tblGrid: serializeTableGrid(part.columnWidths) || "<w:tblGrid/>",
      };
    case "tableRow":
      return {
        trPr: serializeTableRowFormatting(
          part.formatting,
          part.propertyChanges,
          part.structuralChange,
          part.laterDeletion,
        ),
      };
    case "tableCell":
      return {
        tcPr: serializeTableCellFormatting(
          part.formatting,
          part.propertyChanges,
          part.structuralChange,
        ),
      };
  }
}

/**
 * Widths of `[5]` give one `w:gridCol` with `w:w="5"`. An empty or lacking list gives empty text,
 * for which propertiesOfTable puts in an empty grid.
 */
export function serializeTableGrid(columnWidths: readonly number[] = []): string {
  const columns = columnWidths.map((width) => element("w:gridCol", { "w:w": width }));
  return columns.length > 0 ? element("w:tblGrid", {}, columns.join("")) : "";
}

/**
 * The keys are the `type` values of the model, so tableAround can look up its tag directly.
 */
const TAGS = { table: "w:tbl", tableRow: "w:tr", tableCell: "w:tc" } as const;

export const tableAround = ({ type }: TablePart, content: string): string =>
  `<${TAGS[type]}>${content}</${TAGS[type]}>`;

/** The format wants a paragraph at the end of every cell, behind a table too. */
export const endOfCell = (part: TablePart): string =>
  part.type === "tableCell" && part.content.at(-1)?.type !== "paragraph" ? "<w:p/>" : "";
