import type { CodexChatRequest, CodexSpeculativeEntry, CodexState } from "../records/codex";
import type { Credentials } from "../records/userProfile";
import { withRetries } from "../request/withRetries";

const ask = withRetries(2, 1000);

export const getCodexState = (bookId: string, ...author: Credentials) =>
  ask("GET /api/codex/:bookId", { bookId }, ...author);

export const saveCodexState = (bookId: string, body: CodexState, ...author: Credentials) =>
  ask("POST /api/codex/:bookId", { bookId, body }, ...author);

export const codexChat = (bookId: string, body: CodexChatRequest, ...author: Credentials) =>
  withRetries(3, 1500)("POST /api/codex/:bookId/chat", { bookId, body }, ...author);

export const saveCodexSpeculative = (
  bookId: string,
  body: CodexSpeculativeEntry,
  ...author: Credentials
) => ask("POST /api/codex/:bookId/speculative", { bookId, body }, ...author);
