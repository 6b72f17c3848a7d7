/*
 * Talks to the service for the chat: it asks a question and keeps a reply as a speculative entry.
 * Both requests turn every outcome into a value, a message for the thread or a toast for the
 * panel, so callers need no error handling. Both need a book and a user and send nothing without
 * them.
 */
import { codexChat, saveCodexSpeculative } from "../../../services/endpoints/codex";
import type { CodexChatRequest, CodexMessage } from "../../../services/records/codex";
import type { CodexEntry } from "../entries/CodexEntry";
import { findNamed } from "../entries/findNamed";
import type { CodexUser } from "./CodexNotebook";
import type { CodexToast } from "./CodexStore";

const NO_SESSION =
  "Sign in to use the Codex chat. The Codex needs a book and an authenticated user to ground its answers.";
/**
 * The most entries that one reply may point to.
 */
const MAX_REFERENCES = 8;
const MAX_TITLE_LENGTH = 80;

interface CodexSession {
  bookId: string;
  user: CodexUser | null;
}

export const createUserMessage = (content: string): CodexMessage => {
  // Read once, so that the id and the timestamp agree.
  const timestamp = Date.now();
  return { id: `m-${timestamp}-u`, role: "user", content, timestamp };
};

/** The service's answer, or a message that says why there is none. */
export async function askCodex(
  { bookId, user }: CodexSession,
  request: CodexChatRequest,
  entries: readonly CodexEntry[],
): Promise<CodexMessage> {
  if (!bookId || !user) return createErrorReply(NO_SESSION);
  try {
    const reply = await codexChat(bookId, request, user.token, user.userEmail);
    // Thrown inside the `try` so that an answer without a message ends like a failed request, in
    // the same error reply.
    if (!reply.assistantMessage) throw new Error("The answer holds no message");
    const { id, content, timestamp } = reply.assistantMessage;
    // The references are worked out here from the names in the text, against the entries as they
    // were when the question was asked.
    const referencedEntityIds = findReferences(content, entries);
    return { id, role: "assistant", content, timestamp, referencedEntityIds };
  } catch (error) {
    console.error("Codex chat failed", error);
    return createErrorReply("Sorry, the Codex chat hit an error. Please try again.");
  }
}

function createErrorReply(content: string): CodexMessage {
  const timestamp = Date.now();
  return { id: `m-${timestamp}-err`, role: "assistant", content, timestamp };
}

/**
 * Longer names go first, so when twelve entries are named, the four with the shortest names are
 * dropped.
 */
const findReferences = (content: string, entries: readonly CodexEntry[]): string[] =>
  findNamed(content, entries)
    .sort((a, b) => b.name.length - a.name.length)
    .slice(0, MAX_REFERENCES)
    .map(({ id }) => id);

/** Answers what the author is to be told. */
export async function keepReply(
  { bookId, user }: CodexSession,
  threadId: string,
  { id, content }: CodexMessage,
): Promise<CodexToast> {
  if (!bookId || !user) return { message: "Sign in to save speculative entries.", tone: "error" };
  // A text of 80 characters is its own title. One of 81 is cut to 80 and gets an ellipsis, while
  // the body keeps it whole.
  const isLong = content.length > MAX_TITLE_LENGTH;
  const entry = {
    id: `spec-${Date.now()}-${Math.random().toString(36).slice(2, 6)}`,
    title: isLong ? `${content.slice(0, MAX_TITLE_LENGTH)}…` : content,
    body: content,
    sourceMessageId: id,
    sourceThreadId: threadId,
  };
  try {
    await saveCodexSpeculative(bookId, entry, user.token, user.userEmail);
    return { message: "Saved as speculative entry.", tone: "success" };
  } catch (error) {
    // The details go to the console, and the author gets a short text without them.
    console.error("Save as speculative failed", error);
    return { message: "Failed to save speculative entry.", tone: "error" };
  }
}
