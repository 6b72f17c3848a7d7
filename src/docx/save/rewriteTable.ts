/*
 * Rewrites the XML of one table so that only what an edit touched is written anew. The table is
 * compared with the record it was read from, and a map leads from each old row and cell to its
 * element in the file. Control then descends from table to rows to cells: an untouched part is
 * copied as text, a changed one is rebuilt around its old element, and a new one is serialized.
 * Blocks inside a cell go to the caller's `placeBlocks`.
 */
import type { BlockContent } from "../../model/document";
import { elementsOfTable } from "../../model/read/parseTable";
import { findChild, type XmlElement } from "../../model/read/xml";
import {
  recordAsRead,
  type SourceNode,
  type SourceStretch,
  type SourceTable,
} from "../../model/source";
import type { Table, TableCell, TableRow } from "../../model/table";
import { readElement } from "../write/readElement";
import {
  endOfCell,
  gridOfTable,
  propertiesOfCell,
  propertiesOfRow,
  propertiesOfTable,
  serializeTableCell,
  serializeTableRow,
} from "../write/serializeTable";
import { placePieces, type TextPiece } from "./placePieces";
import type { SourceTexts } from "./sourceTexts";

type TableSource = Readonly<{
  /** The text of the part, in which all places count. */
  text: string;
  place: SourceTable;
  texts: SourceTexts;
  /** Puts the blocks of a cell into the stretch that held those of `nodes`. */
  placeBlocks: (
    blocks: readonly BlockContent[],
    nodes: readonly SourceNode[],
    stretch: SourceStretch,
  ) => string;
}>;

/** Writes what an edit made of a table. Rows, cells and properties that it left alone stay. */
export function rewriteTable(table: Table, source: TableSource): string {
  const { place, texts, placeBlocks } = source;
  // Element places count from the start of this slice, not of the whole part, so `place.start`
  // must be added before any of them goes to `placeBlocks`.
  const text = source.text.slice(place.start, place.end);
  const before = recordAsRead(table);
  const root = readElement(text, isCellContent);
  const elements = elementsOfTable(before, root);
  const textOf = (element: SourceStretch | undefined) =>
    element ? text.slice(element.start, element.end) : "";

  const editProperties = <Owner extends object>(
    owner: Owner,
    element: XmlElement,
    name: string,
    write: (owner: Owner) => string,
  ): TextPiece => {
    // When both written forms are equal, `texts.edit` returns the file's own text, including
    // whatever the model doesn't know. Without such an element the old text is "" and the piece
    // has no place.
    const inFile = findChild(element, name);
    const edit = [textOf(inFile), write(recordAsRead(owner)), write(owner)] as const;
    return { text: texts.edit(`w:${name}`, ...edit), place: inFile };
  };
  // An element such as `<w:tr/>` has no end tag, so its `/>` becomes `>` before content and an end
  // tag follow.
  const around = ({ name, start, contentStart }: XmlElement, content: readonly string[]) =>
    `${text.slice(start, contentStart).replace(/\/?>$/, ">")}${content.join("")}</${name}>`;
  /** An element with what it holds now: `old` are the rows or cells that it held. */
  const rewriteElement = (
    element: XmlElement,
    old: readonly (TableRow | TableCell)[],
    properties: readonly TextPiece[],
    parts: readonly TextPiece[],
  ) => {
    const { contentStart: start, contentEnd: end } = element;
    const exceptions = findChild(element, "tblPrEx");
    // A deleted row or cell is listed here through `old` but has no piece in `parts`, so its
    // stretch is given up with nothing to take its place.
    const replaced = [
      ...properties.flatMap((piece) => piece.place ?? []),
      ...old.flatMap((part) => elements.get(part) ?? []),
    ];
    const content = { start, end, replaced, ends: exceptions && [exceptions.end] };
    return around(element, placePieces(text, content, [...properties, ...parts]));
  };
  const pieceOf = <Part extends TableRow | TableCell>(
    part: Part,
    rewrite: (part: Part, element: XmlElement) => string,
    serialize: (part: Part, texts: SourceTexts) => string,
  ): TextPiece => {
    const element = elements.get(recordAsRead(part));
    if (!element) return { text: serialize(part, texts) };
    // The map holds records as they were read, so finding `part` itself means that it was not
    // edited. An edited copy is found only through `recordAsRead`.
    return { text: elements.has(part) ? textOf(element) : rewrite(part, element), place: element };
  };

  const cellsBefore = before.rows.flatMap((row) => row.cells);
  const rewriteCell = (cell: TableCell, element: XmlElement) => {
    const properties = editProperties(cell, element, "tcPr", propertiesOfCell);
    // `place.cells` is one flat list over all rows: after a first row of two cells, the second
    // cell of the next row has index 3.
    const nodes = place.cells[cellsBefore.indexOf(recordAsRead(cell))] ?? [];
    // The blocks start behind `tcPr`, or at the start of the content if there is none. With the
    // table at 1000 and `tcPr` ending at 80, that is 1080.
    const start = place.start + (properties.place?.end ?? element.contentStart);
    const content = placeBlocks(cell.content, nodes, {
      start,
      end: place.start + element.contentEnd,
    });
    return around(element, [properties.text, content, endOfCell(cell.content)]);
  };
  const rewriteRow = (row: TableRow, element: XmlElement) =>
    rewriteElement(
      element,
      recordAsRead(row).cells,
      [editProperties(row, element, "trPr", propertiesOfRow)],
      row.cells.map((cell) => pieceOf(cell, rewriteCell, serializeTableCell)),
    );
  return rewriteElement(
    root,
    before.rows,
    [
      editProperties(table, root, "tblPr", propertiesOfTable),
      editProperties(table, root, "tblGrid", gridOfTable),
    ],
    table.rows.map((row) => pieceOf(row, rewriteRow, serializeTableRow)),
  );
}

// Left out of the tree, which would be many times as large as the text of a long table.
const isCellContent = ({ localName, parent }: XmlElement) =>
  parent?.localName === "tc" && localName !== "tcPr";
