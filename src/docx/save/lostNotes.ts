import type { DocxPackage } from "../../model/document";
import type { RunContent } from "../../model/paragraph";
import { type EditRecord, isEndnoteRef, isFootnoteRef } from "./records";

/**
 * Text that came from another book may refer to notes that stayed there. Word processors refuse a file
 * with such a reference, so its number becomes plain text.
 */
export function replaceLostNotes({ footnotes, endnotes }: DocxPackage): EditRecord {
  const footnoteIds = footnotes && new Set(footnotes.map(({ id }) => id));
  const endnoteIds = endnotes && new Set(endnotes.map(({ id }) => id));
  return (record) => {
    const isLost =
      (isFootnoteRef(record) && footnoteIds?.has(record.id) === false) ||
      (isEndnoteRef(record) && endnoteIds?.has(record.id) === false);
    return isLost ? ({ type: "text", text: String(record.id) } satisfies RunContent) : record;
  };
}
