import type { Document } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import { type FindOptions, findAllMatches } from "./findAllMatches";
import { getItemText, getParagraphPlainText } from "./plainText";

/** A place where the text was found. */
export interface FindMatch {
  /** Among the paragraphs of the body that stand in no table. */
  paragraphIndex: number;
  /** The item of the paragraph in which it begins. */
  contentIndex: number;
  /** Within the text of that item. */
  startOffset: number;
  /** Behind the item's text when the match goes on in the next one. */
  endOffset: number;
  /** As the document has it. */
  text: string;
}

export interface FindResult {
  matches: readonly FindMatch[];
  totalCount: number;
  /** -1 when there is none. */
  currentIndex: number;
}

/** In the order of the text. */
export function findInDocument(
  document: Document,
  searchText: string,
  options: FindOptions,
): FindMatch[] {
  const { content } = document.package.document;
  return content
    .filter((block) => block.type === "paragraph")
    .flatMap((paragraph, index) => findInParagraph(paragraph, searchText, options, index));
}

export function findInParagraph(
  paragraph: Paragraph,
  searchText: string,
  options: FindOptions,
  paragraphIndex: number,
): FindMatch[] {
  const text = getParagraphPlainText(paragraph);
  const matches = findAllMatches(text, searchText, options);
  if (matches.length === 0) return [];
  const starts = getItemStarts(paragraph);
  return matches.map(({ start, end }) => {
    const { contentIndex, offsetInContent } = findContentAtOffset(paragraph, start, starts);
    const endOffset = offsetInContent + end - start;
    const found = text.slice(start, end);
    return { paragraphIndex, contentIndex, startOffset: offsetInContent, endOffset, text: found };
  });
}

/** The item into which an offset of the text falls; behind the text it is the last one's beginning. */
export function findContentAtOffset(
  paragraph: Paragraph,
  offset: number,
  starts = getItemStarts(paragraph),
) {
  let contentIndex = 0;
  for (let end = starts.length; end - contentIndex > 1; ) {
    const middle = (contentIndex + end) >> 1;
    if ((starts[middle] ?? 0) <= offset) contentIndex = middle;
    else end = middle;
  }
  const item = paragraph.content[contentIndex];
  const inside = offset - (starts[contentIndex] ?? 0);
  return { contentIndex, offsetInContent: item && inside < getItemText(item).length ? inside : 0 };
}

/** Where the text of each item begins in that of the paragraph. */
export function getItemStarts({ content }: Paragraph): number[] {
  let length = 0;
  return content.map((item) => {
    const start = length;
    length += getItemText(item).length;
    return start;
  });
}
