import type { UserEmail } from "../records/userProfile";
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
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", body: { bookId, ...share } } as const;
  return ask("/api/community/books", options, token, userEmail);
};

export const deleteSharedBook = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/community/books/:bookId", { method: "DELETE", params: { bookId } }, token, userEmail);

export const getCommunityBooks = async (token: string, userEmail?: UserEmail) =>
  listIn(await ask("/api/community/books", {}, token, userEmail));

export const getCommunityBookById = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/community/books/:bookId", { params: { bookId } }, token, userEmail);

export const getCommunityBookAnalysis = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/community/books/:bookId/analysis", { params: { bookId } }, token, userEmail);

export const submitCommunityBookRating = async (
  bookId: string,
  rating: number,
  token: string,
  userEmail?: UserEmail,
): Promise<void> => {
  const options = { method: "POST", params: { bookId }, body: { rating } } as const;
  await ask("/api/community/books/:bookId/ratings", options, token, userEmail);
};

/** Asks the author for a copy to read before the book is out. */
export const submitArcAccessRequest = (
  bookId: string,
  message: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", params: { bookId }, body: { message } } as const;
  return ask("/api/community/books/:bookId/access-requests", options, token, userEmail);
};

interface ArcAccessRequests {
  pending: unknown[];
  previous: unknown[];
  downloads: unknown[];
}

export async function getArcAccessRequestsForAuthor(
  token: string,
  userEmail?: UserEmail,
): Promise<ArcAccessRequests> {
  const answer = await ask("/api/community/access-requests/incoming", {}, token, userEmail);
  if (Array.isArray(answer)) return { pending: answer, previous: [], downloads: [] };
  return {
    pending: listIn(answer.pending),
    previous: listIn(answer.previous),
    downloads: listIn(answer.downloads),
  };
}

export const getIncomingArcAccessRequests = async (token: string, userEmail?: UserEmail) =>
  (await getArcAccessRequestsForAuthor(token, userEmail)).pending;

export const acceptArcAccessRequest = (requestId: string, token: string, userEmail?: UserEmail) => {
  const options = { method: "POST", params: { requestId } } as const;
  return ask("/api/community/access-requests/:requestId/accept", options, token, userEmail);
};

export const declineArcAccessRequest = (
  requestId: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", params: { requestId } } as const;
  return ask("/api/community/access-requests/:requestId/decline", options, token, userEmail);
};

export const getArcInbox = async (
  token: string,
  { unreadOnly, userEmail }: { unreadOnly?: boolean; userEmail?: UserEmail } = {},
) => {
  const path = unreadOnly ? "/api/user/arc-inbox?unread=1" : "/api/user/arc-inbox";
  return listIn(await ask(path, {}, token, userEmail));
};

export const markArcInboxRead = (notificationId: string, token: string, userEmail?: UserEmail) => {
  const options = { method: "POST", params: { notificationId } } as const;
  return ask("/api/user/arc-inbox/:notificationId/read", options, token, userEmail);
};

export async function getSharedReaderState(
  bookId: string,
  token: string,
  userEmail?: UserEmail,
): Promise<SharedReaderState | undefined> {
  const path = "/api/community/books/:bookId/reader-state";
  const { state, myRating } = await ask(path, { params: { bookId } }, token, userEmail);
  const hasRating = typeof myRating === "number" && myRating >= 1;
  return state && hasRating ? { ...state, rating: myRating } : state;
}

export async function saveSharedReaderState(
  bookId: string,
  body: SharedReaderState,
  token: string,
  userEmail?: UserEmail,
): Promise<SharedReaderState | undefined> {
  const path = "/api/community/books/:bookId/reader-state";
  const options = { method: "PUT", params: { bookId }, body } as const;
  return (await ask(path, options, token, userEmail)).state;
}

export async function getReaderActivityForBook(
  bookId: string,
  token: string,
  userEmail?: UserEmail,
): Promise<unknown[]> {
  const path = "/api/community/books/:bookId/reader-activity";
  return (await ask(path, { params: { bookId } }, token, userEmail)).readers ?? [];
}

export const getReaderActivityDetail = (
  bookId: string,
  readerId: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const path = "/api/community/books/:bookId/reader-activity/:readerId";
  return ask(path, { params: { bookId, readerId } }, token, userEmail);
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
