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
/** Of all texts together: each copy writes all of them. The newest one may be longer. */
const MAX_LETTERS = 1_000_000;

const listeners = new Listeners();
/** What the storage has not taken: it lasts as long as the page. */
let unkept: readonly ClipboardEntry[] | null = null;

/** The last texts that the author has copied, the newest first. They outlive the program. */
export const clipboardHistoryService = {
  getHistory: load,

  /** A text that is there already comes to the front. */
  addEntry(text: string): void {
    if (!text.trim()) return;
    const others = load().filter((entry) => entry.text !== text);
    save(withinBounds([{ id: createId(), text, timestamp: Date.now() }, ...others]));
  },

  removeEntry: (id: string): void => save(load().filter((entry) => entry.id !== id)),

  clearHistory: (): void => save([]),

  /** Gives back the function that ends it. */
  onHistoryChanged: listeners.add,

  isKept: () => unkept === null,
};

function load(): readonly ClipboardEntry[] {
  const entries = unkept ?? readStored(HISTORY_KEY);
  return Array.isArray(entries) ? entries.filter(isEntry) : [];
}

function save(entries: readonly ClipboardEntry[]): void {
  unkept = keepStored(HISTORY_KEY, entries) ? null : entries;
  listeners.tell();
}

function withinBounds(entries: readonly ClipboardEntry[]): ClipboardEntry[] {
  let letters = 0;
  return entries.slice(0, MAX_ENTRIES).filter(({ text }, index) => {
    letters += text.length;
    return index === 0 || letters <= MAX_LETTERS;
  });
}

function isEntry(value: unknown): value is ClipboardEntry {
  const { id, text, timestamp } = (value ?? {}) as Partial<ClipboardEntry>;
  return typeof id === "string" && typeof text === "string" && typeof timestamp === "number";
}

/** The browser makes random ids only for pages that it trusts. */
const createId = () =>
  crypto.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2, 10)}`;
