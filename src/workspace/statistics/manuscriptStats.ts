import type { Node } from "prosemirror-model";
import { wordCountOf } from "../../screens/bookshelf/bookFacts";
import { countBytes, type DocxBytes } from "../../services/docxFile";
import type { BookRecord } from "../../services/records/bookRecord";
import { countManuscript } from "./countManuscript";

/** The figures of the open book; null where one is not known. */
export interface ManuscriptStats {
  wordCount: number | null;
  pageCount: number | null;
  chapterCount: number | null;
  /** Bytes. */
  fileSize: number;
  avgWordsPerPage: number | null;
}

/** What the service knows of a book, for the moments until its text is counted. */
export function initialStatsFromBook(book: BookRecord, buffer: DocxBytes): ManuscriptStats {
  const { pageCount, chapterCount, versionMetrics, analysisResult } = book;
  const words = wordCountOf(book) ?? null;
  // No book has 0 pages, and every new one is recorded with 1: neither has been counted.
  const ownCount = pageCount === 1 ? null : pageCount;
  const pages = ownCount || versionMetrics?.pageCount || analysisResult?.pageCount || null;
  return {
    wordCount: words,
    pageCount: pages,
    chapterCount: chapterCount ?? analysisResult?.chapterCount ?? null,
    fileSize: countBytes(buffer),
    avgWordsPerPage:
      analysisResult?.avgWordsPerPage ?? (words && pages ? Math.round(words / pages) : null),
  };
}

/** The figures of the text as it is now. What cannot be counted stays as it was. */
export function recountStats(
  stats: ManuscriptStats,
  doc: Node | null,
  pageCount: number | null,
): ManuscriptStats {
  const counts = doc && countManuscript(doc);
  const counted = {
    ...stats,
    wordCount: counts?.words ?? stats.wordCount,
    chapterCount: counts?.chapters || stats.chapterCount,
  };
  return withPageCount(counted, pageCount ?? stats.pageCount);
}

export const withPageCount = (
  stats: ManuscriptStats,
  pageCount: number | null,
): ManuscriptStats => ({
  ...stats,
  pageCount,
  avgWordsPerPage:
    stats.wordCount !== null && pageCount
      ? Math.round(stats.wordCount / pageCount)
      : stats.avgWordsPerPage,
});
