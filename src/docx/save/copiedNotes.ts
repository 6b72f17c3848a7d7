import type { Endnote, Footnote } from "../../model/document";
import { findChildren, parseNumericAttribute } from "../../model/read/xml";
import { readElement } from "../write/readElement";

/** Adds to a part with notes the copies that it lacks, each with the text of its source. */
export function addCopiedNotes(part: string, notes: readonly (Footnote | Endnote)[]): string {
  const root = readElement(part);
  const [{ type } = { type: "footnote" }] = notes;
  const texts = new Map(
    findChildren(root, type).map((note) => [
      parseNumericAttribute(note, "w", "id"),
      part.slice(note.start, note.end),
    ]),
  );
  const added = notes.flatMap(({ id, copyOf }) => {
    const source = copyOf === undefined || texts.has(id) ? undefined : texts.get(copyOf);
    return source
      ? source.replace(/(\bid=["'])-?\d+/, `$1${id}`).replaceAll(PARAGRAPH_IDS, "")
      : [];
  });
  return [part.slice(0, root.contentEnd), ...added, part.slice(root.contentEnd)].join("");
}

/** No two paragraphs have the same. */
const PARAGRAPH_IDS = / w14:(paraId|textId)="[^"]*"/g;
