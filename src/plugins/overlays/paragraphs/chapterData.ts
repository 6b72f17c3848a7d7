import { diffArrays } from "diff";
import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../../../editor/schema/base/nodeAttrs";
import { headingLevel } from "../../../editor/schema/paragraphs/headings";
import { type ChapterParagraph, findChapters } from "../../../model/findChapters";
import { isChapterStyle } from "../../../model/isChapterStyle";
import { remember } from "../../../model/remember";
import { getBlockText, OBJECT } from "../text/flattenText";
import type { ParagraphExtent } from "./paragraphExtents";

/**
 * The chapter record of each paragraph. Titles hold the records to the headings, whatever the author has
 * written since: a chapter that is new has none. Without them, and in a text without headings, they are equal
 * shares of the words, and a paragraph belongs where its last word stands.
 */
export function mapChapterDataToParagraphs<Chapter extends { title?: string }>(
  paragraphs: readonly ParagraphExtent[],
  chapters: readonly Chapter[],
): (Chapter | undefined)[] {
  if (chapters.length > 0 && chapters.every(({ title }) => title)) {
    const { titles, chapterOf } = findChapters(paragraphs.map(({ node }) => readParagraph(node)));
    const records = findByTitles(chapters, titles);
    if (titles.length > 0) return chapterOf.map((index) => records[index]);
  }
  const total = paragraphs.at(-1)?.cumulativeWords || 1;
  return paragraphs.flatMap(({ cumulativeWords }) => {
    // Whole numbers: fractions would move a paragraph that ends exactly with its chapter.
    const index = Math.floor((cumulativeWords * chapters.length) / total);
    return chapters[Math.min(index, chapters.length - 1)] ?? [];
  });
}

const readParagraph = remember((paragraph: Node): ChapterParagraph => {
  const level = isChapterStyle(paragraphAttrs(paragraph).styleId ?? "")
    ? 0
    : headingLevel(paragraph);
  const text = getBlockText(paragraph).replaceAll(OBJECT, " ").replace(/\s+/g, " ").trim();
  return {
    isBody: level === null && text !== "",
    ...(level === 0 && text && { chapterTitle: text }),
  };
});

/** The records of the chapters that have these titles now, and bear them. */
function findByTitles<Chapter extends { title?: string }>(
  chapters: readonly Chapter[],
  titles: readonly string[],
): (Chapter | undefined)[] {
  const before = chapters.map(({ title = "" }) => title);
  let index = 0;
  let replaced = 0;
  const records = diffArrays(before, [...titles], { comparator: isSameTitle }).flatMap(
    ({ count, added, removed }) => {
      if (removed) {
        index += count;
        replaced = count;
        return [];
      }
      // As many others in their place are the same chapters under new titles.
      const start = added ? index - replaced : index;
      const isKnown = !added || count === replaced;
      if (!added) index += count;
      replaced = 0;
      return Array.from({ length: count }, (_, offset) =>
        isKnown ? chapters[start + offset] : undefined,
      );
    },
  );
  return records.map((record, place) => record && { ...record, title: titles[place] });
}

/** The analysis puts the number before a title that the manuscript gives it. */
const isSameTitle = (analysed: string, title: string): boolean =>
  analysed === title || analysed.endsWith(` ${title}`);
