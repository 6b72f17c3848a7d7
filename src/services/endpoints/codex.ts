import type { CodexChatRequest, CodexSpeculativeEntry, CodexState } from "../records/codex";
import type { UserEmail } from "../records/userProfile";
import { apiRequest } from "../request/apiRequest";
import { withRetries } from "../request/withRetries";

const ask = withRetries(2, 1000);

export const getCodexState = (bookId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/codex/:bookId", { params: { bookId } }, token, userEmail);

export const saveCodexState = (
  bookId: string,
  state: CodexState,
  token: string,
  userEmail?: UserEmail,
) =>
  ask("/api/codex/:bookId", { method: "POST", params: { bookId }, body: state }, token, userEmail);

export const codexChat = (
  bookId: string,
  body: CodexChatRequest,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", params: { bookId }, body } as const;
  return apiRequest("/api/codex/:bookId/chat", options, token, 3, 1500, userEmail);
};

export const saveCodexSpeculative = (
  bookId: string,
  entry: CodexSpeculativeEntry,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "POST", params: { bookId }, body: entry } as const;
  return ask("/api/codex/:bookId/speculative", options, token, userEmail);
};
