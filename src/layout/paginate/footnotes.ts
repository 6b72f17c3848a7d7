import type { DocxPackage, Footnote } from "../../model/document";
import { getFootnoteText } from "../../model/noteText";
import type { FlowBlock, FlowRun, ParagraphBlock } from "../flow/flowBlock";
import type { FlowOptions } from "../flow/flowOptions";
import { convertStoredContent, lookAlike } from "../flow/storedContent";
import type { BlockMeasure } from "../measure/blockMeasure";
import type { HeaderFooterContent } from "../measure/headerFooterContent";
import { measureBlock } from "../measure/measureBlock";
import type { SectionWidth } from "../measure/measureSections";
import { stackBlocks } from "../measure/stackBlocks";
import type { LayoutPage } from "./documentLayout";
import type { FootnoteHeights } from "./noteHeights";
import { findSection } from "./pageSections";
import { getTextRange } from "./textOnPages";

/** A note as it stands at the foot of a page. */
export interface FootnoteRenderItem {
  displayNumber: string;
  text: string;
  /** The text as it was measured, with its number before it. */
  content?: Pick<HeaderFooterContent, "blocks" | "measures">;
}

/** Points, of a note's number and of text that names no size. */
export const FOOTNOTE_FONT_SIZE = 8;

export interface FootnoteRef {
  footnoteId: number;
  blockIndex: number;
  pmPos: number;
}

export interface FootnoteContent {
  id: number;
  /** Counts from 1, in the order in which the notes are first referred to. */
  displayNumber: number;
  blocks: readonly ParagraphBlock[];
  measures: readonly BlockMeasure[];
  height: number;
}

/** The references in top-level paragraphs; notes of tables are not laid out. */
export function collectFootnoteRefs(blocks: readonly FlowBlock[]): FootnoteRef[] {
  const references: FootnoteRef[] = [];
  for (const [blockIndex, block] of blocks.entries()) {
    if (block.kind !== "paragraph") continue;
    for (const run of block.runs) {
      if (run.kind !== "text" || run.footnoteRefId === undefined) continue;
      references.push({ footnoteId: run.footnoteRefId, blockIndex, pmPos: run.pmStart ?? 0 });
    }
  }
  return references;
}

/** By page number the ids of its notes, in the order of their references. */
export function mapFootnotesToPages(
  pages: readonly LayoutPage[],
  references: readonly FootnoteRef[],
): Map<number, number[]> {
  const idsByPage = new Map<number, number[]>();
  let pageIndex = 0;
  let lastPos = 0;
  for (const { footnoteId, pmPos } of references) {
    // References come in the order of the text: the search goes on where the last one ended.
    const found = findPageIndex(pages, pmPos, pmPos < lastPos ? 0 : pageIndex);
    const page = pages[found];
    if (!page) continue;
    pageIndex = found;
    lastPos = pmPos;
    const ids = idsByPage.get(page.number) ?? [];
    idsByPage.set(page.number, ids);
    if (!ids.includes(footnoteId)) ids.push(footnoteId);
  }
  return idsByPage;
}

function findPageIndex(pages: readonly LayoutPage[], pos: number, from: number): number {
  let index = from;
  for (let page = pages[index]; page && !holdsPosition(page, pos); page = pages[++index]);
  return index;
}

const holdsPosition = (page: LayoutPage, pos: number) =>
  page.fragments.some((fragment) => {
    const { start, end } = getTextRange(fragment);
    return start >= 0 && start <= pos && pos < end;
  });

/** By id the notes that are referred to, numbered in the order of their first references. */
export function buildFootnoteContentMap(
  footnotes: readonly Footnote[],
  references: readonly FootnoteRef[],
  widths: readonly SectionWidth[],
  options: FlowOptions = {},
): Map<number, FootnoteContent> {
  const footnotesById = indexNormalFootnotes(footnotes);
  const contents = new Map<number, FootnoteContent>();
  for (const { footnoteId, blockIndex } of references) {
    const footnote = footnotesById.get(footnoteId);
    if (!footnote || contents.has(footnoteId)) continue;
    const displayNumber = contents.size + 1;
    const { contentWidth = 0 } = findSection(widths, blockIndex) ?? {};
    const content = convertFootnoteToContent(footnote, displayNumber, contentWidth, options);
    contents.set(footnoteId, content);
  }
  return contents;
}

/** Without the separators, which the file keeps among the notes. */
const indexNormalFootnotes = (footnotes: readonly Footnote[]) =>
  new Map(
    footnotes
      .filter(({ noteType = "normal" }) => noteType === "normal")
      .map((footnote) => [footnote.id, footnote]),
  );

interface ConvertedNote {
  displayNumber: number;
  options: FlowOptions;
  blocks: readonly ParagraphBlock[];
}

// Every layout asks for all notes of the book, and the measures of the same blocks are found again.
const conversions = new WeakMap<Footnote, ConvertedNote>();

export function convertFootnoteToContent(
  footnote: Footnote,
  displayNumber: number,
  contentWidth: number,
  options: FlowOptions = {},
): FootnoteContent {
  let conversion = conversions.get(footnote);
  if (conversion?.displayNumber !== displayNumber || !lookAlike(conversion.options, options)) {
    const blocks = convertFootnote(footnote, displayNumber, options);
    conversion = { displayNumber, options, blocks };
    conversions.set(footnote, conversion);
  }
  const { blocks } = conversion;
  const measures = blocks.map((block) => measureBlock(block, contentWidth));
  const { height } = stackBlocks(blocks, measures);
  return { id: footnote.id, displayNumber, blocks, measures, height };
}

function convertFootnote(
  { id, content }: Footnote,
  displayNumber: number,
  options: FlowOptions,
): ParagraphBlock[] {
  const paragraphs = convertStoredContent(content, options).filter(
    (block) => block.kind === "paragraph",
  );
  for (const [index, paragraph] of paragraphs.entries()) {
    const { runs, attrs } = paragraph;
    const fontSize = attrs?.defaultFontSize ?? FOOTNOTE_FONT_SIZE;
    paragraph.id = content.length > 0 ? `fn-${id}-p${index}` : `fn-${id}-empty`;
    paragraph.runs = runs.filter(isPrinted).map((run) => ({ fontSize, ...run }));
    if (index === 0) paragraph.runs.unshift(...createNumber(displayNumber, paragraph));
    if (paragraph.runs.length === 0) paragraph.runs.push({ kind: "text", text: "", fontSize });
  }
  return paragraphs;
}

/** The note's own mark gives way to its number. */
const isPrinted = (run: FlowRun) =>
  run.kind !== "image" && !(run.kind === "text" && run.footnoteRefId !== undefined);

/** In the font of the text behind it, from which a space keeps it apart: most notes have their own. */
function createNumber(displayNumber: number, { runs, attrs = {} }: ParagraphBlock): FlowRun[] {
  const [first] = runs.filter((run) => run.kind === "text");
  const { fontFamily = attrs.defaultFontFamily } = first ?? {};
  const fontSize = first?.fontSize ?? attrs.defaultFontSize ?? FOOTNOTE_FONT_SIZE;
  const font = { fontSize, ...(fontFamily && { fontFamily }) };
  const number: FlowRun = { kind: "text", text: String(displayNumber), superscript: true, ...font };
  const isApart = runs[0]?.kind === "tab" || /^\s/.test(first?.text ?? "");
  return isApart ? [number] : [number, { kind: "text", text: " ", ...font }];
}

/** The number printed for each note, by its id; a reference holds only the id. */
export const getFootnoteNumbers = (contents: ReadonlyMap<number, FootnoteContent>) =>
  new Map([...contents].map(([id, { displayNumber }]) => [id, displayNumber]));

/** For a layout that makes room for the notes as it goes. */
export const getFootnoteHeights = (
  contents: ReadonlyMap<number, FootnoteContent>,
): FootnoteHeights => new Map([...contents].map(([id, { height }]) => [id, height]));

/** By page number the notes to print; pages without notes are left out. */
export function buildFootnoteRenderItems(
  idsByPage: ReadonlyMap<number, readonly number[]>,
  contents: ReadonlyMap<number, FootnoteContent>,
  document: { package: Pick<DocxPackage, "footnotes"> },
): Map<number, FootnoteRenderItem[]> {
  const footnotesById = indexNormalFootnotes(document.package.footnotes ?? []);
  const itemsByPage = new Map<number, FootnoteRenderItem[]>();
  for (const [pageNumber, ids] of idsByPage) {
    const items = ids.flatMap((id) => {
      const footnote = footnotesById.get(id);
      const content = contents.get(id);
      const displayNumber = String(content?.displayNumber ?? 0);
      return footnote ? [{ displayNumber, text: getFootnoteText(footnote), content }] : [];
    });
    if (items.length > 0) itemsByPage.set(pageNumber, items);
  }
  return itemsByPage;
}
