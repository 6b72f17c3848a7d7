import type { BlockContent } from "../../model/document";
import { readTableSource } from "../../model/read/tableSource";
import { getChildElements } from "../../model/read/xml";
import {
  recordAsRead,
  type SourceNode,
  type SourceStretch,
  type SourceTable,
} from "../../model/source";
import type { Table, TableCell, TableRow } from "../../model/table";
import { readElementParts } from "../write/elementParts";
import {
  cellProperties,
  endOfCell,
  rowProperties,
  serializeTableCell,
  serializeTableRow,
  tableGrid,
  tableProperties,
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
  const { text, place, texts, placeBlocks } = source;
  const before = recordAsRead(table);
  const textAt = ({ start, end }: SourceStretch) => text.slice(start, end);
  const stretches = new Map<object, SourceStretch>();
  for (const [record, { start, end }] of readTableSource(before, textAt(place))) {
    stretches.set(record, { start: place.start + start, end: place.start + end });
  }
  for (const [record, stretch] of stretches) texts.add(record, textAt(stretch));
  texts.add(before, textAt(place));

  const pieceOf = <Part extends TableRow | TableCell>(
    part: Part,
    rewrite: (part: Part, stretch: SourceStretch) => string,
    serialize: (part: Part, texts: SourceTexts) => string,
  ): TextPiece => {
    const stretch = stretches.get(recordAsRead(part));
    if (!stretch) return { text: serialize(part, texts) };
    const isAsRead = stretches.has(part);
    return { text: isAsRead ? textAt(stretch) : rewrite(part, stretch), place: stretch };
  };
  const placesOf = (parts: readonly (TableRow | TableCell)[]) =>
    parts.flatMap((part) => stretches.get(part) ?? []);

  const rewriteRow = (row: TableRow, stretch: SourceStretch) => {
    const element = readPart(text, stretch);
    const properties = { text: rowProperties(row, texts), place: element.child("w:trPr") };
    const cells = row.cells.map((cell) => pieceOf(cell, rewriteCell, serializeTableCell));
    const exceptions = element.child("w:tblPrEx");
    return element.around(
      placePieces(
        text,
        {
          ...element.content,
          replaced: [properties.place ?? [], placesOf(recordAsRead(row).cells)].flat(),
          ends: exceptions && [exceptions.end],
        },
        [properties, ...cells],
      ),
    );
  };

  const cellsBefore = before.rows.flatMap((row) => row.cells);
  const rewriteCell = (cell: TableCell, stretch: SourceStretch) => {
    const element = readPart(text, stretch);
    const start = element.child("w:tcPr")?.end ?? element.content.start;
    const nodes = place.cells[cellsBefore.indexOf(recordAsRead(cell))] ?? [];
    return element.around([
      cellProperties(cell, texts),
      placeBlocks(cell.content, nodes, { start, end: element.content.end }),
      endOfCell(cell.content),
    ]);
  };

  const element = readPart(text, place);
  const properties = { text: tableProperties(table, texts), place: element.child("w:tblPr") };
  const grid = { text: tableGrid(table, texts), place: element.child("w:tblGrid") };
  const rows = table.rows.map((row) => pieceOf(row, rewriteRow, serializeTableRow));
  return element.around(
    placePieces(
      text,
      {
        ...element.content,
        replaced: [properties.place ?? [], grid.place ?? [], placesOf(before.rows)].flat(),
      },
      [properties, grid, ...rows],
    ),
  );
}

/** An element of `text`, with the places of its parts in that text. */
function readPart(text: string, { start, end }: SourceStretch) {
  const element = readElementParts(text.slice(start, end));
  const { name, contentStart, contentEnd } = element;
  const startTag = text.slice(start, start + contentStart).replace(/\/?>$/, ">");
  const shifted = (from: number, to: number) => ({ start: start + from, end: start + to });
  return {
    content: shifted(contentStart, contentEnd),
    child(childName: string): SourceStretch | undefined {
      const child = getChildElements(element).find((other) => other.name === childName);
      return child && shifted(child.start, child.end);
    },
    around: (content: readonly string[]) => `${startTag}${content.join("")}</${name}>`,
  };
}
