import { cacheKeys } from "../cache/cacheKeys";
import { cacheService } from "../cache/cacheService";
import { inTurn } from "../request/manuscriptTurns";

/** Runs a call that changes the book's text on the service. The next reader fetches it anew. */
export const changeManuscript = <Answer>(bookId: string, change: () => Promise<Answer>) =>
  inTurn(bookId, async () => {
    const answer = await change();
    await cacheService.delete(cacheKeys.manuscript(bookId));
    return answer;
  });
