import type { DocumentBody } from "../../../src/model/document";
import { isChapterStyle } from "../../../src/model/isChapterStyle";
import type { Paragraph, ParagraphContent } from "../../../src/model/paragraph";
import { getParagraphFullText } from "../../../src/model/paragraphText";
import { parseDocx } from "../../../src/model/read/parseDocx";
import type { StyleDefinitions } from "../../../src/model/styleDefinitions";
import type { TakeTurns } from "../takeTurns";
import { PageRuler } from "./PageRuler";

/** The text of a book, without headers, notes and comments. */
export interface Manuscript {
  paragraphs: readonly ManuscriptParagraph[];
  pageCount: number;
}

export interface ManuscriptParagraph {
  text: string;
  isHeading: boolean;
  /** With the number that the manuscript gives it; only where a chapter begins. */
  chapterTitle?: string;
  /** Where it stands, in pages from the beginning of the book: 1.5 is the middle of the second. */
  top: number;
  bottom: number;
}

export async function readManuscript(
  docx: Uint8Array<ArrayBuffer>,
  takeTurns: TakeTurns,
): Promise<Manuscript> {
  const { document, styles } = (
    await parseDocx(docx, {
      preloadFonts: false,
      parseHeadersFooters: false,
      parseNotes: false,
      detectVariables: false,
      keepsPicturesPacked: true,
    })
  ).package;
  const ruler = new PageRuler(document, styles);
  const paragraphs: ManuscriptParagraph[] = [];
  for (const paragraph of paragraphsIn(document.content)) {
    await takeTurns();
    const text = visibleText(paragraph);
    const level = headingLevel(paragraph, styles);
    const isHeading = level !== undefined;
    const isTitle = level === 0 && text.trim() !== "";
    const whole = {
      text,
      isHeading,
      ...(isTitle && { chapterTitle: titleOf(paragraph, text) }),
      ...ruler.place(paragraph, text),
    };
    paragraphs.push(...(isHeading ? [whole] : linesOf(whole)));
  }
  return { paragraphs, pageCount: ruler.pageCount };
}

/** The page, counted from 0, on which a place in a paragraph stands; `share` runs from 0 to 1. */
export const pageIndexAt = ({ top, bottom }: ManuscriptParagraph, share: number): number =>
  Math.floor(top + (bottom - top) * share);

const titleOf = ({ listRendering }: Paragraph, text: string): string =>
  `${listRendering?.marker ?? ""} ${text}`.replace(/\s+/g, " ").trim();

/** Some authors write a whole book as one paragraph of many lines. */
function linesOf(paragraph: ManuscriptParagraph): ManuscriptParagraph[] {
  const { text, top, bottom } = paragraph;
  if (!LINE_END.test(text)) return [paragraph];
  const placeAt = (letter: number) => top + ((bottom - top) * letter) / text.length;
  let end = -1;
  return text.split(LINE_END).map((line) => {
    const start = end + 1;
    end = start + line.length;
    return { ...paragraph, text: line, top: placeAt(start), bottom: placeAt(end) };
  });
}

const LINE_END = /[\n\f]/;

function* paragraphsIn(blocks: DocumentBody["content"]): Generator<Paragraph> {
  for (const block of blocks) {
    if (block.type === "paragraph") yield block;
    else
      for (const cell of block.rows.flatMap((row) => row.cells)) yield* paragraphsIn(cell.content);
  }
}

/** With what tracked changes add, and without what they delete. */
const visibleText = (paragraph: Paragraph): string =>
  getParagraphFullText({ ...paragraph, content: paragraph.content.flatMap(withoutFrame) });

const withoutFrame = (item: ParagraphContent): readonly ParagraphContent[] =>
  item.type === "insertion" || item.type === "moveTo" || item.type === "inlineSdt"
    ? item.content
    : [item];

/** 0 for a chapter's title; undefined for plain text. */
function headingLevel({ formatting }: Paragraph, styles?: StyleDefinitions): number | undefined {
  const { styleId } = formatting ?? {};
  if (isChapterStyle(styleId)) return 0;
  const style = styles?.styles.find((one) => one.styleId === styleId);
  const level = formatting?.outlineLevel ?? style?.pPr?.outlineLevel;
  return level === undefined || level > 8 ? undefined : level;
}
