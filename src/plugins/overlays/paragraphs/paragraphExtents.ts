import type { Node } from "prosemirror-model";
import { remember } from "../../../model/remember";
import { sum } from "../../../model/sum";
import { countParagraphWords } from "../text/countParagraphWords";
import type { TextRange } from "../text/textChange";

/** A paragraph and how far into the book it ends. */
export interface ParagraphExtent extends TextRange {
  node: Node;
  /** Counts from 0. */
  index: number;
  wordCount: number;
  /** With those of all paragraphs before it. */
  cumulativeWords: number;
  /** From 0 to 1; 0 in a document without words. */
  progress: number;
}

/** In document order, also those in tables and text boxes. */
export function extractParagraphs(doc: Node): ParagraphExtent[] {
  const paragraphs: ParagraphExtent[] = [];
  let cumulativeWords = 0;
  doc.descendants((node, from) => {
    if (node.type.name !== "paragraph") return true;
    const wordCount = countParagraphWords(node);
    cumulativeWords += wordCount;
    const index = paragraphs.length;
    const to = from + node.nodeSize;
    paragraphs.push({ node, from, to, index, wordCount, cumulativeWords, progress: 0 });
    return false;
  });
  const total = cumulativeWords || 1;
  for (const paragraph of paragraphs) paragraph.progress = paragraph.cumulativeWords / total;
  return paragraphs;
}

/** For the overlays, which all ask about the same document. */
export const extractParagraphsCached = remember(extractParagraphs);

/**
 * One chapter record for each paragraph, which belongs where its last word stands. Chapters of unknown
 * length are taken for equal shares of the words.
 */
export function mapChapterDataToParagraphs<Chapter extends { wordCount?: number }>(
  paragraphs: readonly ParagraphExtent[],
  chapters: readonly Chapter[],
): Chapter[] {
  const total = paragraphs.at(-1)?.cumulativeWords || 1;
  if (chapters.length > 0 && chapters.every(({ wordCount }) => wordCount)) {
    return placeByLength(paragraphs, chapters, total);
  }
  return paragraphs.flatMap(({ cumulativeWords }) => {
    // Whole numbers: fractions would move a paragraph that ends exactly with its chapter.
    const index = Math.floor((cumulativeWords * chapters.length) / total);
    return chapters[Math.min(index, chapters.length - 1)] ?? [];
  });
}

/** The lengths are those of the analysis: by now the book may be longer. */
function placeByLength<Chapter extends { wordCount?: number }>(
  paragraphs: readonly ParagraphExtent[],
  chapters: readonly Chapter[],
  total: number,
): Chapter[] {
  const length = sum(chapters.map(({ wordCount = 0 }) => wordCount));
  let index = 0;
  let end = chapters[0]?.wordCount ?? 0;
  return paragraphs.map(({ cumulativeWords }) => {
    // Whole numbers: fractions would move a paragraph that ends exactly with its chapter.
    while (cumulativeWords * length > end * total) end += chapters[++index]?.wordCount ?? 0;
    return chapters[index]!;
  });
}
