import type { Document } from "../../../model/document";
import type { Paragraph } from "../../../model/paragraph";
import { type FindOptions, findAllMatches } from "./findAllMatches";
import { getItemText, getParagraphPlainText } from "./plainText";

/** A place in the records of a document where the text was found. */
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

/** `Match` says where something was found, in the terms of what was searched. */
export interface FindResult<Match = FindMatch> {
  matches: readonly Match[];
  totalCount: number;
  /** -1 when there is none. */
  currentIndex: number;
}

/** In the order of the text. */
export const findInDocument = (
  document: Document | null,
  searchText: string,
  options: FindOptions,
): FindMatch[] =>
  (document?.package.document.content ?? [])
    .filter((block) => block.type === "paragraph")
    .flatMap((paragraph, index) => findInParagraph(paragraph, searchText, options, index));

export function findInParagraph(
  paragraph: Paragraph,
  searchText: string,
  options: FindOptions,
  paragraphIndex: number,
): FindMatch[] {
  const text = getParagraphPlainText(paragraph);
  return findAllMatches(text, searchText, options).map(({ start, end }) => {
    const { contentIndex, offsetInContent } = findContentAtOffset(paragraph, start);
    return {
      paragraphIndex,
      contentIndex,
      startOffset: offsetInContent,
      endOffset: offsetInContent + end - start,
      text: text.slice(start, end),
    };
  });
}

/** The item into which an offset of the text falls; behind the text it is the beginning of the last one. */
export function findContentAtOffset({ content }: Paragraph, offset: number) {
  let start = 0;
  for (const [contentIndex, item] of content.entries()) {
    const { length } = getItemText(item);
    if (offset < start + length) return { contentIndex, offsetInContent: offset - start };
    start += length;
  }
  return { contentIndex: Math.max(content.length - 1, 0), offsetInContent: 0 };
}
