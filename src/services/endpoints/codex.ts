/*
 * Loads, saves and chats about a book's codex; chat gets more retries and a longer delay.
 */
import { withRetries } from "../request/withRetries";

const ask = withRetries(2, 1000);

export const getCodexState = ask("GET /api/codex/:bookId");
export const saveCodexState = ask("POST /api/codex/:bookId");
export const saveCodexSpeculative = ask("POST /api/codex/:bookId/speculative");
export const codexChat = withRetries(3, 1500)("POST /api/codex/:bookId/chat");
