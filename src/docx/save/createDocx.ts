/*
 * Starts from the empty package, writes styles and notes into it, and hands the result to
 * repackDocx as if it were the file that the document came from. That last step then treats these
 * parts like those of any opened file.
 */
import type { Document } from "../../model/document";
import { type Note, serializeNotesPart } from "../write/notesPart";
import { serializeStylesPart } from "../write/stylesPart";
import { createEmptyDocx } from "./createEmptyDocx";
import { DocxArchive } from "./DocxArchive";
import { PartRelationships } from "./PartRelationships";
import { writeOnlyPart } from "./packageParts";
import { withReferences } from "./references";
import { repackDocx } from "./repackDocx";
import { SourceTexts } from "./sourceTexts";

/** A package for a document that has none: the parts that a save only copies are written here. */
export async function createDocx(document: Document): Promise<ArrayBuffer> {
  const { source: _, ...whole } = document;
  const { styles, media, footnotes = [], endnotes = [] } = document.package;
  const archive = await DocxArchive.open(await createEmptyDocx());
  // The empty package uses rId1 and rId2, so the first id added here is rId3.
  const relationships = await PartRelationships.read(archive, "word/document.xml");
  const original = new SourceTexts();
  if (styles) {
    const text = serializeStylesPart(styles, original);
    await writeOnlyPart("styles", text, archive, relationships);
  }
  for (const [name, notes] of [["footnote", footnotes] as const, ["endnote", endnotes] as const]) {
    if (notes.length === 0) continue;
    // Ids inside a notes part count in that part's own relationships, not in the document's.
    const own = await PartRelationships.read(archive, `word/${name}s.xml`);
    const part = { archive, relationships: own, media };
    const written: Note[] = [];
    for (const { id, content } of notes) {
      written.push({ id, content: await withReferences(content, part) });
    }
    const text = serializeNotesPart(written, name, { styles, original });
    await writeOnlyPart(`${name}s`, text, archive, relationships);
    own.save();
  }
  // Additions stay in memory until saved, so this must come before the archive becomes a buffer.
  relationships.save();
  return repackDocx({ ...whole, originalBuffer: await archive.toBuffer(6) });
}
