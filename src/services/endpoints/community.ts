import { type ApiRequestOptions, apiRequest } from "../request/apiRequest";
import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { getLocalUserEmail } from "../request/localUserEmail";
import { pathSegment } from "../request/pathSegment";

/** Lets other readers see the book. */
export const shareBookToCommunity = (
  bookId: string,
  share: Record<string, unknown>,
  token: string,
  userEmail?: string,
) => ask(BOOKS, token, userEmail, { method: "POST", body: { bookId, ...share } });

export const deleteSharedBook = async (bookId: string, token: string, userEmail?: string) =>
  ask(sharedBook(bookId), token, userEmail, { method: "DELETE" });

export const getCommunityBooks = async (token: string, userEmail?: string) =>
  listIn(await ask(BOOKS, token, userEmail));

export const getCommunityBookById = async (bookId: string, token: string, userEmail?: string) =>
  ask(sharedBook(bookId), token, userEmail);

export const getCommunityBookAnalysis = async (bookId: string, token: string, userEmail?: string) =>
  ask(sharedBook(bookId, "/analysis"), token, userEmail);

export const submitCommunityBookRating = async (
  bookId: string,
  rating: number,
  token: string,
  userEmail?: string,
): Promise<void> => {
  await ask(sharedBook(bookId, "/ratings"), token, userEmail, { method: "POST", body: { rating } });
};

/** Asks the author for a copy to read before the book is out. */
export const submitArcAccessRequest = async (
  bookId: string,
  message: string,
  token: string,
  userEmail?: string,
) => {
  const options = { method: "POST", body: { message } };
  return ask(sharedBook(bookId, "/access-requests"), token, userEmail, options);
};

interface ArcAccessRequests {
  pending: unknown[];
  previous: unknown[];
  downloads: unknown[];
}

export async function getArcAccessRequestsForAuthor(
  token: string,
  userEmail?: string,
): Promise<ArcAccessRequests> {
  const answer = await ask<unknown[] | Partial<ArcAccessRequests>>(
    `${REQUESTS}/incoming`,
    token,
    userEmail,
  );
  if (Array.isArray(answer)) return { pending: answer, previous: [], downloads: [] };
  return {
    pending: listIn(answer.pending),
    previous: listIn(answer.previous),
    downloads: listIn(answer.downloads),
  };
}

export const getIncomingArcAccessRequests = async (token: string, userEmail?: string) =>
  (await getArcAccessRequestsForAuthor(token, userEmail)).pending;

export const acceptArcAccessRequest = async (
  requestId: string,
  token: string,
  userEmail?: string,
) => ask(`${REQUESTS}/${pathSegment(requestId)}/accept`, token, userEmail, { method: "POST" });

export const declineArcAccessRequest = async (
  requestId: string,
  token: string,
  userEmail?: string,
) => ask(`${REQUESTS}/${pathSegment(requestId)}/decline`, token, userEmail, { method: "POST" });

export const getArcInbox = async (
  token: string,
  { unreadOnly, userEmail }: { unreadOnly?: boolean; userEmail?: string } = {},
) => listIn(await ask(unreadOnly ? `${INBOX}?unread=1` : INBOX, token, userEmail));

export const markArcInboxRead = async (notificationId: string, token: string, userEmail?: string) =>
  ask(`${INBOX}/${pathSegment(notificationId)}/read`, token, userEmail, { method: "POST" });

/** How far a reader is in a shared book, and what that reader thinks of it. */
type SharedReaderState = Record<string, unknown> & { rating?: number };

export async function getSharedReaderState(
  bookId: string,
  token: string,
  userEmail?: string,
): Promise<SharedReaderState | undefined> {
  const { state, myRating } = await ask<{ state?: SharedReaderState; myRating?: unknown }>(
    sharedBook(bookId, "/reader-state"),
    token,
    userEmail,
  );
  const hasRating = typeof myRating === "number" && myRating >= 1;
  return state && hasRating ? { ...state, rating: myRating } : state;
}

export async function saveSharedReaderState(
  bookId: string,
  body: SharedReaderState,
  token: string,
  userEmail?: string,
): Promise<SharedReaderState | undefined> {
  const path = sharedBook(bookId, "/reader-state");
  const options = { method: "PUT", body };
  return (await ask<{ state?: SharedReaderState }>(path, token, userEmail, options)).state;
}

export async function getReaderActivityForBook(
  bookId: string,
  token: string,
  userEmail?: string,
): Promise<unknown[]> {
  const path = sharedBook(bookId, "/reader-activity");
  return (await ask<{ readers?: unknown[] }>(path, token, userEmail)).readers ?? [];
}

export const getReaderActivityDetail = async (
  bookId: string,
  readerId: string,
  token: string,
  userEmail?: string,
) => ask(sharedBook(bookId, `/reader-activity/${pathSegment(readerId)}`), token, userEmail);

export async function getCommunityBookFile(
  bookId: string,
  token: string,
  userEmail?: string,
  mode = "download",
): Promise<{ blob: Blob; contentType: string; fileName: string }> {
  const path = sharedBook(bookId, `/download?mode=${encodeURIComponent(mode)}`);
  const response = await fetchFromService(path, {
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

const BOOKS = "/api/community/books";
const REQUESTS = "/api/community/access-requests";
const INBOX = "/api/user/arc-inbox";

const sharedBook = (bookId: string, rest = "") => `${BOOKS}/${pathSegment(bookId)}${rest}`;

const ask = <Answer = unknown>(
  path: string,
  token: string,
  userEmail?: string,
  options: ApiRequestOptions = {},
) => apiRequest<Answer>(path, options, token, 3, 1000, userEmail);

const listIn = (answer: unknown): unknown[] => (Array.isArray(answer) ? answer : []);
