import { isRecord } from "../../model/isRecord";
import type {
  CodexFieldEdit,
  CodexFieldVersion,
  CodexMessage,
  CodexThread,
} from "../records/codex";
import type { CodexNotes } from "./CodexNotes";

/**
 * The author's part of what the service has kept. It goes back there, so of a damaged record all is
 * kept that can be read. Fails for an answer that is no notebook.
 */
export function readCodexNotes(answer: unknown): CodexNotes {
  if (!isRecord(answer)) throw new Error("The answer is no notebook");
  const fieldEdits = isRecord(answer.fieldEdits) ? Object.entries(answer.fieldEdits) : [];
  return {
    fieldEdits: Object.fromEntries(fieldEdits.map(([id, edits]) => [id, readEdits(edits, id)])),
    threads: readList(answer.threads, isThread).map((thread) => ({
      ...thread,
      messages: readList(thread.messages, isMessage),
    })),
  };
}

/** A field without a value says nothing. */
const readEdits = (edits: unknown, entityId: string): CodexFieldEdit[] =>
  readList(edits, isEdit)
    .map((edit) => ({
      ...edit,
      entityId,
      valuesByVersion: readList(edit.valuesByVersion, isVersion).map((version) => ({
        ...version,
        timestamp: Number(version.timestamp) || 0,
      })),
    }))
    .filter(({ valuesByVersion }) => valuesByVersion.length > 0);

const readList = <Item>(list: unknown, isItem: (value: unknown) => value is Item): Item[] =>
  Array.isArray(list) ? list.filter(isItem) : [];

const isEdit = (edit: unknown): edit is CodexFieldEdit =>
  isRecord(edit) && typeof edit.field === "string";

const isVersion = (version: unknown): version is CodexFieldVersion =>
  isRecord(version) && "value" in version;

const isThread = (thread: unknown): thread is CodexThread =>
  isRecord(thread) && typeof thread.id === "string";

const isMessage = (message: unknown): message is CodexMessage =>
  isRecord(message) && typeof message.content === "string";
