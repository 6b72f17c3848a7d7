import { Listeners } from "../../../model/Listeners";
import { keepStored, readStored } from "../../../services/pageStorage";

export interface ClipboardEntry {
  id: string;
  /** As it was copied. */
  text: string;
  /** Milliseconds since 1970. */
  timestamp: number;
}

const HISTORY_KEY = "quilldesk-clipboard-history";
const MAX_ENTRIES = 50;

const listeners = new Listeners();

/** The last texts that the author has copied, the newest first. They outlive the program. */
export const clipboardHistoryService = {
  getHistory: load,

  /** A text that is there already comes to the front. */
  addEntry(text: string): void {
    if (!text.trim()) return;
    const others = load().filter((entry) => entry.text !== text);
    const entry = { id: createId(), text, timestamp: Date.now() };
    save([entry, ...others].slice(0, MAX_ENTRIES));
  },

  removeEntry: (id: string): void => save(load().filter((entry) => entry.id !== id)),

  clearHistory: (): void => save([]),

  /** Gives back the function that ends it. */
  onHistoryChanged: listeners.add,
};

function load(): ClipboardEntry[] {
  const entries = readStored(HISTORY_KEY);
  return Array.isArray(entries) ? entries.filter(isEntry) : [];
}

function isEntry(value: unknown): value is ClipboardEntry {
  const { id, text, timestamp } = (value ?? {}) as Partial<ClipboardEntry>;
  return typeof id === "string" && typeof text === "string" && typeof timestamp === "number";
}

function save(entries: readonly ClipboardEntry[]): void {
  keepStored(HISTORY_KEY, entries);
  listeners.tell();
}

/** The browser makes random ids only for pages that it trusts. */
const createId = () =>
  crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2, 10)}`;
