/*
 * Lists, creates, changes and deletes books, and keeps the cached book list true to the service.
 * `getBooks` answers from that list where it can; creating a book forgets it, `updateBook` patches
 * it in place, and deleting goes through `thenForgetAll`. A new version also changes the text, so
 * it runs through `changeManuscript`. Whatever is sent passes through `sentFields` first.
 */
import { forgetBookList, patchCachedBook, thenForgetAll } from "../cache/cachedBooks";
import { CACHE_TTLS, getBookListCacheKey } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { logger } from "../logger";
import type { BookRecord } from "../records/bookRecord";
import type { UserEmail } from "../records/userProfile";
import { formOf } from "../request/formOf";
import { withRetries } from "../request/withRetries";
import { changeManuscript } from "./changeManuscript";
import { windowName } from "./knownTexts";

/** A book as the service is to create it. Null stands for what is not known yet. */
type NewBook = { [Field in keyof BookRecord]?: BookRecord[Field] | null } & { wordCount?: null };

const ask = withRetries(3, 1000);

export async function getBooks(
  token: string,
  userEmail?: UserEmail,
  forceRefresh = false,
): Promise<BookRecord[]> {
  // There may be no key for this author; then the cache is neither read nor written.
  const key = getBookListCacheKey(userEmail);
  if (forceRefresh) {
    logger.debug("Forcing fresh fetch of book list (bypassing cache)");
    // Forgotten before the fetch, so that if the fetch fails the next call doesn't fall back on
    // the old list.
    await forgetBookList(userEmail);
  } else {
    const cached = key && (await cacheService.get<BookRecord[]>(key));
    // An empty list is truthy and counts as a hit, so an author without books doesn't cause a
    // fetch each time.
    if (cached) {
      logger.debug("Book list loaded from cache");
      return cached;
    }
  }
  const books = await ask("GET /api/books")(token, userEmail);
  if (key) await cacheService.set(key, books, { ttl: CACHE_TTLS.BOOK_LIST });
  return books;
}

export const getBookById = ask("GET /api/books/:bookId");

export async function createBook(
  book: NewBook,
  manuscript: File,
  token: string,
  userEmail?: UserEmail,
  deepAnalysis = false,
): Promise<BookRecord> {
  const body = bookForm(book, manuscript, deepAnalysis);
  const created = await ask("POST /api/books")(body, token, userEmail);
  // The created book is not added to the cached list; the next `getBooks` fetches it. If the
  // request fails, this line isn't reached and the list stays.
  await forgetBookList(userEmail);
  return created;
}

export async function createNewVersion(
  book: BookRecord,
  manuscript: File,
  token: string,
  userEmail?: UserEmail,
  deepAnalysis = false,
): Promise<BookRecord> {
  const body = bookForm(book, manuscript, deepAnalysis);
  // Handed over as a function, so that the request starts when this book's turn comes and not
  // before.
  return changeManuscript(book.id, () =>
    ask("POST /api/books/new-version")(body, token, userEmail),
  );
}

export async function updateBook(
  bookId: string,
  changes: Partial<BookRecord>,
  token: string,
  userEmail?: UserEmail,
): Promise<BookRecord> {
  // The same stripped fields go to the service and into the cache. { title: "Uno", isHydrated:
  // true } sends and caches the title alone.
  const body = sentFields(changes);
  const book = await ask("PUT /api/books/:bookId")(bookId, body, token, userEmail);
  await patchCachedBook(bookId, userEmail, (cached) => ({ ...cached, ...body }));
  return book;
}

export const deleteBook = thenForgetAll(ask("DELETE /api/books/:bookId"));

export const getBookManuscriptText = withRetries(2, 1000)("GET /api/books/:bookId/manuscript-text");

const bookForm = (book: NewBook, manuscript: File, deepAnalysis: boolean) =>
  formOf({
    manuscript,
    bookData: JSON.stringify(sentFields(book)),
    sender: windowName,
    deepAnalysis: deepAnalysis ? "true" : undefined,
  });

/** Without what only this page knows. */
function sentFields<Fields extends NewBook>({ file, isHydrated, ...sent }: Fields) {
  return sent;
}
