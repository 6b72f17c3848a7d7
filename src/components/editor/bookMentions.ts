/*
 * Finds where a name occurs in the analysis of a book, in singled-out passages and in lists of
 * found names. Raw records are first read into plain texts and numbers and then filtered through
 * mentions, so that both searches agree on what counts as a match.
 */
import { sum } from "../../model/sum";
import { buildNamePattern } from "../../plugins/overlays/text/wholeWords";
import type { BookRecord } from "../../services/records/bookRecord";
import { readNumber, readRecords, readText } from "./readValues";

/** A passage that the analysis singled out, and why. */
export interface Passage {
  quote: string;
  reason: string;
  page: string;
}

/** A name as the analysis found it, and how often. */
export interface FoundName {
  text: string;
  count: number;
}

export const passagesAbout = (name: string, book: BookRecord): Passage[] =>
  readRecords(book.pageExemplaryPassages)
    .map(({ quote, reason, page }) => ({
      quote: readText(quote),
      reason: readText(reason),
      page: readText(page),
    }))
    .filter(({ quote, reason }) => mentions(quote, name) || mentions(reason, name));

/**
 * A missing count becomes 0: the name is still listed but adds nothing to sumCounts.
 */
export const findNames = (name: string, found: unknown): FoundName[] =>
  readRecords(found)
    .map(({ text, count }) => ({ text: readText(text), count: readNumber(count) ?? 0 }))
    .filter(({ text }) => text !== "" && mentions(text, name));

export const sumCounts = (found: readonly FoundName[]) => sum(found.map(({ count }) => count));

/** "Cain" doesn't mention "Ai". */
export const mentions = (text: string, name: string) => {
  const pattern = buildNamePattern([name]);
  // search starts at the beginning whatever the pattern's lastIndex, unlike test on a global
  // pattern.
  return pattern !== null && text.search(pattern) >= 0;
};

/**
 * The ellipsis comes on top of the length: "Harbour" cut at 4 gives "Harb…", five characters.
 */
export const cutOff = (text: string, length: number) =>
  text.length > length ? `${text.slice(0, length)}…` : text;
