import type { Node } from "prosemirror-model";
import {
  collectHeadings,
  type HeadingEntry,
  readTitle,
} from "../../editor/schema/paragraphs/headings";
import { remember } from "../../model/remember";
import { isChapterLike } from "./chapterTitles";

/** The headings of a manuscript, where those of level 0 are its chapters. */
export function collectHeadingsEnhanced(doc: Node): HeadingEntry[] {
  const headings = collectHeadings(doc);
  const topHeadings = headings.filter(({ level }) => level === 0);
  const named = topHeadings.filter(({ text }) => isChapterLike(text));
  // One "Prologue" must not take "The Storm" and "The Calm" out of the list.
  const otherCount = topHeadings.length - named.length;
  if (named.length > 0 && named.length >= otherCount) {
    return headings.map((heading) =>
      heading.level > 0 || isChapterLike(heading.text) ? heading : { ...heading, level: 1 },
    );
  }
  const titles = collectChapterTitles(doc);
  if (titles.length === 0 || titles.length < otherCount) return headings;
  const lowerHeadings = headings.filter(({ level }) => level > 0);
  return [...titles, ...lowerHeadings].sort((a, b) => a.pmPos - b.pmPos);
}

/** The paragraphs that read like the title of a chapter, whatever their style. */
function collectChapterTitles(doc: Node): HeadingEntry[] {
  const titles: HeadingEntry[] = [];
  doc.descendants((node, pmPos) => {
    if (node.type.name !== "paragraph") return true;
    const text = readChapterTitle(node);
    if (text) titles.push({ text, level: 0, pmPos });
    return false;
  });
  return titles;
}

/** Empty when the paragraph is no title of a chapter. */
const readChapterTitle = remember((paragraph: Node) => {
  const text = readTitle(paragraph);
  return isChapterLike(text) ? text : "";
});
