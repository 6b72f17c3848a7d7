import type { HeadingEntry } from "../../editor/schema/paragraphs/headings";

export interface Chapter {
  title: string;
  pmPos: number;
  /** Pages count from 1. */
  startPage: number;
  endPage: number;
  pageCount: number;
}

/** A chapter that begins in the middle of a page owns it: the one before ends a page earlier. */
export function listChapters(
  headings: readonly HeadingEntry[],
  totalPages: number,
  getPage: (pos: number) => number | null,
): Chapter[] {
  if (totalPages === 0) return [];
  const starts = headings
    .filter(({ level }) => level === 0)
    // At the heading itself the text before it ends, which may be on another page.
    .map((heading) => ({ ...heading, page: getPage(heading.pmPos + 1) }));
  return starts.map(({ text, pmPos, page }, index) => {
    const startPage = page ?? 1;
    const nextPage = starts[index + 1]?.page;
    const endPage = Math.max(startPage, nextPage ? nextPage - 1 : totalPages);
    return { title: text, pmPos, startPage, endPage, pageCount: endPage - startPage + 1 };
  });
}

/** The chapter that a page belongs to; the first one also owns what stands before it. */
export const findActiveChapter = (chapters: readonly Chapter[], page: number) =>
  chapters.findLast(({ startPage }) => startPage <= page) ?? chapters[0];
