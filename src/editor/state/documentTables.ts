/*
 * Finds, replaces and removes tables of the body. Both changes swap a block for a list of blocks
 * and return a new document, leaving the given one untouched.
 */
import type { BlockContent, Document } from "../../model/document";
import type { Table } from "../../model/table";

// The tables of the body by their number from 0; those inside cells do not count.

export const getTableFromDocument = (doc: Document, tableIndex: number): Table | null =>
  doc.package.document.content.filter((block) => block.type === "table")[tableIndex] ?? null;

export const updateTableInDocument = (doc: Document, tableIndex: number, newTable: Table) =>
  replaceTable(doc, tableIndex, [newTable]);

export const deleteTableFromDocument = (doc: Document, tableIndex: number) =>
  replaceTable(doc, tableIndex, []);

function replaceTable(
  doc: Document,
  tableIndex: number,
  replacement: readonly BlockContent[],
): Document {
  const body = doc.package.document;
  let tableCount = 0;
  // The count rises only at tables: with paragraph, table, table and index 1, the second table is
  // replaced. An empty list removes it.
  const content = body.content.flatMap((block) =>
    block.type === "table" && tableCount++ === tableIndex ? replacement : block,
  );
  return { ...doc, package: { ...doc.package, document: { ...body, content } } };
}
