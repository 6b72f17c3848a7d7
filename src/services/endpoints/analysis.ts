import { forgetBookAndAnalysis, patchCachedBook } from "../cache/cachedBooks";
import { CACHE_TTLS, cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { digestOf } from "../digestOf";
import { logger } from "../logger";
import type { AnalysisOptions } from "../records/analysisOptions";
import type { BatchJobStatus, BookStatus } from "../records/analysisStatus";
import type { BookRecord } from "../records/bookRecord";
import type { ManuscriptAnalysis } from "../records/manuscriptAnalysis";
import { apiRequest } from "../request/apiRequest";
import { pathSegment } from "../request/pathSegment";
import { bookPath } from "./books";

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
  userEmail?: string,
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
  const path = bookPath(bookId, "/analyze-manuscript");
  const options = { method: "POST", body };
  const answer = await apiRequest<ManuscriptAnalysis>(path, options, token, 0, 1000, userEmail);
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

export const getBookStatus = async (bookId: string, token: string, userEmail?: string) =>
  apiRequest<BookStatus>(bookPath(bookId, "/status"), UNCACHED, token, 0, 0, userEmail);

export const startBatchAnalysis = (
  criticId: string,
  bookId: string,
  token: string,
  userEmail?: string,
) => {
  const options = { method: "POST", body: { criticId, bookId } };
  const path = "/api/analyze-batch/start";
  return apiRequest<{ jobId: string }>(path, options, token, 2, 1000, userEmail);
};

export const getBatchAnalysisStatus = async (jobId: string, token: string, userEmail?: string) => {
  const path = `/api/analyze-batch/status/${pathSegment(jobId)}`;
  return apiRequest<BatchJobStatus>(path, UNCACHED, token, 0, 0, userEmail);
};

export const getBatchAnalysisResult = async (jobId: string, token: string, userEmail?: string) => {
  const path = `/api/analyze-batch/result/${pathSegment(jobId)}`;
  return apiRequest(path, UNCACHED, token, 1, 1000, userEmail);
};

export const resumeBatchAnalysis = (bookId: string, token: string, userEmail?: string) => {
  const options = { method: "POST", body: { bookId } };
  return apiRequest("/api/analyze-batch-resume", options, token, 3, 1000, userEmail);
};

export const analyzeBatch = (
  manuscript: File,
  criticId: string,
  bookId: string,
  token: string,
  userEmail?: string,
  signal?: AbortSignal,
) => {
  const options = { method: "POST", body: formOf({ manuscript, criticId, bookId }) };
  return apiRequest("/api/analyze-batch", options, token, 3, 1000, userEmail, signal);
};

export async function analyzeGenre(
  manuscript: File,
  token: string,
  userEmail?: string,
  bookId?: string,
): Promise<BookRecord["genreAnalysis"]> {
  type Genre = NonNullable<BookRecord["genreAnalysis"]>;
  const key = cacheKeys.genreAnalysis(bookId || (await digestOf(manuscript)));
  const cached = await cacheService.get<Genre>(key);
  if (cached) {
    logger.debug("Genre analysis loaded from cache");
    return cached;
  }
  const options = { method: "POST", body: formOf({ manuscript, bookId: bookId || undefined }) };
  const path = "/api/analyze-genre";
  const genre = await apiRequest<Genre>(path, options, token, 3, 1000, userEmail);
  await cacheService.set(key, genre, { ttl: CACHE_TTLS.GENRE_ANALYSIS });
  return genre;
}

export const analyzePdf = (
  manuscript: File,
  token: string,
  userEmail?: string,
  bookId?: string,
) => {
  const options = { method: "POST", body: formOf({ manuscript, bookId: bookId || undefined }) };
  return apiRequest("/api/analyze-pdf", options, token, 3, 1000, userEmail);
};

export async function saveAnalysisResults(
  bookId: string,
  results: Partial<BookRecord>,
  token: string,
  userEmail?: string,
): Promise<BookRecord> {
  const path = bookPath(bookId, "/analysis");
  const options = { method: "POST", body: results };
  const book = await apiRequest<BookRecord>(path, options, token, 3, 1000, userEmail);
  if (await patchCachedBook(bookId, userEmail, (cached) => ({ ...cached, ...results }))) {
    logger.debug("Updated cached book list with new analysis data", { bookId });
  }
  return book;
}

export const resetBookAnalysis = (bookId: string, token: string, userEmail?: string) =>
  resetAnalysis(bookId, "/analysis", token, userEmail);

export const resetAdvancedAnalysisOnly = (bookId: string, token: string, userEmail?: string) =>
  resetAnalysis(bookId, "/analysis/advanced", token, userEmail);

export const chatWithCritic = async (
  bookId: string,
  message: string,
  criticId: string,
  token: string,
  userEmail?: string,
) => {
  const options = { method: "POST", body: { message, criticId } };
  return apiRequest(bookPath(bookId, "/chat-critic"), options, token, 3, 1000, userEmail);
};

export const getConversationHistory = async (
  bookId: string,
  criticId: string,
  token: string,
  userEmail?: string,
) => apiRequest(conversationPath(bookId, criticId), {}, token, 3, 1000, userEmail);

export const clearConversationHistory = async (
  bookId: string,
  criticId: string,
  token: string,
  userEmail?: string,
) => {
  const options = { method: "DELETE" };
  return apiRequest(conversationPath(bookId, criticId), options, token, 3, 1000, userEmail);
};

export const runPublishingChecks = async (
  bookId: string,
  token: string,
  userEmail: string | undefined,
  dimensions: unknown,
) => {
  const options = { method: "POST", body: { dimensions } };
  return apiRequest(bookPath(bookId, "/publishing-checks"), options, token, 3, 1000, userEmail);
};

export const getBookNotes = async (bookId: string, token: string, userEmail?: string) =>
  apiRequest(bookPath(bookId, "/notes"), {}, token, 3, 1000, userEmail);

/** What changes while it is watched is fetched anew each time. */
const UNCACHED = { cache: "no-store" } as const;

async function resetAnalysis(bookId: string, rest: string, token: string, userEmail?: string) {
  const path = `/api/manuscripts/${pathSegment(bookId)}${rest}`;
  const answer = await apiRequest(path, { method: "DELETE" }, token, 3, 1000, userEmail);
  await forgetBookAndAnalysis(bookId, userEmail);
  return answer;
}

const conversationPath = (bookId: string, criticId: string) =>
  bookPath(bookId, `/conversation/${pathSegment(criticId)}`);

/** A part without a value is left out. */
function formOf(parts: Record<string, File | string | undefined>): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(parts)) {
    if (value !== undefined) form.append(name, value);
  }
  return form;
}
