/*
 * Joins a thread's messages into one text and looks up which entries it names. An entry named
 * several times comes once, and the lists keep the order of the entries.
 */
import type { CodexThread } from "../../../services/records/codex";
import type { CodexEntry } from "../entries/CodexEntry";
import { findNamed } from "../entries/findNamed";
import { isOfType } from "../views/listEntries";

const MAX_CHARACTERS = 8;
const MAX_LOCATIONS = 6;
const MAX_ALL = 12;

export interface Ripple {
  characters: CodexEntry[];
  locations: CodexEntry[];
  all: CodexEntry[];
}

/** Whom and what a thread has named so far. */
export function computeRipple(
  thread: CodexThread | undefined,
  entries: readonly CodexEntry[],
): Ripple {
  const messages = thread?.messages.map(({ content }) => content) ?? [];
  const named = findNamed(messages.join(" "), entries);
  // Each list is cut on its own: ten characters followed by three locations give 8, 3 and, of the
  // 13 together, 12.
  return {
    characters: named.filter((entry) => isOfType(entry, "Character")).slice(0, MAX_CHARACTERS),
    locations: named.filter((entry) => isOfType(entry, "Location")).slice(0, MAX_LOCATIONS),
    all: named.slice(0, MAX_ALL),
  };
}
