/*
 * Builds the bytes of a new manuscript: an empty DOCX is opened as an archive, gets a styles part
 * made from `NEW_BOOK_STYLES`, and is turned into a buffer.
 */
import { createEmptyDocx } from "../docx/save/createEmptyDocx";
import { DocxArchive } from "../docx/save/DocxArchive";
import { SourceTexts } from "../docx/save/sourceTexts";
import { serializeStylesPart } from "../docx/write/stylesPart";
import { NEW_BOOK_STYLES } from "./newBookStyles";

/** The manuscript of a book that begins without a file. */
export async function createBlankDocx(): Promise<ArrayBuffer> {
  const archive = await DocxArchive.open(await createEmptyDocx("Quillet"));
  archive.write("word/styles.xml", serializeStylesPart(NEW_BOOK_STYLES, new SourceTexts()));
  return archive.toBuffer(6);
}
