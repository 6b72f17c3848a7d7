export interface ChapterParagraph {
  /** Only where a chapter begins. */
  chapterTitle?: string;
  /** It has text, and is no heading. */
  isBody: boolean;
}

interface Chapters {
  /** None for a story that is not divided. */
  titles: string[];
  /** The index of the chapter in which each paragraph lies. What stands before the first one is its too. */
  chapterOf: number[];
}

/** The title of a part belongs to its first chapter. */
export function findChapters(paragraphs: readonly ChapterParagraph[]): Chapters {
  const titles: string[] = [];
  let hasText = true;
  const chapterOf = paragraphs.map(({ chapterTitle, isBody }) => {
    if (chapterTitle) {
      if (!hasText) titles.pop();
      titles.push(chapterTitle);
      hasText = false;
    } else if (isBody) hasText = true;
    return Math.max(0, titles.length - 1);
  });
  // The last one may have just been begun.
  if (!hasText) titles.pop();
  const last = Math.max(0, titles.length - 1);
  return { titles, chapterOf: chapterOf.map((index) => Math.min(index, last)) };
}
