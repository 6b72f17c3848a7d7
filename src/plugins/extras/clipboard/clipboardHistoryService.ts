import { KeptValue } from "../../../services/KeptValue";

export interface ClipboardEntry {
  id: string;
  /** As it was copied. */
  text: string;
  /** Milliseconds since 1970. */
  timestamp: number;
}

const MAX_ENTRIES = 50;
/** Of all texts together: each copy writes all of them. The newest one may be longer. */
const MAX_LETTERS = 2_000_000;

export const clipboardHistory = new KeptValue<readonly ClipboardEntry[]>(
  "quilldesk-clipboard-history",
  (entries) => (Array.isArray(entries) ? entries.filter(isEntry) : []),
);

/** The last texts that the author has copied, the newest first. They outlive the program. */
export const clipboardHistoryService = {
  getHistory: () => clipboardHistory.getSnapshot().value,

  /** A text that is there already comes to the front. */
  addEntry(text: string): void {
    if (!text.trim()) return;
    const entry = { id: createId(), text, timestamp: Date.now() };
    clipboardHistory.change((entries) =>
      withinBounds([entry, ...entries.filter((other) => other.text !== text)]),
    );
  },

  removeEntry: (id: string): void =>
    clipboardHistory.change((entries) => entries.filter((entry) => entry.id !== id)),

  clearHistory: (): void => clipboardHistory.change(() => []),

  /** Gives back the function that ends it. */
  onHistoryChanged: clipboardHistory.subscribe,
};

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
