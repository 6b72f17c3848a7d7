/*
 * Starts, watches, reads and resets analyses on the service, and keeps the local caches in step
 * with them. Manuscripts travel as forms, other input as plain objects. Results that arrive at
 * once are merged into the cached book list through `patchCachedBook`, while the resets go through
 * `thenForgetAll`. Genre answers have a cache entry of their own, and background jobs are followed
 * through `watch`, which keeps the browser's HTTP cache out of it.
 */
import { patchCachedBook, thenForgetAll } from "../cache/cachedBooks";
import { CACHE_TTLS, cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { digestOf } from "../digestOf";
import { logger } from "../logger";
import type { AnalysisOptions } from "../records/analysisOptions";
import type { BookRecord } from "../records/bookRecord";
import type { ManuscriptAnalysis } from "../records/manuscriptAnalysis";
import type { Credentials, UserEmail } from "../records/userProfile";
import { formOf } from "../request/formOf";
import { withRetries } from "../request/withRetries";

/**
 * The usual policy. A function that calls `withRetries` itself needs other numbers or an abort
 * signal.
 */
const ask = withRetries(3, 1000);
/** What changes while it is watched is fetched anew each time. */
const watch = (retries: number, delay: number) =>
  withRetries(retries, delay, { cache: "no-store" });

/**
 * Starts the analysis of the whole manuscript. An answer whose `status` is "accepted" means that it
 * goes on in the background; any other one holds results.
 */
export async function analyzeManuscript(
  bookId: string,
  manuscript: File,
  analysisOptions: AnalysisOptions,
  criticId: string,
  genre: string,
  sensitivityLens: string,
  language: string,
  token: string,
  userEmail?: UserEmail,
  force = false,
  deepAnalysis = false,
  criticTone?: number,
  criticToneTargets?: Record<string, unknown>,
): Promise<ManuscriptAnalysis> {
  // Fields that are undefined stay out of the form, so a flag that is off is absent and not
  // "false". `criticTone` is checked by its type because 0 is a valid tone: it goes out as "0",
  // where a check for truth would drop it.
  const body = formOf({
    manuscript,
    analysisOptions: JSON.stringify(analysisOptions),
    criticId,
    genre,
    sensitivityLens,
    language,
    force: force ? "true" : undefined,
    deepAnalysis: deepAnalysis ? "true" : undefined,
    criticTone: typeof criticTone === "number" ? String(criticTone) : undefined,
    criticToneTargets: criticToneTargets && JSON.stringify(criticToneTargets),
  });
  // No retries here, unlike `ask`: a start that fails goes straight to the caller and is not sent
  // a second time.
  const request = withRetries(0, 1000)("POST /api/books/:bookId/analyze-manuscript");
  const answer = await request(bookId, body, token, userEmail);
  // Must come before the merge, or `status: "accepted"` and whatever else came with it would land
  // in the cached analysis as if they were results.
  if (answer.status === "accepted") return answer;
  // Merges one level deep: fields in the answer replace the cached ones, the others stay. A cached
  // { worldMap, fullCritique } and an answer { nlpAnalysis } give all three. A book without an
  // analysis so far simply gets the answer's fields.
  const isPatched = await patchCachedBook(bookId, userEmail, (book) => ({
    ...book,
    manuscriptAnalysis: { ...book.manuscriptAnalysis, ...answer },
  }));
  if (isPatched) {
    logger.debug("Updated cached book list with manuscript analysis results", { bookId });
  }
  return answer;
}

/**
 * A failed poll is not retried here, so the caller sees it at once and decides when to ask again.
 */
export const getBookStatus = watch(0, 0)("GET /api/books/:bookId/status");

export const startBatchAnalysis = (criticId: string, bookId: string, ...author: Credentials) =>
  withRetries(2, 1000)("POST /api/analyze-batch/start")({ criticId, bookId }, ...author);

export const getBatchAnalysisStatus = watch(0, 0)("GET /api/analyze-batch/status/:jobId");
export const getBatchAnalysisResult = watch(1, 1000)("GET /api/analyze-batch/result/:jobId");

export const resumeBatchAnalysis = (bookId: string, ...author: Credentials) =>
  ask("POST /api/analyze-batch-resume")({ bookId }, ...author);

export const analyzeBatch = (
  manuscript: File,
  criticId: string,
  bookId: string,
  token: string,
  userEmail?: UserEmail,
  signal?: AbortSignal,
) => {
  // `signal` belongs to the retry policy and not to the route's values, so the request is built
  // anew for each call.
  const body = formOf({ manuscript, criticId, bookId });
  return withRetries(3, 1000, { signal })("POST /api/analyze-batch")(body, token, userEmail);
};

/**
 * Looks in the cache first, by the book's id, or by the digest of the bytes where there is no id,
 * so that the same file is found again without one. An empty `bookId` counts as none.
 */
export async function analyzeGenre(
  manuscript: File,
  token: string,
  userEmail?: UserEmail,
  bookId?: string,
): Promise<BookRecord["genreAnalysis"]> {
  type Genre = NonNullable<BookRecord["genreAnalysis"]>;
  const key = cacheKeys.genreAnalysis(bookId || (await digestOf(manuscript)));
  const cached = await cacheService.get<Genre>(key);
  if (cached) {
    logger.debug("Genre analysis loaded from cache");
    return cached;
  }
  const body = formOf({ manuscript, bookId: bookId || undefined });
  const genre = await ask("POST /api/analyze-genre")(body, token, userEmail);
  // Reached only when the request succeeded, so a failure leaves no entry and the next call asks
  // again.
  await cacheService.set(key, genre, { ttl: CACHE_TTLS.GENRE_ANALYSIS });
  return genre;
}

export const analyzePdf = (
  manuscript: File,
  token: string,
  userEmail?: UserEmail,
  bookId?: string,
) => {
  const body = formOf({ manuscript, bookId: bookId || undefined });
  return ask("POST /api/analyze-pdf")(body, token, userEmail);
};

/**
 * The cache is patched with the `results` that were sent, not with the book that came back. Each
 * field is replaced whole: a `manuscriptAnalysis` given here takes the place of the cached one,
 * where `analyzeManuscript` merges into it.
 */
export async function saveAnalysisResults(
  bookId: string,
  results: Partial<BookRecord>,
  token: string,
  userEmail?: UserEmail,
): Promise<BookRecord> {
  const request = ask("POST /api/books/:bookId/analysis");
  const book = await request(bookId, results, token, userEmail);
  if (await patchCachedBook(bookId, userEmail, (cached) => ({ ...cached, ...results }))) {
    logger.debug("Updated cached book list with new analysis data", { bookId });
  }
  return book;
}

/**
 * A reset takes data away, which a patch that spreads new fields over old ones can't express;
 * hence the cached books are forgotten.
 */
export const resetBookAnalysis = thenForgetAll(ask("DELETE /api/manuscripts/:bookId/analysis"));
export const resetAdvancedAnalysisOnly = thenForgetAll(
  ask("DELETE /api/manuscripts/:bookId/analysis/advanced"),
);

export const chatWithCritic = (
  bookId: string,
  message: string,
  criticId: string,
  ...author: Credentials
) => ask("POST /api/books/:bookId/chat-critic")(bookId, { message, criticId }, ...author);

/**
 * Takes its values in the order of the route: the book's id, the critic's id, then the
 * credentials.
 */
export const getConversationHistory = ask("GET /api/books/:bookId/conversation/:criticId");
export const clearConversationHistory = ask("DELETE /api/books/:bookId/conversation/:criticId");

export const runPublishingChecks = (
  bookId: string,
  token: string,
  userEmail: UserEmail | undefined,
  dimensions: unknown,
) => ask("POST /api/books/:bookId/publishing-checks")(bookId, { dimensions }, token, userEmail);

export const getBookNotes = ask("GET /api/books/:bookId/notes");
