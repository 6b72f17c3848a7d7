import type { UserEmail } from "../records/userProfile";
import { getLocalUserEmail } from "../request/localUserEmail";

/** How long an answer is good, in seconds. */
export const CACHE_TTLS = {
  MANUSCRIPT_FILE: 86_400,
  ANALYSIS_RESULTS: 604_800,
  USER_PROFILE: 1800,
  BOOK_LIST: 300,
  GENRE_ANALYSIS: 86_400,
  CRITIC_RESPONSES: 604_800,
  SETTINGS: 3600,
} as const;

/** None is ever made from a session token. */
export const cacheKeys = {
  manuscript: (bookId: string) => `manuscript_${bookId}`,
  analysis: (bookId: string, pageNumber: number, criticId: string) =>
    `analysis_${bookId}_${pageNumber}_${criticId}`,
  userProfile: (userEmail: string) => `user_profile_${userEmail}`,
  bookList: (identity: string) => `book_list_${identity}`,
  /** By the book, or by the hash of a file that is no book yet. */
  genreAnalysis: (bookIdOrHash: string) => `genre_analysis_${bookIdOrHash}`,
  settings: (userEmail: string) => `settings_${userEmail}`,
  book: (bookId: string) => `book_${bookId}`,
  thumbnail: (bookId: string) => `thumbnail_${bookId}`,
};

/** Without an e-mail nobody knows whose books they are: then the list is not cached. */
export function getBookListCacheKey(userEmail?: UserEmail): string | undefined {
  const identity = userEmail || getLocalUserEmail();
  return identity && cacheKeys.bookList(identity);
}
