import { toNameKey } from "../../overlays/text/wholeWords";
import type { CodexEntry } from "./CodexEntry";

/** The entries that a text names, in any letter case and also as a part of a word. */
export function findNamed(text: string, entries: readonly CodexEntry[]): CodexEntry[] {
  const key = toNameKey(text);
  return entries.filter(({ name }) => key.includes(toNameKey(name)));
}
