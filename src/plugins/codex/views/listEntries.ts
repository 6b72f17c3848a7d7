import type { CodexEntry } from "../entries/CodexEntry";

export type EntrySort = "name" | "type" | "mentions";

export interface ListOptions {
  /** A part of the name, in any letter case. */
  name: string;
  /** "all" or one type. */
  type: string;
  sort: EntrySort;
}

/** Those that pass, in their order. Equal ones stay as they were. */
export function listEntries(
  entries: readonly CodexEntry[],
  { name, type, sort }: ListOptions,
): CodexEntry[] {
  const part = name.toLowerCase();
  return entries
    .filter((entry) => type === "all" || isOfType(entry, type))
    .filter((entry) => entry.name.toLowerCase().includes(part))
    .sort((a, b) =>
      sort === "mentions"
        ? (b.mentionCount ?? 0) - (a.mentionCount ?? 0)
        : compareTexts(a[sort], b[sort]),
    );
}

export const isOfType = (entry: CodexEntry, type: string) =>
  entry.type.toLowerCase() === type.toLowerCase();

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);
