import { isRecord } from "../../model/isRecord";
import { cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { inTurn } from "../request/manuscriptTurns";
import { noteKnownText } from "./knownTexts";

/** Runs a call that changes the book's text on the service. The next reader fetches it anew. */
export const changeManuscript = <Answer>(bookId: string, change: () => Promise<Answer>) =>
  inTurn(bookId, async () => {
    const answer = await change();
    if (isRecord(answer) && typeof answer.etag === "string") noteKnownText(bookId, answer.etag);
    await cacheService.delete(cacheKeys.manuscript(bookId));
    return answer;
  });
