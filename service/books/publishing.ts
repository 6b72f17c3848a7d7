import { randomUUID } from "node:crypto";
import type { StoredBook, StoredVersion } from "../store/Bookshelf";
import type { TextMeasures } from "./measureText";

/** A text that lies in the book's folder. */
interface KeptText extends TextMeasures {
  file: string;
  source: "manual" | "pre-replace" | "import";
  label?: string;
  notes?: string;
}

/** The book with this text as its next version. The draft stays what it is. */
export function published(book: StoredBook, text: KeptText): StoredBook {
  const { chapterCount: _, versionLabel: __, notice: ___, ...record } = book.record;
  const { file, wordCount, chapterCount, label } = text;
  const version = (record.version ?? 0) + 1;
  const now = Date.now();
  return {
    ...book,
    manuscript: file,
    record: {
      ...record,
      version,
      ...(label && { versionLabel: label }),
      versionMetrics: { wordCount, lastCalculated: now },
      ...(chapterCount && { chapterCount }),
      // A draft that stays is newer than what was just published beside it.
      ...(book.draft && { draftUpdatedAt: now + 1 }),
    },
    versions: [toVersion({ ...text, label: label ?? `Version ${version}` }, now), ...book.versions],
  };
}

/** The book with a checkpoint of a text, so that it can be replaced. */
export const withCheckpoint = (book: StoredBook, text: KeptText): StoredBook => ({
  ...book,
  versions: [toVersion(text, Date.now()), ...book.versions],
});

/** What the author published is no draft, however often it is saved again. */
export const isPublished = ({ manuscript, versions }: StoredBook, digest: string): boolean =>
  versions.some((version) => version.file === manuscript && version.digest === digest);

export function withDraft(
  book: StoredBook,
  { file, wordCount }: Pick<StoredVersion, "file" | "wordCount">,
): StoredBook {
  const { notice: _, ...record } = book.record;
  const draft = { draftUpdatedAt: Date.now(), draftWordCount: wordCount };
  return { ...book, draft: file, record: { ...record, ...draft } };
}

export function withoutDraft({ draft: _, ...book }: StoredBook): StoredBook {
  const { draftUpdatedAt: __, draftWordCount: ___, ...record } = book.record;
  return { ...book, record };
}

const toVersion = (
  { file, size, wordCount, digest, source, label, notes }: KeptText,
  createdAt: number,
): StoredVersion => ({
  id: randomUUID(),
  label,
  createdAt,
  size,
  wordCount,
  source,
  ...(notes && { notes }),
  file,
  digest,
});
