/*
 * Adds to a document's footnotes and endnotes a record for each note reference that was copied
 * with its text. The references are gathered from the top-level blocks, then matched by id with
 * the notes of each kind. A new record repeats its source under the id of the copy and names the
 * source in `copyOf`.
 */
import type { Node } from "prosemirror-model";
import type { DocxPackage, Endnote, Footnote } from "../../../model/document";
import { remember } from "../../../model/remember";
import { type MarkAttrs, markAttrs } from "../../schema/base/markAttrs";
import { noteMarkOf } from "../../schema/marks/noteNumbers";

type NoteReference = MarkAttrs["footnoteRef"];

/** The notes of the document with those that pasted text brought along. */
export function notesOf(
  doc: Node,
  { footnotes, endnotes }: DocxPackage,
): Pick<DocxPackage, "footnotes" | "endnotes"> {
  const copies = doc.children.flatMap(findCopies);
  if (copies.length === 0) return { footnotes, endnotes };
  return {
    footnotes: addCopies(footnotes, copies, "footnote"),
    endnotes: addCopies(endnotes, copies, "endnote"),
  };
}

function addCopies<Note extends Footnote | Endnote>(
  notes: readonly Note[] | undefined,
  copies: readonly NoteReference[],
  noteType: NoteReference["noteType"],
): readonly Note[] | undefined {
  const byId = new Map(notes?.map((note) => [String(note.id), note]));
  const added = copies.flatMap((copy): Note[] => {
    const source = byId.get(copy.copyOf ?? "");
    // The map holds the notes from before, so a copy whose id is already there adds nothing, nor
    // does one without a source. Copy "7" of note 3 becomes note 3's content with id 7.
    if (copy.noteType !== noteType || byId.has(copy.id) || !source) return [];
    return [{ ...source, id: Number(copy.id), copyOf: source.id }];
  });
  return notes && added.length > 0 ? [...notes, ...added] : notes;
}

const findCopies = remember((block: Node): readonly NoteReference[] => {
  const copies: NoteReference[] = [];
  block.descendants((node) => {
    const note = noteMarkOf(node);
    const attrs = note && markAttrs<"footnoteRef">(note);
    if (attrs?.copyOf) copies.push(attrs);
  });
  return copies;
});
