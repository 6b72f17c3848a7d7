import type { BookTexts, StoredBook } from "../store/Bookshelf";
import { measureText } from "./measureText";
import { withCheckpoint } from "./publishing";

/** Keeps the draft among the versions, since another text is about to take its place. */
export async function saveDraftAsCheckpoint(
  book: StoredBook,
  texts: BookTexts,
): Promise<StoredBook> {
  const { draft, versions } = book;
  if (!draft || versions.some(({ file }) => file === draft)) return book;
  const measures = await measureText(await texts.read(draft));
  if (versions.some(({ digest }) => digest === measures.digest)) return book;
  return withCheckpoint(book, { ...measures, file: draft, source: "pre-replace", label: "Draft" });
}
