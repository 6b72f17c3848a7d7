import type { Endnote, Footnote } from "../../model/document";
import { findChildren, parseNumericAttribute } from "../../model/read/xml";
import { readElement } from "../write/readElement";
import { declarePrefixes } from "./partText";

/**
 * Adds to a part with notes those that it lacks: copies with the text of their source, others as `write`
 * gives them.
 */
export async function addNotes(
  part: string,
  notes: readonly (Footnote | Endnote)[],
  write: (note: Footnote | Endnote) => Promise<string>,
): Promise<string> {
  const root = readElement(part);
  const [{ type } = { type: "footnote" }] = notes;
  const texts = new Map(
    findChildren(root, type).map((note) => [
      parseNumericAttribute(note, "w", "id"),
      part.slice(note.start, note.end),
    ]),
  );
  const added: string[] = [];
  for (const note of notes) {
    if (texts.has(note.id)) continue;
    const source = texts.get(note.copyOf)?.replace(/(\bid=["'])-?\d+/, `$1${note.id}`);
    added.push((source ?? (await write(note))).replaceAll(PARAGRAPH_IDS, ""));
  }
  const head = declarePrefixes(part.slice(0, root.contentEnd), added);
  return [head, ...added, part.slice(root.contentEnd)].join("");
}

/** No two paragraphs have the same. */
const PARAGRAPH_IDS = / w14:(paraId|textId)="[^"]*"/g;
