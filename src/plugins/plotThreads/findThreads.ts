import type { Node } from "prosemirror-model";
import { collectDocText, type FlattenedText, getHitRange } from "../overlays/text/flattenText";
import type { TextRange } from "../overlays/text/textChange";
import { buildNamePattern, toNameKey } from "../overlays/text/wholeWords";

/** A word that belongs to a thread of the plot. */
export interface PlotThreadKeyword {
  keyword: string;
  threadName: string;
  /** "open" or another word. */
  status: string;
}

/** One place where the text uses a keyword. */
export interface PlotThreadMatch extends TextRange, PlotThreadKeyword {
  id: string;
  matchedText: string;
}

export type ThreadLookup = ReadonlyMap<string, PlotThreadKeyword>;

/** Null when there is no keyword of two letters or more. */
export const buildThreadRegex = (threads: readonly PlotThreadKeyword[]): RegExp | null =>
  buildNamePattern(threads.map(({ keyword }) => keyword));

/** A keyword that several threads have leads to the first one. */
export const buildThreadLookup = (threads: readonly PlotThreadKeyword[]): ThreadLookup =>
  new Map(threads.toReversed().map((thread) => [toNameKey(thread.keyword), thread]));

export function threadMatchesFromText(
  { combined, posMap }: FlattenedText,
  pattern: RegExp,
  lookup: ThreadLookup,
): PlotThreadMatch[] {
  return Array.from(combined.matchAll(pattern)).flatMap(({ 0: matchedText, index }) => {
    const thread = lookup.get(toNameKey(matchedText));
    if (!thread) return [];
    const range = getHitRange(posMap, index, index + matchedText.length);
    return { ...thread, ...range, id: getThreadMatchId(thread, range.from), matchedText };
  });
}

export const getThreadMatchId = ({ threadName }: PlotThreadKeyword, from: number) =>
  `${threadName}:${from}`;

export const scanDocForThreads = (
  doc: Node,
  pattern: RegExp | null,
  lookup: ThreadLookup,
): PlotThreadMatch[] =>
  pattern ? threadMatchesFromText(collectDocText(doc), pattern, lookup) : [];
