import type {
  CodexChatReply,
  CodexChatRequest,
  CodexSpeculativeEntry,
  CodexState,
} from "../records/codex";
import { apiRequest } from "../request/apiRequest";
import { pathSegment } from "../request/pathSegment";

export const getCodexState = async (bookId: string, token: string, userEmail?: string) =>
  apiRequest<Partial<CodexState>>(codexPath(bookId), {}, token, 2, 1000, userEmail);

export const saveCodexState = async (
  bookId: string,
  state: CodexState,
  token: string,
  userEmail?: string,
) => apiRequest(codexPath(bookId), { method: "POST", body: state }, token, 2, 1000, userEmail);

export const codexChat = async (
  bookId: string,
  body: CodexChatRequest,
  token: string,
  userEmail?: string,
) => {
  const options = { method: "POST", body };
  const path = codexPath(bookId, "/chat");
  return apiRequest<CodexChatReply>(path, options, token, 3, 1500, userEmail);
};

export const saveCodexSpeculative = async (
  bookId: string,
  entry: CodexSpeculativeEntry,
  token: string,
  userEmail?: string,
) => {
  const options = { method: "POST", body: entry };
  return apiRequest(codexPath(bookId, "/speculative"), options, token, 2, 1000, userEmail);
};

const codexPath = (bookId: string, rest = "") => `/api/codex/${pathSegment(bookId)}${rest}`;
