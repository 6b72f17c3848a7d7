/*
 * Builds the table model from a table element: the table reads its rows, each row its cells, and
 * each cell hands its content to the block reader passed in by the caller. At each level the
 * properties are parsed first, because the current formatting is also needed to record tracked
 * property changes. Insertions, deletions and merges are read from the same property elements.
 * Rows and cells may sit inside content controls or custom XML, which are looked through and leave
 * no trace in the result.
 */
import { definedFields } from "../definedFields";
import type { BlockContent } from "../document";
import type { Table, TableCell, TableRow } from "../table";
import {
  parseTableCellProperties,
  parseTableProperties,
  parseTableRowProperties,
} from "./parseTableProperties";
import type { ParseBlocks } from "./readingContext";
import { integerAttribute } from "./readProperties";
import { parsePropertyChanges, parseTrackedChangeInfo } from "./trackedChanges";
import { findChild, findChildren, getChildElements, type XmlElement } from "./xml";

/** `parseBlocks` reads the content of the cells and is called for them in document order. */
export function parseTable(tbl: XmlElement, parseBlocks: ParseBlocks): Table {
  const tblPr = findChild(tbl, "tblPr");
  const formatting = parseTableProperties(tblPr);
  // Rows, and the cells in them, are mapped one after the other in the order found, which keeps
  // the promised order of calls to the block reader.
  return definedFields<Table>({
    type: "table",
    rows: childrenOfTable(tbl, "tr").map((tr) => parseTableRow(tr, parseBlocks)),
    formatting,
    propertyChanges: parseTablePropertyChanges(tblPr, formatting),
    columnWidths: parseTableGrid(findChild(tbl, "tblGrid")),
  });
}

export function parseTableRow(tr: XmlElement, parseBlocks: ParseBlocks): TableRow {
  const trPr = findChild(tr, "trPr");
  const formatting = parseTableRowProperties(trPr);
  const structuralChange = parseTableRowStructuralChange(trPr);
  // A row can be inserted by one tracked change and deleted by a later one. The structural change
  // then holds the insertion, and the deletion is kept apart; a row that is only deleted has no
  // later deletion.
  const deletion = structuralChange?.type === "tableRowInsertion" && findChild(trPr, "del");
  return definedFields<TableRow>({
    type: "tableRow",
    cells: childrenOfTable(tr, "tc").map((tc) => parseTableCell(tc, parseBlocks)),
    formatting,
    propertyChanges: parseTableRowPropertyChanges(trPr, formatting),
    structuralChange,
    laterDeletion: deletion ? parseTrackedChangeInfo(deletion) : undefined,
  });
}

/**
 * The properties element may be missing; the formatting and the changes are then read from
 * undefined.
 */
export function parseTableCell(tc: XmlElement, parseBlocks: ParseBlocks): TableCell {
  const tcPr = findChild(tc, "tcPr");
  const formatting = parseTableCellProperties(tcPr);
  return definedFields<TableCell>({
    type: "tableCell",
    content: parseCellContent(tc, parseBlocks),
    formatting,
    propertyChanges: parseTableCellPropertyChanges(tcPr, formatting),
    structuralChange: parseTableCellStructuralChange(tcPr),
  });
}

/** The rows of a table or the cells of a row, also those inside content controls and custom XML. */
const childrenOfTable = (parent: XmlElement, localName: "tr" | "tc"): XmlElement[] =>
  getChildElements(parent).flatMap((child) => {
    // Wrappers can be nested, for instance a content control inside custom XML, so the search goes
    // on inside them. It does not enter cells, and so the rows of a table within a cell are not
    // mixed with those of the outer table. A content control without content adds nothing.
    const content = contentOfWrapper(child);
    if (content) return childrenOfTable(content, localName);
    return child.localName === localName ? child : [];
  });

/** What holds the content of custom XML or of a content control; other elements wrap nothing. */
export const contentOfWrapper = (element: XmlElement): XmlElement | undefined =>
  element.localName === "customXml"
    ? element
    : element.localName === "sdt"
      ? findChild(element, "sdtContent")
      : undefined;

/** Never empty: where a cell holds no block there is an empty paragraph to write in. */
export function parseCellContent(tc: XmlElement, parseBlocks: ParseBlocks): BlockContent[] {
  // The replacement paragraph is made anew for each cell, so no two cells share one object.
  const blocks = parseBlocks(tc);
  return blocks.length > 0 ? blocks : [{ type: "paragraph", content: [] }];
}

/** The widths of the columns in twips. */
export function parseTableGrid(tblGrid: XmlElement | undefined): readonly number[] | undefined {
  // A column without a width becomes 0 and is not skipped, so that the position in the list still
  // matches the column. No columns at all give undefined.
  const widths = findChildren(tblGrid, "gridCol").map((col) => integerAttribute(col, "w") ?? 0);
  return widths.length > 0 ? widths : undefined;
}

/**
 * The formatting passed in must be the one parsed from the same element, as it becomes the current
 * side of the change. The previous side is read with the same parser, which keeps the two
 * comparable; the row and cell versions below work alike.
 */
export const parseTablePropertyChanges = (
  tblPr: XmlElement | undefined,
  formatting: Table["formatting"],
) => parsePropertyChanges(tblPr, "tablePropertyChange", parseTableProperties, formatting);

export const parseTableRowPropertyChanges = (
  trPr: XmlElement | undefined,
  formatting: TableRow["formatting"],
) => parsePropertyChanges(trPr, "tableRowPropertyChange", parseTableRowProperties, formatting);

export const parseTableCellPropertyChanges = (
  tcPr: XmlElement | undefined,
  formatting: TableCell["formatting"],
) => parsePropertyChanges(tcPr, "tableCellPropertyChange", parseTableCellProperties, formatting);

/**
 * The insertion is looked for first and hides a deletion in the same row, which parseTableRow then
 * reports separately.
 */
export function parseTableRowStructuralChange(
  trPr: XmlElement | undefined,
): TableRow["structuralChange"] {
  const insertion = findChild(trPr, "ins");
  if (insertion) return { type: "tableRowInsertion", info: parseTrackedChangeInfo(insertion) };
  const deletion = findChild(trPr, "del");
  return deletion && { type: "tableRowDeletion", info: parseTrackedChangeInfo(deletion) };
}

/**
 * Only one change is reported, in the order insertion, deletion, merge. A cell with both a
 * deletion and a merge is therefore a deleted cell, whatever the order in the XML.
 */
export function parseTableCellStructuralChange(
  tcPr: XmlElement | undefined,
): TableCell["structuralChange"] {
  const insertion = findChild(tcPr, "cellIns");
  if (insertion) return { type: "tableCellInsertion", info: parseTrackedChangeInfo(insertion) };
  const deletion = findChild(tcPr, "cellDel");
  if (deletion) return { type: "tableCellDeletion", info: parseTrackedChangeInfo(deletion) };
  const merge = findChild(tcPr, "cellMerge");
  return merge && { type: "tableCellMerge", info: parseTrackedChangeInfo(merge) };
}
