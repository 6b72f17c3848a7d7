import type { Credentials, UserEmail } from "../records/userProfile";
import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { getLocalUserEmail } from "../request/localUserEmail";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";
import type { SharedReaderState } from "../serviceRequests";

const ask = withRetries(3, 1000);

/** Lets other readers see the book. */
export const shareBookToCommunity = (
  bookId: string,
  share: Record<string, unknown>,
  ...author: Credentials
) => ask("POST /api/community/books", { body: { bookId, ...share } }, ...author);

export const deleteSharedBook = (bookId: string, ...author: Credentials) =>
  ask("DELETE /api/community/books/:bookId", { bookId }, ...author);

export const getCommunityBooks = async (...author: Credentials) =>
  listIn(await ask("GET /api/community/books", {}, ...author));

export const getCommunityBookById = (bookId: string, ...author: Credentials) =>
  ask("GET /api/community/books/:bookId", { bookId }, ...author);

export const getCommunityBookAnalysis = (bookId: string, ...author: Credentials) =>
  ask("GET /api/community/books/:bookId/analysis", { bookId }, ...author);

export async function submitCommunityBookRating(
  bookId: string,
  rating: number,
  ...author: Credentials
): Promise<void> {
  await ask("POST /api/community/books/:bookId/ratings", { bookId, body: { rating } }, ...author);
}

/** Asks the author for a copy to read before the book is out. */
export const submitArcAccessRequest = (bookId: string, message: string, ...author: Credentials) => {
  const name = "POST /api/community/books/:bookId/access-requests";
  return ask(name, { bookId, body: { message } }, ...author);
};

interface ArcAccessRequests {
  pending: unknown[];
  previous: unknown[];
  downloads: unknown[];
}

export async function getArcAccessRequestsForAuthor(
  ...author: Credentials
): Promise<ArcAccessRequests> {
  const answer = await ask("GET /api/community/access-requests/incoming", {}, ...author);
  if (Array.isArray(answer)) return { pending: answer, previous: [], downloads: [] };
  return {
    pending: listIn(answer.pending),
    previous: listIn(answer.previous),
    downloads: listIn(answer.downloads),
  };
}

export const getIncomingArcAccessRequests = async (...author: Credentials) =>
  (await getArcAccessRequestsForAuthor(...author)).pending;

export const acceptArcAccessRequest = (requestId: string, ...author: Credentials) =>
  ask("POST /api/community/access-requests/:requestId/accept", { requestId }, ...author);

export const declineArcAccessRequest = (requestId: string, ...author: Credentials) =>
  ask("POST /api/community/access-requests/:requestId/decline", { requestId }, ...author);

export const getArcInbox = async (
  token: string,
  { unreadOnly, userEmail }: { unreadOnly?: boolean; userEmail?: UserEmail } = {},
) => {
  const name = unreadOnly ? "GET /api/user/arc-inbox?unread=1" : "GET /api/user/arc-inbox";
  return listIn(await ask(name, {}, token, userEmail));
};

export const markArcInboxRead = (notificationId: string, ...author: Credentials) =>
  ask("POST /api/user/arc-inbox/:notificationId/read", { notificationId }, ...author);

export async function getSharedReaderState(bookId: string, ...author: Credentials) {
  const name = "GET /api/community/books/:bookId/reader-state";
  const { state, myRating } = await ask(name, { bookId }, ...author);
  const hasRating = typeof myRating === "number" && myRating >= 1;
  return state && hasRating ? { ...state, rating: myRating } : state;
}

export const saveSharedReaderState = async (
  bookId: string,
  body: SharedReaderState,
  ...author: Credentials
) =>
  (await ask("PUT /api/community/books/:bookId/reader-state", { bookId, body }, ...author)).state;

export async function getReaderActivityForBook(bookId: string, ...author: Credentials) {
  const name = "GET /api/community/books/:bookId/reader-activity";
  return (await ask(name, { bookId }, ...author)).readers ?? [];
}

export const getReaderActivityDetail = (
  bookId: string,
  readerId: string,
  ...author: Credentials
) => {
  const name = "GET /api/community/books/:bookId/reader-activity/:readerId";
  return ask(name, { bookId, readerId }, ...author);
};

export async function getCommunityBookFile(
  bookId: string,
  token: string,
  userEmail?: UserEmail,
  mode = "download",
): Promise<{ blob: Blob; contentType: string; fileName: string }> {
  const path = "/api/community/books/:bookId/download?mode=:mode";
  const response = await fetchFromService(serviceUrl(path, { bookId, mode }), {
    headers: credentialHeaders(token, userEmail || getLocalUserEmail()),
    credentials: "include",
  });
  if (!response.ok) {
    throw new Error((await response.text()) || "Failed to download community book.");
  }
  const disposition = response.headers.get("Content-Disposition") ?? "";
  return {
    blob: await response.blob(),
    contentType: response.headers.get("Content-Type") ?? "application/pdf",
    fileName: /filename="?([^";]+)/i.exec(disposition)?.[1] ?? `shared-book-${bookId}`,
  };
}

const listIn = (answer: unknown): unknown[] => (Array.isArray(answer) ? answer : []);
