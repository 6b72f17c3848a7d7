import type { FieldEdits } from "../../../services/codexNotes/fieldEdits";
import type { CodexMessage, CodexProvenance, CodexThread } from "../../../services/records/codex";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexFieldKey } from "../entries/codexFields";

export type CodexViewMode = "list" | "timeline" | "edit" | "chat";

export interface CodexToast {
  message: string;
  tone: "success" | "error";
}

/** All that one open panel knows and can do. Its functions stay the same. */
export interface CodexStore {
  viewMode: CodexViewMode;
  setViewMode: (mode: CodexViewMode) => void;

  selectedEntityId: string | null;
  setSelectedEntityId: (id: string | null) => void;
  selectedEntity: CodexEntry | undefined;

  fieldEdits: FieldEdits;
  applyFieldEdit: (
    entityId: string,
    field: CodexFieldKey,
    value: unknown,
    provenance: CodexProvenance,
    /** For a text that is still being written: when that began. */
    begunAt?: number,
  ) => void;
  /** For an entry that becomes part of another. */
  mergeFieldEdits: (sourceId: string, targetId: string) => void;

  threads: readonly CodexThread[];
  activeThreadId: string | null;
  setActiveThreadId: (id: string) => void;
  /** Answers the id of the new thread. */
  addThread: (name: string) => string;
  appendMessage: (threadId: string, message: CodexMessage) => void;
  /** Ends when the reply stands in the thread. Never fails: what went wrong is said there. */
  sendUserMessage: (threadId: string, content: string) => Promise<void>;
  /** Never fails: the toast says what has come of it. */
  saveAsSpeculative: (threadId: string, message: CodexMessage) => Promise<void>;

  isLoaded: boolean;
  isSaving: boolean;
  saveError: string | null;
  toast: CodexToast | null;
  clearToast: () => void;
}
