import type { CodexState } from "../records/codex";
import { layEditsOver } from "./fieldEdits";
import { layThreadsOver, withDefaultThread } from "./threads";

/** What the author has added to one book's notebook. */
export type CodexNotes = Pick<CodexState, "fieldEdits" | "threads">;

export const NO_NOTES: CodexNotes = { fieldEdits: {}, threads: [] };

/** The same notes when there is a thread already. */
export function withThread(notes: CodexNotes): CodexNotes {
  const threads = withDefaultThread(notes.threads);
  return threads === notes.threads ? notes : { ...notes, threads };
}

/** What was written on this page and has not been sent, together with what the service has. */
export const layNotesOver = (stored: CodexNotes, own: CodexNotes): CodexNotes => ({
  fieldEdits: layEditsOver(stored.fieldEdits, own.fieldEdits),
  threads: layThreadsOver(stored.threads, own.threads),
});
