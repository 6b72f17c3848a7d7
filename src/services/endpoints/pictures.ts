import { messageIn, parseAnswer } from "../request/answerText";
import { apiRequest } from "../request/apiRequest";
import { credentialHeaders } from "../request/credentialHeaders";
import { fetchFromService } from "../request/fetchFromService";
import { pathSegment } from "../request/pathSegment";
import { bookPath } from "./books";

/** Service credits that one generated cover costs. */
export const COVER_GENERATION_TOKEN_COST = 2;

/** A cover takes minutes, and asking again at once would pay twice. */
const COVER_RETRY_DELAY_MS = 120_000;

export const generateCharacterAvatar = async (
  bookId: string,
  characterId: string,
  token: string,
  userEmail?: string,
) => {
  const path = bookPath(bookId, `/characters/${pathSegment(characterId)}/avatar`);
  const options = { method: "POST", body: { noText: true } };
  return apiRequest(path, options, token, 3, 1000, userEmail);
};

export const generateBookCover = async (
  bookId: string,
  token: string,
  body: Record<string, unknown> = {},
  userEmail?: string,
) => {
  const path = bookPath(bookId, "/cover/generate");
  const options = { method: "POST", body };
  return apiRequest(path, options, token, 3, COVER_RETRY_DELAY_MS, userEmail);
};

export async function uploadBookCover(
  bookId: string,
  cover: File,
  token: string,
  userEmail?: string,
): Promise<unknown> {
  const body = new FormData();
  body.append("cover", cover);
  const response = await fetchFromService(bookPath(bookId, "/cover/upload"), {
    method: "POST",
    headers: credentialHeaders(token, userEmail),
    body,
    credentials: "include",
  });
  const text = await response.text();
  const answer = parseAnswer(text);
  if (response.ok) return answer;
  const isProse = text !== "" && answer === text;
  const fallback = `Failed to upload cover.${isProse ? ` (${response.status})` : ""}`;
  throw new Error(messageIn(answer) ?? fallback);
}
