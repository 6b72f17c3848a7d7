import type { UserEmail } from "../records/userProfile";
import { messageIn, parseAnswer } from "../request/answerText";
import { apiRequest } from "../request/apiRequest";
import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { formOf } from "../request/formOf";
import { serviceUrl } from "../request/serviceUrl";

/** Service credits that one generated cover costs. */
export const COVER_GENERATION_TOKEN_COST = 2;

/** A cover takes minutes, and asking again at once would pay twice. */
const COVER_RETRY_DELAY_MS = 120_000;

export const generateCharacterAvatar = (
  bookId: string,
  characterId: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const path = "/api/books/:bookId/characters/:characterId/avatar";
  const params = { bookId, characterId };
  const options = { method: "POST", params, body: { noText: true } } as const;
  return apiRequest(path, options, token, 3, 1000, userEmail);
};

export const generateBookCover = (
  bookId: string,
  token: string,
  body: Record<string, unknown> = {},
  userEmail?: UserEmail,
) => {
  const path = "/api/books/:bookId/cover/generate";
  const options = { method: "POST", params: { bookId }, body } as const;
  return apiRequest(path, options, token, 3, COVER_RETRY_DELAY_MS, userEmail);
};

export async function uploadBookCover(
  bookId: string,
  cover: File,
  token: string,
  userEmail?: UserEmail,
): Promise<unknown> {
  const url = serviceUrl("/api/books/:bookId/cover/upload", { bookId });
  const response = await fetchFromService(url, {
    method: "POST",
    headers: credentialHeaders(token, userEmail),
    body: formOf({ cover }),
    credentials: "include",
  });
  const text = await response.text();
  const answer = parseAnswer(text);
  if (response.ok) return answer;
  const isProse = text !== "" && answer === text;
  const fallback = `Failed to upload cover.${isProse ? ` (${response.status})` : ""}`;
  throw new Error(messageIn(answer) ?? fallback);
}
