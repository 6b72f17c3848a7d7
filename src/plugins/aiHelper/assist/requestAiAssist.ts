import type { AiAssistRequest } from "../../../services/records/aiAssist";
import type { UserEmail } from "../../../services/records/userProfile";
import { apiRequest } from "../../../services/request/apiRequest";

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
  const path = "/api/books/:bookId/ai-assist";
  const options = { method: "POST", bookId, body } as const;
  const answer = apiRequest(path, options, token, 2, 1000, userEmail, abort.signal);
  return { id, answer: answer.finally(() => inflight.delete(id)), cancel: () => abort.abort() };
}

/** Whether another request was started since. */
export const isStale = (id: number): boolean => id !== requestCounter;

export const latestRequestId = (): number => requestCounter;

export function cancelAllAssists(): void {
  for (const abort of inflight.values()) abort.abort();
  inflight.clear();
}
