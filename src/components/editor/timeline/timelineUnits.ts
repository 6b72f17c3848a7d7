import { isRecord } from "../../../model/isRecord";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { ChapterCritique } from "../../../services/records/manuscriptAnalysis";
import { readList, readText, readTexts } from "../readValues";
import { chapterTimelineCritiques } from "./chapterTimelineCritiques";

/** The book in the steps of the timeline, in reading order. */
export interface TimelineUnits {
  mode: "page" | "chapter" | "none";
  /** At least 1. More than `units`, or fewer, when the analysis knows other pages than the book has. */
  count: number;
  units: TimelineUnit[];
}

export interface TimelineUnit {
  /** The people and things that the analysis found there. */
  entities: string[];
  /** What was written about the chapter; empty for a page. */
  account: string;
  sourceText: string;
}

export type TimelineSources = Pick<
  BookRecord,
  "pageCount" | "pageCritiques" | "pageEntityMentions"
> & {
  /** All lists of chapters in the book's analysis. */
  chapterLists: readonly unknown[];
};

export function readTimelineUnits(book: TimelineSources): TimelineUnits {
  const pages = readPages(book.pageEntityMentions);
  if (readList(book.pageCritiques).some(Boolean) && pages.some(hasContent)) {
    return { mode: "page", count: Math.max(1, book.pageCount || pages.length), units: pages };
  }
  const chapters = chapterTimelineCritiques(book.chapterLists).map(readChapter);
  if (chapters.some(hasContent)) {
    return { mode: "chapter", count: chapters.length, units: chapters };
  }
  return { mode: "none", count: 1, units: [] };
}

const readPages = (mentions: unknown): TimelineUnit[] =>
  readList(mentions).map((page) => ({
    entities: readList(isRecord(page) ? page.entities : undefined).flatMap(readTexts),
    account: "",
    sourceText: "",
  }));

function readChapter(chapter: ChapterCritique): TimelineUnit {
  const { chapterTitle, critique, summary, bestQuote } = chapter;
  return {
    entities: readList(chapter.entities).flatMap(readTexts),
    account: [chapterTitle, critique, summary, bestQuote].map(readText).filter(Boolean).join(" "),
    sourceText: readText(chapter.sourceText),
  };
}

const hasContent = ({ entities, account, sourceText }: TimelineUnit) =>
  entities.length > 0 || account.trim() !== "" || sourceText.trim() !== "";
