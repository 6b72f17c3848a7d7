import { getBookById } from "../../services/endpoints/books";
import { getManuscriptFile } from "../../services/endpoints/manuscripts";
import type { BookRecord } from "../../services/records/bookRecord";

interface FetchedBook {
  /** With its `file`. */
  book: BookRecord;
  bytes: ArrayBuffer;
}

/** All that the editing screen needs of a book. */
export async function fetchBook(
  bookId: string,
  token: string,
  userEmail: string,
): Promise<FetchedBook> {
  const [book, file] = await Promise.all([
    getBookById(bookId, token, userEmail),
    getManuscriptFile(bookId, token, userEmail),
  ]);
  return { book: { ...book, file, isHydrated: true }, bytes: await file.arrayBuffer() };
}
