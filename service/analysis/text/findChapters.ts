import type { ManuscriptParagraph } from "./readManuscript";

export interface Chapters {
  titles: string[];
  /** The index of the chapter in which each paragraph lies. What stands before the first one is its too. */
  chapterOf: number[];
}

/** Undefined for a story that is not divided. The title of a part belongs to its first chapter. */
export function findChapters(paragraphs: readonly ManuscriptParagraph[]): Chapters | undefined {
  const titles: string[] = [];
  let hasText = true;
  const chapterOf = paragraphs.map(({ chapterTitle, isHeading, text }) => {
    if (chapterTitle) {
      if (!hasText) titles.pop();
      titles.push(chapterTitle);
      hasText = false;
    } else if (!isHeading && text.trim()) hasText = true;
    return Math.max(0, titles.length - 1);
  });
  // The last one may have just been begun.
  if (!hasText) titles.pop();
  return titles.length > 1
    ? { titles, chapterOf: chapterOf.map((index) => Math.min(index, titles.length - 1)) }
    : undefined;
}
