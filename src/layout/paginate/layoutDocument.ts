import { remember } from "../../model/remember";
import { isFloatingImageRun } from "../flow/floatingZones";
import type { FlowBlock, ParagraphBlock } from "../flow/flowBlock";
import { placePicture } from "../flow/objectPlace";
import { getBorderRoom } from "../flow/paragraphBorders";
import { getSpacingBefore, withSharedSpacing } from "../flow/paragraphSpacing";
import type { BlockMeasure } from "../measure/blockMeasure";
import type { DocumentLayout, PageColumns, PageMargins, PageSize } from "./documentLayout";
import { calculateChainHeight, calculateChainNotes, findChain } from "./keepNextChains";
import { getSeparatorHeight } from "./layoutParagraph";
import { type FootnoteHeights, getNoteHeights } from "./noteHeights";
import { DEFAULT_PAGE_SIZE } from "./pageGeometry";
import { findSection, getContentWidth, type PageSection } from "./pageSections";
import { createPaginator, type Paginator } from "./paginator";
import { placeBlock, startSection } from "./placeBlock";

export interface LayoutOptions {
  pageSize?: PageSize;
  margins?: Partial<PageMargins>;
  /** In place of the size and margins, when not all pages have the same. */
  sections?: readonly PageSection[];
  columns?: PageColumns;
  /** Each note takes its room at the foot of the page on which the text refers to it. */
  footnoteHeights?: FootnoteHeights;
  /** Only handed on to the layout. */
  pageGap?: number;
  /** How many blocks from the start are where they were in the last layout of the same text. */
  unmovedBlocks?: number;
  /** From this block on, all have moved by the same distance since the last run. */
  movedAlikeFrom?: number;
}

const DEFAULT_MARGIN = 96;

/** Places the blocks on pages. `measures` holds one measure for each block, in the same order. */
export function layoutDocument(
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
  options: LayoutOptions = {},
): DocumentLayout {
  const run = startLayout(blocks, measures, options);
  for (let index = 0; index < blocks.length; index++) placeNext(run, index);
  return finishLayout(run, options);
}

/** One walk through the blocks, each placed where the ones before it left off. */
export interface LayoutRun {
  blocks: readonly FlowBlock[];
  measures: readonly BlockMeasure[];
  paginator: Paginator;
  pageSize: PageSize;
  sections: readonly PageSection[];
  footnoteHeights?: FootnoteHeights;
}

export function startLayout(
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
  options: LayoutOptions,
): LayoutRun {
  if (blocks.length !== measures.length) {
    throw new Error(
      `layoutDocument: expected one measure per block (blocks=${blocks.length}, measures=${measures.length})`,
    );
  }
  const { pageSize = DEFAULT_PAGE_SIZE, columns, footnoteHeights } = options;
  const { top = DEFAULT_MARGIN, bottom = DEFAULT_MARGIN } = options.margins ?? {};
  const { left = DEFAULT_MARGIN, right = DEFAULT_MARGIN } = options.margins ?? {};
  const { header = top, footer = bottom } = options.margins ?? {};
  const margins = { top, right, bottom, left, header, footer };
  const { sections = [{ end: blocks.length, pageSize, margins }] } = options;
  if (sections.some((section) => getContentWidth(section) <= 0)) {
    throw new Error("layoutDocument: page size and margins yield no content area");
  }
  const first = sections[0] ?? { pageSize, margins };
  const paginator = createPaginator({ ...first, columns });
  return { blocks, measures, paginator, pageSize, sections, footnoteHeights };
}

export function placeNext(run: LayoutRun, index: number): void {
  const { blocks, measures, paginator, sections } = run;
  const block = withSharedSpacing(blocks, index);
  if (!block) return;
  if (block.kind === "sectionBreak") {
    const next = findSection(sections, index + 1);
    if (next) startSection(block, next, paginator);
    return;
  }
  // A break with no paragraph behind it begins no page.
  if (block.kind === "pageBreak" && index === blocks.length - 1) return;
  const hasOwnPage = blocks[index - 1]?.kind === "sectionBreak" && isPageEmpty(paginator);
  if (hasPageBreakBefore(block) && !hasOwnPage) paginator.forcePageBreak();
  const measure = measures[index];
  if (measure?.kind === "paragraph" && measure.startsPage && !paginator.isAtTop()) {
    paginator.advance();
  }
  const chain = findChain(blocks, index);
  if (chain) {
    const height = calculateChainHeight(chain, blocks, measures);
    const notes = calculateChainNotes(chain, blocks, measures, run.footnoteHeights);
    const room = notes > 0 ? height + notes + getSeparatorHeight(paginator) : height;
    makeRoomForChain(paginator.getSpaceAbove(getSpacingBefore(block)) + room, paginator);
  }
  makeRoomForPictures(block, paginator);
  placeBlock(block, measure, paginator, getContentWidth(paginator.setup), {
    borderRoom: getBorderRoom(blocks, index),
    noteHeights: getNoteHeights(block, measure, run.footnoteHeights),
  });
}

const isPageEmpty = (paginator: Paginator) =>
  paginator.getCurrentState().page.fragments.length === 0;

export const hasPageBreakBefore = (block: FlowBlock) =>
  block.kind === "paragraph" && block.attrs?.pageBreakBefore === true;

/** A chain that is higher than a page can as well begin here. */
function makeRoomForChain(height: number, paginator: Paginator): void {
  const { topMargin, contentBottom } = paginator.getCurrentState();
  if (height <= contentBottom - topMargin) paginator.ensureFits(height);
}

/** Pictures that move with their text may hang over the foot of the text, but not of the paper. */
function makeRoomForPictures(block: FlowBlock, paginator: Paginator): void {
  const height = block.kind === "paragraph" ? getPicturesBottom(block) : 0;
  if (height === 0 || paginator.isAtTop()) return;
  const { page, cursorY } = paginator.getCurrentState();
  const top = cursorY + paginator.getSpaceAbove(getSpacingBefore(block));
  if (top + height > page.size.h) paginator.advance();
}

/** How far such pictures reach below the top of their paragraph, in pixels. */
const getPicturesBottom = remember(({ runs }: ParagraphBlock) =>
  runs.reduce((bottom, run) => {
    if (run.kind !== "image" || !isFloatingImageRun(run)) return bottom;
    const { y, isOnPage } = placePicture(run, 0);
    return isOnPage ? bottom : Math.max(bottom, y + run.height);
  }, 0),
);

export function finishLayout(run: LayoutRun, options: LayoutOptions): DocumentLayout {
  run.paginator.getCurrentState(); // an empty document has a page too
  const layout: DocumentLayout = { pageSize: run.pageSize, pages: run.paginator.pages };
  if (options.columns) layout.columns = options.columns;
  if (options.pageGap !== undefined) layout.pageGap = options.pageGap;
  return layout;
}
