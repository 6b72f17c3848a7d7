import { open } from "node:fs/promises";
import { type BookTexts, currentFile, type Rebuild, type StoredBook } from "../store/Bookshelf";
import { ifThere } from "../store/ifThere";
import { titleIn } from "../store/readableId";
import { published, withCheckpoint, withDraft } from "./publishing";
import { measureApart } from "./textsApart";

const LATEST_IS_DAMAGED =
  "The latest text of this book was damaged and is a version now; this is the last good one.";
const RECORD_WAS_DAMAGED =
  "The title of this book and the names of its versions were lost in a damaged file; its texts are all here.";

/** The book with its last good text where the one that the author works on is damaged. */
export async function withWholeText(book: StoredBook, texts: BookTexts): Promise<StoredBook> {
  const current = currentFile(book);
  if (await isWhole(texts, current)) return book;
  for (const version of book.versions) {
    if (!(await isWhole(texts, version.file))) continue;
    return withNotice(withDraft(withDamagedText(book, current), version), LATEST_IS_DAMAGED);
  }
  return book;
}

/** Files are damaged by being cut off, and the list of what an archive holds stands at its end. */
export async function isWhole(texts: BookTexts, file: string): Promise<boolean> {
  const docx = await ifThere(open(texts.pathOf(file)));
  if (!docx) return false;
  try {
    const { size } = await docx.stat();
    const start = Math.max(0, size - LONGEST_END);
    const { buffer } = await docx.read({ buffer: Buffer.alloc(size - start), position: start });
    return buffer.includes(ARCHIVE_END);
  } finally {
    await docx.close();
  }
}

/** Begins the last record of an archive, behind which only a comment may stand. */
const ARCHIVE_END = "PK\x05\x06";
const LONGEST_END = 22 + 0xffff;

/** It stays among the versions, since some of it may still be read. */
export function withDamagedText(book: StoredBook, file: string): StoredBook {
  if (book.versions.some((version) => version.file === file)) return book;
  const measures = { size: 0, wordCount: 0, digest: file };
  return withCheckpoint(book, { ...measures, file, source: "pre-replace", label: "Damaged text" });
}

/** Without the record of the book: its id and the names of its files still tell something. */
export const rebuildBook: Rebuild = async (id, files, texts) => {
  const title = titleIn(id);
  const [oldest = ""] = files;
  const createdAt = Date.parse(oldest.slice(0, "2027-01-02".length));
  const record = { id, title, fileName: `${title}.docx`, createdAt, gcsPath: id };
  let book: StoredBook = { record, manuscript: oldest, versions: [] };
  for (const file of files) {
    const measures = await measureApart(texts.pathOf(file)).catch(() => null);
    const label = file.slice(0, "2027-01-02 03.04".length).replace(".", ":");
    book = measures
      ? published(book, { ...measures, file, label, source: "import" })
      : withDamagedText(book, file);
  }
  return withNotice(book, RECORD_WAS_DAMAGED);
};

const withNotice = (book: StoredBook, notice: string): StoredBook => ({
  ...book,
  record: { ...book.record, notice },
});
