/*
 * Derives what the shelf tells about a book from its record alone, falling back from field to
 * field where values are missing.
 */
import type { BookRecord } from "../../services/records/bookRecord";

/** Other files can't be opened here. */
export const isDocxBook = ({ fileName }: BookRecord) => /\.docx$/i.test(fileName ?? "");

/** Those of the text that opens with the book. */
export const wordCountOf = ({ draftWordCount, versionMetrics, analysisResult }: BookRecord) =>
  draftWordCount ?? versionMetrics?.wordCount ?? analysisResult?.wordCount;

export function wordCountLabel(book: BookRecord): string {
  const count = wordCountOf(book);
  if (!count) return "—";
  // Rounds to whole thousands: 1499 gives "1k words", 1500 gives "2k words".
  return count >= 1000 ? `${Math.round(count / 1000)}k words` : `${count} words`;
}

export const lastEditedAt = ({ draftUpdatedAt, versionMetrics }: BookRecord) =>
  draftUpdatedAt ?? versionMetrics?.lastCalculated;

export function hasUnpublishedDraft(book: BookRecord): boolean {
  // With neither time known this is 0, so a draft with any later time counts as unpublished.
  const publishedAt = book.versionMetrics?.lastCalculated ?? book.createdAt ?? 0;
  return book.draftUpdatedAt !== undefined && book.draftUpdatedAt > publishedAt;
}
