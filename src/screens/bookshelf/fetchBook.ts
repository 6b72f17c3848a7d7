/*
 * Loads the record and the manuscript of a book and joins them into what the editor is opened
 * with.
 */
import { getBookById } from "../../services/endpoints/books";
import { getManuscriptFile } from "../../services/endpoints/manuscripts";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserEmail } from "../../services/records/userProfile";

interface FetchedBook {
  /** With its `file`. */
  book: BookRecord;
  bytes: ArrayBuffer;
}

/** All that the editing screen needs of a book. */
export async function fetchBook(
  bookId: string,
  token: string,
  userEmail: UserEmail,
): Promise<FetchedBook> {
  // Neither request needs the other's answer, so they run side by side. If one fails, the whole
  // call rejects and no half-loaded book gets out.
  const [book, file] = await Promise.all([
    getBookById(bookId, token, userEmail),
    getManuscriptFile(bookId, token, userEmail),
  ]);
  return { book: { ...book, file, isHydrated: true }, bytes: await file.arrayBuffer() };
}
