import type { BookRecord } from "../records/bookRecord";
import type { Credentials, UserEmail } from "../records/userProfile";
import { CACHE_TTLS, cacheKeys, getBookListCacheKey } from "./cacheKeys";
import { cacheService } from "./cacheService";

/** Changes one book of the cached list. Answers false when no list is cached. */
export async function patchCachedBook(
  bookId: string,
  userEmail: UserEmail | undefined,
  patch: (book: BookRecord) => BookRecord,
): Promise<boolean> {
  const key = getBookListCacheKey(userEmail);
  const books = key && (await cacheService.get<BookRecord[]>(key));
  if (!key || !books) return false;
  const patched = books.map((book) => (book.id === bookId ? patch(book) : book));
  await cacheService.set(key, patched, { ttl: CACHE_TTLS.BOOK_LIST });
  return true;
}

export async function forgetBookList(userEmail?: UserEmail) {
  const key = getBookListCacheKey(userEmail);
  if (key) await cacheService.delete(key);
}

/** For changes that reach into the book's manuscript or its record. */
export async function forgetBook(bookId: string, userEmail?: UserEmail) {
  await forgetBookList(userEmail);
  await cacheService.delete(cacheKeys.manuscript(bookId));
}

/** The request, after which nothing of the book is left here, nor of its analysis. */
export const thenForgetAll =
  <Answer>(request: (bookId: string, ...author: Credentials) => Promise<Answer>) =>
  async (bookId: string, ...[token, userEmail]: Credentials): Promise<Answer> => {
    const answer = await request(bookId, token, userEmail);
    await forgetBook(bookId, userEmail);
    await cacheService.deletePattern(`analysis_${bookId}_`);
    await cacheService.delete(cacheKeys.genreAnalysis(bookId));
    return answer;
  };
