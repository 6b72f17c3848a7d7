/*
 * Creates threads, adds messages to them and joins the page's threads with those of the service.
 * The lists and threads passed in are not changed; where nothing is new, the same objects come
 * back.
 */
import type { CodexMessage, CodexThread } from "../records/codex";

/**
 * Being fixed, it lets default threads made separately meet as one in `layThreadsOver`.
 */
const DEFAULT_THREAD_ID = "default";

export function createThread(name: string): CodexThread {
  const now = Date.now();
  // The random characters tell apart threads made in the same millisecond.
  const id = `t-${now}-${Math.random().toString(36).slice(2, 7)}`;
  return { id, name, createdAt: now, updatedAt: now, messages: [] };
}

/** There is always one to write in. */
export const withDefaultThread = (threads: CodexThread[]): CodexThread[] =>
  threads.length > 0 ? threads : [{ ...createThread("Default thread"), id: DEFAULT_THREAD_ID }];

/** The same list when it has no such thread. */
export function addMessage(
  threads: CodexThread[],
  threadId: string,
  message: CodexMessage,
): CodexThread[] {
  const thread = threads.find(({ id }) => id === threadId);
  if (!thread) return threads;
  const messages = [...thread.messages, message];
  const longer = { ...thread, updatedAt: Date.now(), messages };
  return threads.map((one) => (one === thread ? longer : one));
}

/** What was said on this page, after what the service has. */
export function layThreadsOver(stored: CodexThread[], own: CodexThread[]): CodexThread[] {
  const joined = stored.map((thread) => {
    const twin = own.find(({ id }) => id === thread.id);
    const ids = new Set(thread.messages.map(({ id }) => id));
    // Messages are matched by id: stored 1, 2 and own 2, 3 give 1, 2, 3.
    const added = twin?.messages.filter(({ id }) => !ids.has(id)) ?? [];
    if (!twin || added.length === 0) return thread;
    return { ...thread, updatedAt: twin.updatedAt, messages: [...thread.messages, ...added] };
  });
  // Threads that the service lacks go last. An empty default thread is left out, as
  // `withDefaultThread` can make it again.
  const others = own.filter(
    ({ id, messages }) =>
      !stored.some((thread) => thread.id === id) &&
      (id !== DEFAULT_THREAD_ID || messages.length > 0),
  );
  return [...joined, ...others];
}
