import type { BookTexts, StoredBook } from "../store/Bookshelf";
import { withDamagedText } from "./damagedTexts";
import { withCheckpoint } from "./publishing";
import { measureApart } from "./textsApart";

/** Keeps the draft among the versions, since another text is about to take its place. */
export async function saveDraftAsCheckpoint(
  book: StoredBook,
  texts: BookTexts,
): Promise<StoredBook> {
  const { draft, versions } = book;
  if (!draft || versions.some(({ file }) => file === draft)) return book;
  const measures = await measureApart(texts.pathOf(draft)).catch(() => null);
  if (!measures) return withDamagedText(book, draft);
  if (versions.some(({ digest }) => digest === measures.digest)) return book;
  return withCheckpoint(book, { ...measures, file: draft, source: "pre-replace", label: "Draft" });
}
