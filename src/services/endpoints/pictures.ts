/*
 * Asks the service for a character's avatar or a book's cover, or uploads a cover that the author
 * has. The two generating calls go through `withRetries`, while the upload uses `fetchFromService`
 * directly, because its body is a form, and so reads the answer and words the error itself.
 */
import type { Credentials, UserEmail } from "../records/userProfile";
import { messageIn, parseAnswer } from "../request/answerText";
import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { formOf } from "../request/formOf";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";

/** Service credits that one generated cover costs. */
export const COVER_GENERATION_TOKEN_COST = 2;

/** A cover takes minutes, and asking again at once would pay twice. */
const COVER_RETRY_DELAY_MS = 120_000;

export const generateCharacterAvatar = (
  bookId: string,
  characterId: string,
  ...author: Credentials
) => {
  const request = withRetries(3, 1000)("POST /api/books/:bookId/characters/:characterId/avatar");
  return request(bookId, characterId, { noText: true }, ...author);
};

export const generateBookCover = (
  bookId: string,
  token: string,
  about: Record<string, unknown> = {},
  userEmail?: UserEmail,
) => {
  // The long delay goes in here, where the avatar above has 1000.
  const request = withRetries(3, COVER_RETRY_DELAY_MS)("POST /api/books/:bookId/cover/generate");
  return request(bookId, about, token, userEmail);
};

export async function uploadBookCover(
  bookId: string,
  cover: File,
  ...author: Credentials
): Promise<unknown> {
  const url = serviceUrl("/api/books/:bookId/cover/upload", [bookId]);
  const response = await fetchFromService(url, {
    method: "POST",
    headers: credentialHeaders(...author),
    body: formOf({ cover }),
    credentials: "include",
  });
  const text = await response.text();
  const answer = parseAnswer(text);
  if (response.ok) return answer;
  // `parseAnswer` giving back the very text means that it found no structure in it. If `messageIn`
  // finds no message either, such an answer with status 502 ends as "Failed to upload cover.
  // (502)"; an empty one gets no number.
  const isProse = text !== "" && answer === text;
  const fallback = `Failed to upload cover.${isProse ? ` (${response.status})` : ""}`;
  throw new Error(messageIn(answer) ?? fallback);
}
