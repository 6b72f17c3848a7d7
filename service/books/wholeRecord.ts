import type { BookRecord } from "../../src/services/records/bookRecord";
import type { Bookshelf } from "../store/Bookshelf";

/** The record with the results of analyses, as a page needs it that opens the book. */
export const wholeRecord = async (books: Bookshelf, bookId: string): Promise<BookRecord> => ({
  ...(await books.readRecord(bookId)),
  ...(await books.readSupplement<Partial<BookRecord>>(bookId, "analysis")),
});
