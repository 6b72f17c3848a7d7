import { forgetBookAndAnalysis, patchCachedBook } from "../cache/cachedBooks";
import { CACHE_TTLS, cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { digestOf } from "../digestOf";
import { logger } from "../logger";
import type { AnalysisOptions } from "../records/analysisOptions";
import type { BookRecord } from "../records/bookRecord";
import type { ManuscriptAnalysis } from "../records/manuscriptAnalysis";
import type { UserEmail } from "../records/userProfile";
import { apiRequest } from "../request/apiRequest";
import { formOf } from "../request/formOf";
import { withRetries } from "../request/withRetries";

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
  const path = "/api/books/:bookId/analyze-manuscript";
  const options = { method: "POST", params: { bookId }, body } as const;
  const answer = await apiRequest(path, options, token, 0, 1000, userEmail);
  if (answer.status === "accepted") return answer;
  const isPatched = await patchCachedBook(bookId, userEmail, (book) => ({
    ...book,
    manuscriptAnalysis: { ...book.manuscriptAnalysis, ...answer },
  }));
  if (isPatched) {
    logger.debug("Updated cached book list with manuscript analysis results", { bookId });
  }
  return answer;
}

export const getBookStatus = (bookId: string, token: string, userEmail?: UserEmail) => {
  const options = { params: { bookId }, ...UNCACHED };
  return apiRequest("/api/books/:bookId/status", options, token, 0, 0, userEmail);
};

export const startBatchAnalysis = (
  criticId: string,
  bookId: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", body: { criticId, bookId } } as const;
  return apiRequest("/api/analyze-batch/start", options, token, 2, 1000, userEmail);
};

export const getBatchAnalysisStatus = (jobId: string, token: string, userEmail?: UserEmail) => {
  const options = { params: { jobId }, ...UNCACHED };
  return apiRequest("/api/analyze-batch/status/:jobId", options, token, 0, 0, userEmail);
};

export const getBatchAnalysisResult = (jobId: string, token: string, userEmail?: UserEmail) => {
  const options = { params: { jobId }, ...UNCACHED };
  return apiRequest("/api/analyze-batch/result/:jobId", options, token, 1, 1000, userEmail);
};

export const resumeBatchAnalysis = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/analyze-batch-resume", { method: "POST", body: { bookId } }, token, userEmail);

export const analyzeBatch = (
  manuscript: File,
  criticId: string,
  bookId: string,
  token: string,
  userEmail?: UserEmail,
  signal?: AbortSignal,
) => {
  const options = { method: "POST", body: formOf({ manuscript, criticId, bookId }) } as const;
  return apiRequest("/api/analyze-batch", options, token, 3, 1000, userEmail, signal);
};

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
  const genre = await ask("/api/analyze-genre", { method: "POST", body }, token, userEmail);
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
  return ask("/api/analyze-pdf", { method: "POST", body }, token, userEmail);
};

export async function saveAnalysisResults(
  bookId: string,
  results: Partial<BookRecord>,
  token: string,
  userEmail?: UserEmail,
): Promise<BookRecord> {
  const options = { method: "POST", params: { bookId }, body: results } as const;
  const book = await ask("/api/books/:bookId/analysis", options, token, userEmail);
  if (await patchCachedBook(bookId, userEmail, (cached) => ({ ...cached, ...results }))) {
    logger.debug("Updated cached book list with new analysis data", { bookId });
  }
  return book;
}

export const resetBookAnalysis = (bookId: string, token: string, userEmail?: UserEmail) =>
  resetAnalysis(bookId, "/api/manuscripts/:bookId/analysis", token, userEmail);

export const resetAdvancedAnalysisOnly = (bookId: string, token: string, userEmail?: UserEmail) =>
  resetAnalysis(bookId, "/api/manuscripts/:bookId/analysis/advanced", token, userEmail);

export const chatWithCritic = (
  bookId: string,
  message: string,
  criticId: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", params: { bookId }, body: { message, criticId } } as const;
  return ask("/api/books/:bookId/chat-critic", options, token, userEmail);
};

export const getConversationHistory = (
  bookId: string,
  criticId: string,
  token: string,
  userEmail?: UserEmail,
) => ask(CONVERSATION, { params: { bookId, criticId } }, token, userEmail);

export const clearConversationHistory = (
  bookId: string,
  criticId: string,
  token: string,
  userEmail?: UserEmail,
) => ask(CONVERSATION, { method: "DELETE", params: { bookId, criticId } }, token, userEmail);

export const runPublishingChecks = (
  bookId: string,
  token: string,
  userEmail: UserEmail | undefined,
  dimensions: unknown,
) => {
  const options = { method: "POST", params: { bookId }, body: { dimensions } } as const;
  return ask("/api/books/:bookId/publishing-checks", options, token, userEmail);
};

export const getBookNotes = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/books/:bookId/notes", { params: { bookId } }, token, userEmail);

const ask = withRetries(3, 1000);

const CONVERSATION = "/api/books/:bookId/conversation/:criticId";

/** What changes while it is watched is fetched anew each time. */
const UNCACHED = { cache: "no-store" } as const;

async function resetAnalysis(
  bookId: string,
  path: `/api/manuscripts/:bookId/analysis${"" | "/advanced"}`,
  token: string,
  userEmail?: UserEmail,
) {
  const options = { method: "DELETE", params: { bookId } } as const;
  const answer = await ask(path, options, token, userEmail);
  await forgetBookAndAnalysis(bookId, userEmail);
  return answer;
}
