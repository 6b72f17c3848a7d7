import type { Node } from "prosemirror-model";
import { remember } from "../../../model/remember";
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
