/*
 * Joins one book's notebook to React and hands the panel a single store. The notes and their
 * loading state come from the notebook by subscription, while the view, the selection, the chosen
 * thread and the toast are local state. Actions write to the notebook, which tells its listeners,
 * and the panel is drawn again with the new notes. The actions read changing values through a ref,
 * so they keep their identity until the book or the session changes.
 */
import { useEffect, useMemo, useRef, useState, useSyncExternalStore } from "react";
import { addFieldVersion, takeEditsAlong } from "../../../services/codexNotes/fieldEdits";
import { addMessage, createThread } from "../../../services/codexNotes/threads";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexUser } from "./CodexNotebook";
import type { CodexStore, CodexToast, CodexViewMode } from "./CodexStore";
import { getNotebook } from "./openNotebooks";
import { askCodex, createUserMessage, keepReply } from "./whatIf";

interface CodexStoreOptions {
  /** Empty when no book is open. */
  bookId: string;
  /** Always the same record for the same session. */
  user: CodexUser | null;
}

type Actions = Pick<
  CodexStore,
  | "applyFieldEdit"
  | "mergeFieldEdits"
  | "addThread"
  | "appendMessage"
  | "sendUserMessage"
  | "saveAsSpeculative"
  | "clearToast"
>;

export function useCodexStore(
  entries: readonly CodexEntry[],
  { bookId, user }: CodexStoreOptions,
): CodexStore {
  // A new `user` record with the same contents would open the notebook again, and without a user
  // it would even give a new, empty one.
  const notebook = useMemo(() => getNotebook(bookId, user), [bookId, user]);
  const { notes, ...status } = useSyncExternalStore(notebook.subscribe, notebook.getState);
  const [viewMode, setViewMode] = useState<CodexViewMode>("list");
  const [selectedEntityId, setSelectedEntityId] = useState(entries[0]?.id ?? null);
  const [chosenThreadId, setActiveThreadId] = useState<string | null>(null);
  const [toast, setToast] = useState<CodexToast | null>(null);

  const newest = useRef({ entries, selectedEntityId });
  // Runs after every render and stands before the effect that opens the notebook, so that one
  // finds the entries of the same render.
  useEffect(() => {
    newest.current = { entries, selectedEntityId };
  });
  // Another book or session begins with its own first entry and thread. The function that `open`
  // gives back is the cleanup, so leaving sends what the service still lacks.
  useEffect(() => {
    setSelectedEntityId(newest.current.entries[0]?.id ?? null);
    setActiveThreadId(null);
    return notebook.open(bookId ? user : null);
  }, [notebook, bookId, user]);

  const actions = useMemo<Actions>(() => {
    const session = { bookId, user };
    const appendMessage: Actions["appendMessage"] = (threadId, message) =>
      notebook.changeThreads((threads) => addMessage(threads, threadId, message));
    return {
      appendMessage,
      applyFieldEdit: (entityId, field, value, provenance, begunAt) => {
        // Without `begunAt` the key is left out altogether.
        const version = { value, provenance, timestamp: Date.now(), ...(begunAt && { begunAt }) };
        notebook.changeFieldEdits((edits) => addFieldVersion(edits, entityId, field, version));
      },
      mergeFieldEdits: (sourceId, targetId) =>
        notebook.changeFieldEdits((edits) => takeEditsAlong(edits, sourceId, targetId)),
      addThread: (name) => {
        // The thread is made outside the change so that its id can be answered. It doesn't become
        // the active one by itself.
        const thread = createThread(name);
        notebook.changeThreads((threads) => [...threads, thread]);
        return thread.id;
      },
      sendUserMessage: async (threadId, content) => {
        const { threads } = notebook.getState().notes;
        // Read before the first wait, so that selecting another entry meanwhile doesn't change
        // what the question is about.
        const { entries, selectedEntityId } = newest.current;
        const request = {
          message: content,
          threadId,
          threadName: threads.find(({ id }) => id === threadId)?.name,
          subjectEntityId: selectedEntityId,
        };
        appendMessage(threadId, createUserMessage(content));
        // The service finds there what was said before.
        await notebook.flush();
        // This goes to the notebook and not to the component's state, so a reply that comes after
        // the panel has gone is still kept and saved. A failed `flush` doesn't reject, so the
        // question is asked even then.
        appendMessage(threadId, await askCodex(session, request, entries));
      },
      saveAsSpeculative: async (threadId, message) =>
        setToast(await keepReply(session, threadId, message)),
      clearToast: () => setToast(null),
    };
  }, [notebook, bookId, user]);

  // An id that is not among the threads, such as one from before a reload, falls back to the first
  // thread, or to null when there are none.
  const hasChosenThread = notes.threads.some(({ id }) => id === chosenThreadId);
  return {
    ...actions,
    ...status,
    ...notes,
    viewMode,
    setViewMode,
    selectedEntityId,
    setSelectedEntityId,
    selectedEntity: entries.find(({ id }) => id === selectedEntityId),
    activeThreadId: hasChosenThread ? chosenThreadId : (notes.threads[0]?.id ?? null),
    setActiveThreadId,
    toast,
  };
}
