import type { DocxPackage, Footnote } from "../model/document";
import { getFootnoteText, shownRuns } from "../model/noteText";
import type { Paragraph } from "../model/paragraph";
import type { BlockMeasure } from "./blockMeasure";
import type { LayoutPage } from "./documentLayout";
import { convertDocumentRunsToFlowRuns } from "./documentRuns";
import type { FlowBlock, FlowRun, ParagraphBlock } from "./flowBlock";
import { getTotalHeight, measureBlock } from "./measureBlock";
import type { FootnoteRenderItem } from "./paintedPage";

/** Points, of a note's number and of text that names no size. */
export const FOOTNOTE_FONT_SIZE = 8;
/** Pixels for the rule above the notes of a page. */
export const SEPARATOR_HEIGHT = 12;

export interface FootnoteRef {
  footnoteId: number;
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
  for (const block of blocks) {
    if (block.kind !== "paragraph") continue;
    for (const run of block.runs) {
      if (run.kind !== "text" || run.footnoteRefId === undefined) continue;
      references.push({ footnoteId: run.footnoteRefId, pmPos: run.pmStart ?? 0 });
    }
  }
  return references;
}

/**
 * By page number the ids of its notes, in the order of their references. A note belongs to the page
 * on which the paragraph of its reference begins.
 */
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
  page.fragments.some(
    ({ pmStart = -1, pmEnd = -1 }) => pmStart >= 0 && pmStart <= pos && pos < pmEnd,
  );

/** By id the notes that are referred to, numbered in the order of their first references. */
export function buildFootnoteContentMap(
  footnotes: readonly Footnote[],
  references: readonly FootnoteRef[],
  contentWidth: number,
): Map<number, FootnoteContent> {
  const footnotesById = indexNormalFootnotes(footnotes);
  const contents = new Map<number, FootnoteContent>();
  for (const { footnoteId } of references) {
    const footnote = footnotesById.get(footnoteId);
    if (!footnote || contents.has(footnoteId)) continue;
    contents.set(footnoteId, convertFootnoteToContent(footnote, contents.size + 1, contentWidth));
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

// Every layout asks for all notes of the book, and the measures of the same blocks are found again.
const conversions = new WeakMap<
  Footnote,
  { displayNumber: number; blocks: readonly ParagraphBlock[] }
>();

export function convertFootnoteToContent(
  footnote: Footnote,
  displayNumber: number,
  contentWidth: number,
): FootnoteContent {
  let conversion = conversions.get(footnote);
  if (conversion?.displayNumber !== displayNumber) {
    conversion = { displayNumber, blocks: convertFootnote(footnote, displayNumber) };
    conversions.set(footnote, conversion);
  }
  const { blocks } = conversion;
  const measures = blocks.map((block) => measureBlock(block, contentWidth));
  const height = measures.reduce((sum, measure) => sum + getTotalHeight(measure), 0);
  return { id: footnote.id, displayNumber, blocks, measures, height };
}

function convertFootnote({ id, content }: Footnote, displayNumber: number): ParagraphBlock[] {
  const emptyText: FlowRun = { kind: "text", text: "", fontSize: FOOTNOTE_FONT_SIZE };
  if (content.length === 0) return [{ kind: "paragraph", id: `fn-${id}-empty`, runs: [emptyText] }];
  const number: FlowRun = {
    kind: "text",
    text: `${displayNumber}  `,
    fontSize: FOOTNOTE_FONT_SIZE,
    superscript: true,
  };
  return content.map((paragraph, index) => {
    const runs = [...(index === 0 ? [number] : []), ...convertNoteText(paragraph)];
    return {
      kind: "paragraph",
      id: `fn-${id}-p${index}`,
      runs: runs.length > 0 ? runs : [emptyText],
    };
  });
}

/** The text that is printed, without pictures. */
const convertNoteText = (paragraph: Paragraph) =>
  convertDocumentRunsToFlowRuns(paragraph.content.flatMap(shownRuns))
    .filter((run) => run.kind !== "image")
    .map((run) => (run.kind === "lineBreak" ? run : { fontSize: FOOTNOTE_FONT_SIZE, ...run }));

/** The number printed for each note, by its id; a reference holds only the id. */
export const getFootnoteNumbers = (contents: ReadonlyMap<number, FootnoteContent>) =>
  new Map([...contents].map(([id, { displayNumber }]) => [id, displayNumber]));

/** By page number the height that its notes need, in pixels. */
export function calculateFootnoteReservedHeights(
  idsByPage: ReadonlyMap<number, readonly number[]>,
  contents: ReadonlyMap<number, FootnoteContent>,
): Map<number, number> {
  const reserves = new Map<number, number>();
  for (const [pageNumber, ids] of idsByPage) {
    const height = ids.reduce((sum, id) => sum + (contents.get(id)?.height ?? 0), 0);
    if (height > 0) reserves.set(pageNumber, height + SEPARATOR_HEIGHT);
  }
  return reserves;
}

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
      const displayNumber = String(contents.get(id)?.displayNumber ?? 0);
      return footnote ? [{ displayNumber, text: getFootnoteText(footnote) }] : [];
    });
    if (items.length > 0) itemsByPage.set(pageNumber, items);
  }
  return itemsByPage;
}
