import type { SourceStretch } from "../source";
import type { Table } from "../table";
import { childrenOfTable } from "./parseTable";
import { findChild, getChildElements, parseXml, type XmlElement } from "./xml";

/**
 * Says where the parts of a table stand in `text`, the text that the table was read from: its rows,
 * their cells, every `formatting` record as the properties element behind it, and `columnWidths` as
 * the grid. What stands in the cells has its place in the document's source.
 */
export function readTableSource(table: Table, text: string): ReadonlyMap<object, SourceStretch> {
  const stretches = new Map<object, SourceStretch>();
  const tie = (record: object | undefined, element: XmlElement | undefined) => {
    if (record && element) stretches.set(record, { start: element.start, end: element.end });
  };
  const root = parseXml(text, isCellContent);
  const [element] = getChildElements(root);
  if (!element) return stretches;

  tie(table.formatting, findChild(element, "tblPr"));
  tie(table.columnWidths, findChild(element, "tblGrid"));
  for (const [rowIndex, tr] of childrenOfTable(element, "tr").entries()) {
    const row = table.rows[rowIndex];
    tie(row, tr);
    tie(row?.formatting, findChild(tr, "trPr"));
    for (const [cellIndex, tc] of childrenOfTable(tr, "tc").entries()) {
      const cell = row?.cells[cellIndex];
      tie(cell, tc);
      tie(cell?.formatting, findChild(tc, "tcPr"));
    }
  }
  return stretches;
}

// Left out of the tree, which would be many times as large as the text of a long table.
const isCellContent = ({ localName, parent }: XmlElement) =>
  parent?.localName === "tc" && localName !== "tcPr";
