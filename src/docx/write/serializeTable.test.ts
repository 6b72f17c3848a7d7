/*
 * Compares the XML of tables, rows and cells with whole strings, so the order of elements and each
 * attribute left out count as well. The first set wraps part of a cell in a full one before
 * writing it; the second pairs finished texts with what is expected, and so calls the serializers
 * while the cases are being collected.
 */
import { expect, test } from "vitest";
import type { Paragraph } from "../../model/paragraph";
import type { Table, TableCell } from "../../model/table";
import { serializeTable } from "./serializeTable";
import { serializeTableFormatting, serializeTableRowFormatting } from "./serializeTableFormatting";

const paragraph: Paragraph = { type: "paragraph", content: [] };
const table: Table = { type: "table", rows: [] };
/**
 * The `rsid` is expected in `w:tblPrChange` but not in `w:cellIns`, which is written without it.
 */
const info = { id: 3, author: "A", rsid: "1" };

test.each<[what: string, cell: Partial<TableCell>, xml: string]>([
  ["no content", { content: [] }, "<w:p/>"],
  [
    "a table at its end",
    { content: [paragraph, table] },
    "<w:p></w:p><w:tbl><w:tblPr/><w:tblGrid/></w:tbl><w:p/>",
  ],
  [
    "no line where the table has one",
    { formatting: { gridSpan: 1, vMerge: "continue", borders: { top: { style: "none" } } } },
    '<w:tcPr><w:vMerge/><w:tcBorders><w:top w:val="nil"/></w:tcBorders></w:tcPr><w:p></w:p>',
  ],
  [
    "a tracked insertion",
    { structuralChange: { type: "tableCellInsertion", info } },
    '<w:tcPr><w:cellIns w:id="3" w:author="A"/></w:tcPr><w:p></w:p>',
  ],
])("a cell with %s", (_what, cell, xml) => {
  // A case with its own `content` replaces this paragraph. One from the model is written as
  // `<w:p></w:p>`, one that endOfCell adds as `<w:p/>`, so the expected texts tell them apart.
  const content = [paragraph];
  expect(serializeTable({ type: "tableCell", content, ...cell })).toBe(`<w:tc>${xml}</w:tc>`);
});

test.each([
  [
    serializeTable({ ...table, columnWidths: [5], rows: [{ type: "tableRow", cells: [] }] }),
    '<w:tbl><w:tblPr/><w:tblGrid><w:gridCol w:w="5"/></w:tblGrid><w:tr></w:tr></w:tbl>',
  ],
  [
    serializeTableFormatting(
      {
        styleId: "&",
        floating: { tblpX: 0 },
        look: { firstRow: true },
        borders: { top: { style: "nil" } },
      },
      [{ type: "tablePropertyChange", info }],
    ),
    '<w:tblPr><w:tblStyle w:val="&amp;"/><w:tblpPr w:tblpX="0"/><w:tblBorders><w:top w:val="nil"/></w:tblBorders><w:tblLook w:firstRow="1"/><w:tblPrChange w:id="3" w:author="A" w:rsid="1"><w:tblPr/></w:tblPrChange></w:tblPr>',
  ],
  [
    serializeTableRowFormatting({ height: { value: 0, type: "dxa" }, header: false }),
    '<w:trPr><w:trHeight w:val="0"/></w:trPr>',
  ],
  [serializeTableRowFormatting({ heightRule: "exact" }), ""],
])("%s", (xml, expected) => expect(xml).toBe(expected));
