import { comparePieces } from "../../model/comparePieces";
import type { Paragraph, ParagraphContent } from "../../model/paragraph";
import { pauseIfDue } from "../../model/pauseIfDue";
import { parseParagraph } from "../../model/read/parseParagraph";
import { getChildElements, type XmlElement } from "../../model/read/xml";
import { recordAsRead } from "../../model/source";
import type { Theme } from "../../model/theme";
import { readElement } from "../write/readElement";
import { findInFile, type ParagraphInFile } from "./paragraphInFile";
import { frameParagraph, rewriteContent } from "./rewriteParagraph";
import type { SourceTexts } from "./sourceTexts";

// A whole book can stand in one paragraph, in thousands of pieces of text. It is read and written piece by piece,
// so that the author can write meanwhile.

const MANY_ITEMS = 1000;
/** Characters in the file that are read in a moment. */
const PIECE_LENGTH = 2 ** 14;

/** A part of the content of a paragraph. */
type PieceInFile = Readonly<{ items: readonly ParagraphContent[]; xml: string; start: number }>;

export type LongParagraph = Pick<ParagraphInFile, "record" | "wrapper"> &
  Readonly<{ pieces: readonly PieceInFile[] }>;

/**
 * Finds a long paragraph in its `text`, which begins at `start` in the file. Null for a shorter one, and for one
 * that holds anything but text.
 */
export async function findPieces(
  record: Paragraph,
  text: string,
  start: number,
  theme: Theme,
): Promise<LongParagraph | null> {
  const { content } = record;
  // In a comment could stand what looks like the end of a run.
  if (content.length < MANY_ITEMS || !content.every(isText) || text.includes("<!")) return null;
  const endTag = text.slice(text.lastIndexOf("</"));
  const head = text.slice(0, text.search(/<(\w+:)?r[\s>]/)) + endTag;
  const { wrapper } = findInFile({ ...record, content: [] }, head, start, theme);

  const pieces: PieceInFile[] = [];
  const endOfRun = endTag.replace(/p\s*>$/, "r>");
  const contentEnd = text.length - endTag.length;
  let from = wrapper.startTag.length + wrapper.properties.length;
  let count = 0;
  for (let to = from; from < contentEnd; ) {
    const cut = text.indexOf(endOfRun, Math.max(to, from + PIECE_LENGTH));
    to = cut < 0 ? contentEnd : cut + endOfRun.length;
    const xml = text.slice(from, to);
    const root = readElement(asParagraph(xml, wrapper));
    const read = parseParagraph(root, { theme }).content;
    const items = content.slice(count, count + read.length);
    const isWhole = textOf(read.at(-1)) === textOf(items.at(-1));
    if (!getChildElements(root).every(isPlain) || (!isWhole && cut < 0)) return null;
    if (!isWhole) continue; // Its last run is one with the next.
    pieces.push({ items, xml, start: start + from });
    count += items.length;
    from = to;
    const pause = pauseIfDue();
    if (pause) await pause;
  }
  return count === content.length ? { record, wrapper, pieces } : null;
}

const isText = (item: ParagraphContent) =>
  item.type === "run" && item.content.every(({ type }) => type === "text");

const textOf = (item: ParagraphContent | undefined) =>
  item?.type === "run"
    ? item.content.map((one) => (one.type === "text" ? one.text : "")).join("")
    : "";

/** Not an element that stands around several runs. */
const isPlain = (element: XmlElement) =>
  element.localName === "r" || getChildElements(element).length === 0;

const asParagraph = (xml: string, { endTag }: ParagraphInFile["wrapper"]) =>
  endTag.replace("/", "") + xml + endTag;

/** See `rewriteParagraph`. Pieces that nobody has touched stay as they are written. */
export async function rewritePieces(
  paragraph: Paragraph,
  { record, wrapper, pieces }: LongParagraph,
  { theme, texts }: Readonly<{ theme: Theme; texts: SourceTexts }>,
): Promise<string> {
  const written: string[] = [];
  for (const part of comparePieces(pieces, paragraph.content.map(recordAsRead))) {
    const content = paragraph.content.slice(part.from, part.to);
    const [piece] = part.pieces;
    const isUntouched = part.isSame && content.every((item, index) => item === piece?.items[index]);
    const paragraphs = isUntouched
      ? []
      : part.pieces.map(({ items, xml, start }) => ({
          ...findInFile({ ...record, content: items }, asParagraph(xml, wrapper), start, theme),
          record,
        }));
    written.push(
      isUntouched && piece
        ? piece.xml
        : rewriteContent({ ...paragraph, content }, { paragraphs, texts }),
    );
    const pause = pauseIfDue();
    if (pause) await pause;
  }
  return frameParagraph(paragraph, { record, wrapper }, texts, written.join(""));
}
