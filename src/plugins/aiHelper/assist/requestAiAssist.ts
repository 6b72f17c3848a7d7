import type { AiAssistRequest } from "../../../services/records/aiAssist";
import type { UserEmail } from "../../../services/records/userProfile";
import { withRetries } from "../../../services/request/withRetries";

export interface AiAssistHandle {
  id: number;
  /** As the service gives it, not checked. Fails like any request. */
  answer: Promise<unknown>;
  cancel: () => void;
}

/** The newest request has this id: its answer is the one that counts. */
let requestCounter = 0;
const inflight = new Map<number, AbortController>();

export function requestAiAssist(
  bookId: string,
  token: string,
  userEmail: UserEmail | undefined,
  body: AiAssistRequest,
): AiAssistHandle {
  const id = ++requestCounter;
  const abort = new AbortController();
  inflight.set(id, abort);
  const ask = withRetries(2, 1000, abort)("POST /api/books/:bookId/ai-assist");
  const answer = ask(bookId, body, token, userEmail);
  return { id, answer: answer.finally(() => inflight.delete(id)), cancel: () => abort.abort() };
}

/** Whether another request was started since. */
export const isStale = (id: number): boolean => id !== requestCounter;

export const latestRequestId = (): number => requestCounter;

export function cancelAllAssists(): void {
  for (const abort of inflight.values()) abort.abort();
  inflight.clear();
}
