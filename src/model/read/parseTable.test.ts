import { expect, test } from "vitest";
import type { Paragraph } from "../paragraph";
import { parseTable } from "./parseTable";
import { getTextContent, parseXmlDocument, type XmlElement } from "./xml";

const empty: Paragraph = { type: "paragraph", content: [] };
/**
 * The text goes into paraId, which shows which cell each paragraph came from. A cell without text
 * gives no blocks, so that parseTable has to supply the empty paragraph.
 */
const textOf = (container: XmlElement): Paragraph[] => {
  const text = getTextContent(container).trim();
  return text ? [{ ...empty, paraId: text }] : [];
};

function parse(xml: string) {
  const tbl = parseXmlDocument(`<w:tbl>${xml}</w:tbl>`);
  if (!tbl) throw new Error("The table does not parse.");
  return parseTable(tbl, textOf);
}

test("rows and cells are found inside content controls and custom XML, in order", () => {
  const cell = (text: string) => `<w:tc><w:p>${text}</w:p></w:tc>`;
  const table = parse(`
    <w:tblGrid><w:gridCol w:w="100"/><w:gridCol/></w:tblGrid>
    <w:tr>${cell("a")}<w:sdt><w:sdtContent>${cell("b")}</w:sdtContent></w:sdt></w:tr>
    <w:customXml><w:sdt><w:sdtContent><w:tr>${cell("c")}<w:tc/></w:tr></w:sdtContent></w:sdt></w:customXml>
    <w:tr/>`);
  // A column without a width counts as 0 and keeps its place. A row without cells stays as an
  // empty row.
  expect(table.columnWidths).toEqual([100, 0]);
  expect(table.rows.map((row) => row.cells.map((tc) => tc.content))).toEqual([
    [[{ ...empty, paraId: "a" }], [{ ...empty, paraId: "b" }]],
    [[{ ...empty, paraId: "c" }], [empty]],
    [],
  ]);
});

test("keeps tracked changes of the table, its rows and cells", () => {
  const who = `w:id="1" w:author="Ann"`;
  const info = { id: 1, author: "Ann" };
  // The row is both inserted and deleted, so the deletion is kept beside the insertion. In the
  // cell the deletion wins over the merge, although the merge stands first. The row has no
  // formatting before or after its property change, and none is expected.
  expect(
    parse(`
      <w:tblPr><w:jc w:val="center"/><w:tblPrChange ${who}><w:tblPr/></w:tblPrChange></w:tblPr>
      <w:tr><w:trPr><w:del ${who}/><w:ins ${who}/><w:trPrChange ${who}><w:trPr/></w:trPrChange></w:trPr>
        <w:tc><w:tcPr><w:cellMerge ${who}/><w:cellDel ${who}/>
          <w:tcPrChange ${who}><w:tcPr><w:noWrap/></w:tcPr></w:tcPrChange></w:tcPr></w:tc>
      </w:tr>`),
  ).toEqual({
    type: "table",
    formatting: { justification: "center" },
    propertyChanges: [
      { type: "tablePropertyChange", info, currentFormatting: { justification: "center" } },
    ],
    rows: [
      {
        type: "tableRow",
        structuralChange: { type: "tableRowInsertion", info },
        laterDeletion: info,
        cells: [
          {
            type: "tableCell",
            content: [empty],
            structuralChange: { type: "tableCellDeletion", info },
            propertyChanges: [
              { type: "tableCellPropertyChange", info, previousFormatting: { noWrap: true } },
            ],
          },
        ],
      },
    ],
  });
});
