/*
 * Counts the words of each page and the share of them within quotations. A word belongs to the
 * page where it begins, estimated from its place in the paragraph, so a paragraph across two pages
 * is divided between them.
 */
import type { TakeTurns } from "../takeTurns";
import { quotationsIn } from "./quotations";
import { type Manuscript, pageIndexAt } from "./readManuscript";

export interface PageFigures {
  page: number;
  wordCount: number;
  /** From 0 to 1. */
  dialogueShare: number;
}

/** An entry for each page of the manuscript. */
export async function countPages(
  { paragraphs, pageCount }: Manuscript,
  takeTurns: TakeTurns,
): Promise<PageFigures[]> {
  const pages = Array.from({ length: pageCount }, () => ({ words: 0, spokenWords: 0 }));
  for (const paragraph of paragraphs) {
    await takeTurns();
    const { text } = paragraph;
    const quotations = quotationsIn(text);
    for (const { index } of text.matchAll(/\S+/g)) {
      const page = pages[pageIndexAt(paragraph, index / text.length)];
      if (!page) continue;
      page.words++;
      if (quotations.some(({ start, end }) => start <= index && index < end)) page.spokenWords++;
    }
  }
  // With 200 words, 67 of them spoken, the share is 0.34; a page without words gets 0 instead of
  // NaN.
  return pages.map(({ words, spokenWords }, index) => ({
    page: index + 1,
    wordCount: words,
    dialogueShare: words === 0 ? 0 : Math.round((spokenWords / words) * 100) / 100,
  }));
}
