import { remember } from "../../../model/remember";
import { buildNamePattern } from "../../overlays/text/wholeWords";
import type { CodexEntry } from "../entries/CodexEntry";

interface EntityLinkMatcher {
  /** Null without names. */
  pattern: RegExp | null;
  /** By the name as it is written, with straight apostrophes. */
  entryByName: ReadonlyMap<string, CodexEntry>;
}

/** One for all messages. */
export const getEntityLinkMatcher = remember(
  (entries: readonly CodexEntry[]): EntityLinkMatcher => {
    const pattern = buildNamePattern(entries.map(({ name }) => name));
    return {
      // "will" is not Will: here letters count as they are written.
      pattern: pattern && new RegExp(pattern.source, "g"),
      entryByName: new Map(entries.map((entry) => [straighten(entry.name), entry])),
    };
  },
);

const straighten = (name: string) => name.replaceAll("’", "'");

/** A piece of a message; with an entry, where it names one. */
interface MessagePiece {
  text: string;
  entry?: CodexEntry;
}

export function splitAtNames(content: string, entries: readonly CodexEntry[]): MessagePiece[] {
  const { pattern, entryByName } = getEntityLinkMatcher(entries);
  const pieces: MessagePiece[] = [];
  let end = 0;
  for (const { 0: text, index } of pattern ? content.matchAll(pattern) : []) {
    pieces.push({ text: content.slice(end, index) });
    pieces.push({ text, entry: entryByName.get(straighten(text)) });
    end = index + text.length;
  }
  return [...pieces, { text: content.slice(end) }].filter(({ text }) => text);
}
