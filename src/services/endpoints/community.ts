/*
 * Shares books with other readers and handles what follows: ratings, requests for advance copies,
 * the inbox, reading state and downloads. Calls that answer data go through `ask`, and several
 * wrappers bring the answer into a steady shape, with `listIn` putting an empty list where none
 * came. The download needs the raw response for its bytes and headers, so it uses
 * `fetchFromService` and sets credentials and errors itself.
 */
import type { Credentials, UserEmail } from "../records/userProfile";
import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { getLocalUserEmail } from "../request/localUserEmail";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";
import type { AccessRequests, ReaderState } from "../serviceRequests";

const ask = withRetries(3, 1000);

/** Lets other readers see the book. */
export const shareBookToCommunity = (
  bookId: string,
  share: Record<string, unknown>,
  ...author: Credentials
) => ask("POST /api/community/books")({ bookId, ...share }, ...author);

export const deleteSharedBook = ask("DELETE /api/community/books/:bookId");
export const getCommunityBookById = ask("GET /api/community/books/:bookId");
export const getCommunityBookAnalysis = ask("GET /api/community/books/:bookId/analysis");

/**
 * An answer that isn't a list becomes an empty one; a failed request still rejects.
 */
export const getCommunityBooks = async (...author: Credentials) =>
  listIn(await ask("GET /api/community/books")(...author));

export async function submitCommunityBookRating(
  bookId: string,
  rating: number,
  ...author: Credentials
): Promise<void> {
  await ask("POST /api/community/books/:bookId/ratings")(bookId, { rating }, ...author);
}

/** Asks the author for a copy to read before the book is out. */
export const submitArcAccessRequest = (bookId: string, message: string, ...author: Credentials) =>
  ask("POST /api/community/books/:bookId/access-requests")(bookId, { message }, ...author);

export async function getArcAccessRequestsForAuthor(...author: Credentials) {
  const answer = await ask("GET /api/community/access-requests/incoming")(...author);
  // The service may answer a bare list, which counts as pending, or an object of lists. [a, b]
  // becomes { pending: [a, b], previous: [], downloads: [] }.
  const lists: AccessRequests = Array.isArray(answer) ? { pending: answer } : answer;
  return {
    pending: listIn(lists.pending),
    previous: listIn(lists.previous),
    downloads: listIn(lists.downloads),
  };
}

export const getIncomingArcAccessRequests = async (...author: Credentials) =>
  (await getArcAccessRequestsForAuthor(...author)).pending;

export const acceptArcAccessRequest = ask("POST /api/community/access-requests/:requestId/accept");
export const declineArcAccessRequest = ask(
  "POST /api/community/access-requests/:requestId/decline",
);

/**
 * The options default to an empty object, so a call with just the token answers the whole inbox.
 */
export const getArcInbox = async (
  token: string,
  { unreadOnly, userEmail }: { unreadOnly?: boolean; userEmail?: UserEmail } = {},
) => {
  const name = unreadOnly ? "GET /api/user/arc-inbox?unread=1" : "GET /api/user/arc-inbox";
  return listIn(await ask(name)(token, userEmail));
};

export const markArcInboxRead = ask("POST /api/user/arc-inbox/:notificationId/read");

/**
 * The reader's own rating comes beside the state and is put into it here. A `myRating` of 4
 * overrides `state.rating`; 0 or a missing one leaves the state as it came. Without a state the
 * rating is dropped too.
 */
export async function getSharedReaderState(bookId: string, ...author: Credentials) {
  const request = ask("GET /api/community/books/:bookId/reader-state");
  const { state, myRating } = await request(bookId, ...author);
  const hasRating = typeof myRating === "number" && myRating >= 1;
  return state && hasRating ? { ...state, rating: myRating } : state;
}

export async function saveSharedReaderState(
  bookId: string,
  state: ReaderState,
  ...author: Credentials
) {
  const request = ask("PUT /api/community/books/:bookId/reader-state");
  return (await request(bookId, state, ...author)).state;
}

export async function getReaderActivityForBook(bookId: string, ...author: Credentials) {
  const request = ask("GET /api/community/books/:bookId/reader-activity");
  return (await request(bookId, ...author)).readers ?? [];
}

export const getReaderActivityDetail = ask(
  "GET /api/community/books/:bookId/reader-activity/:readerId",
);

/**
 * An empty or missing `userEmail` is replaced by the locally known one. On refusal the service's
 * text becomes the error, or a fixed sentence when that text is empty.
 */
export async function getCommunityBookFile(
  bookId: string,
  token: string,
  userEmail?: UserEmail,
  mode = "download",
): Promise<{ blob: Blob; contentType: string; fileName: string }> {
  const path = "/api/community/books/:bookId/download?mode=:mode";
  const response = await fetchFromService(serviceUrl(path, [bookId, mode]), {
    headers: credentialHeaders(token, userEmail || getLocalUserEmail()),
    credentials: "include",
  });
  if (!response.ok) {
    throw new Error((await response.text()) || "Failed to download community book.");
  }
  // A missing header becomes an empty string, so the pattern below finds nothing and the name
  // falls back to one made from the book's id. The pattern stops at a quote or semicolon:
  // filename="a b.pdf" gives a b.pdf.
  const disposition = response.headers.get("Content-Disposition") ?? "";
  return {
    blob: await response.blob(),
    contentType: response.headers.get("Content-Type") ?? "application/pdf",
    fileName: /filename="?([^";]+)/i.exec(disposition)?.[1] ?? `shared-book-${bookId}`,
  };
}

const listIn = (answer: unknown): unknown[] => (Array.isArray(answer) ? answer : []);
