/** What the author has added to the notebook of one book. Times are milliseconds since 1970. */
export interface CodexState {
  bookId: string;
  userId: string;
  /** By the id of the notebook's entry. */
  fieldEdits: Record<string, CodexFieldEdit[]>;
  conflicts: unknown[];
  threads: CodexThread[];
  speculativeEntries: unknown[];
}

/** The values that the author gave to one field of an entry, the present one last. */
export interface CodexFieldEdit {
  entityId: string;
  field: string;
  valuesByVersion: CodexFieldVersion[];
}

export interface CodexFieldVersion {
  value: unknown;
  provenance: CodexProvenance;
  timestamp: number;
  /** When the author came to the box. Until he leaves it, the version still changes. */
  begunAt?: number;
}

export type CodexProvenance = "user" | "extracted" | "suggested" | "speculative" | "conflict";

export interface CodexThread {
  id: string;
  name: string;
  createdAt: number;
  updatedAt: number;
  messages: CodexMessage[];
}

export interface CodexMessage {
  id: string;
  role: "user" | "assistant";
  content: string;
  timestamp: number;
  /** The entries that a reply names. */
  referencedEntityIds?: string[];
}

export interface CodexChatRequest {
  message: string;
  threadId: string;
  threadName?: string;
  subjectEntityId: string | null;
}

export interface CodexChatReply {
  assistantMessage?: Pick<CodexMessage, "id" | "content" | "timestamp">;
}

/** A reply that the author keeps. */
export interface CodexSpeculativeEntry {
  id: string;
  title: string;
  body: string;
  sourceMessageId: string;
  sourceThreadId: string;
}
