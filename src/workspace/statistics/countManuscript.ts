import type { Node } from "prosemirror-model";
import { paragraphAttrs } from "../../editor/schema/base/nodeAttrs";
import { plainTextOf } from "../../editor/schema/input/plainTextOf";
import { remember } from "../../model/remember";
import { sum } from "../../model/sum";

interface ManuscriptCounts {
  words: number;
  /** Headings of chapters, by their style. */
  chapters: number;
}

/** Of a text, or of any part that holds paragraphs. */
export const countManuscript = remember(
  (node: Node): ManuscriptCounts =>
    node.isTextblock ? countParagraph(node) : addUp(node.children.map(countManuscript)),
);

const CHAPTER_STYLES = ["heading 1", "heading1", "chapter heading", "chapter", "chapterheading"];

function countParagraph(paragraph: Node): ManuscriptCounts {
  const text = paragraph.textBetween(0, paragraph.content.size, "", plainTextOf);
  const styleId = paragraphAttrs(paragraph).styleId?.toLowerCase() ?? "";
  return {
    words: countWords(text),
    chapters: CHAPTER_STYLES.includes(styleId) ? 1 : 0,
  };
}

/** Makes no list of them: a novel has hundreds of thousands. */
function countWords(text: string): number {
  const word = /\S+/g;
  let count = 0;
  while (word.test(text)) count++;
  return count;
}

const addUp = (parts: readonly ManuscriptCounts[]): ManuscriptCounts => ({
  words: sum(parts.map(({ words }) => words)),
  chapters: sum(parts.map(({ chapters }) => chapters)),
});
