import type { BlockMeasure } from "./blockMeasure";
import type { DocumentLayout, PageColumns, PageMargins, PageSize } from "./documentLayout";
import type { FlowBlock } from "./flowBlock";
import { calculateChainHeight, computeKeepNextChains, type KeepNextChain } from "./keepNextChains";
import { createPaginator, type Paginator } from "./paginator";
import { withContextualSpacing } from "./paragraphSpacing";
import { placeBlock } from "./placeBlock";

export interface LayoutOptions {
  pageSize?: PageSize;
  margins?: Partial<PageMargins>;
  columns?: PageColumns;
  /** By page number: room kept free at the foot of the page for its footnotes. */
  footnoteReservedHeights?: ReadonlyMap<number, number>;
  /** Only handed on to the layout. */
  pageGap?: number;
}

/** 8.5 by 11 inches. */
export const DEFAULT_PAGE_SIZE: PageSize = { w: 816, h: 1056 };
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
  chains: ReadonlyMap<number, KeepNextChain>;
  paginator: Paginator;
  pageSize: PageSize;
  contentWidth: number;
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
  const { pageSize = DEFAULT_PAGE_SIZE, columns, footnoteReservedHeights } = options;
  const { top = DEFAULT_MARGIN, bottom = DEFAULT_MARGIN } = options.margins ?? {};
  const { left = DEFAULT_MARGIN, right = DEFAULT_MARGIN } = options.margins ?? {};
  const { header = top, footer = bottom } = options.margins ?? {};
  const contentWidth = pageSize.w - left - right;
  if (contentWidth <= 0) {
    throw new Error("layoutDocument: page size and margins yield no content area");
  }
  const margins = { top, right, bottom, left, header, footer };
  const paginator = createPaginator({ pageSize, margins, columns, footnoteReservedHeights });
  const chains = computeKeepNextChains(blocks);
  return { blocks, measures, chains, paginator, pageSize, contentWidth };
}

export function placeNext(run: LayoutRun, index: number): void {
  const { blocks, measures, chains, paginator, contentWidth } = run;
  const block = withContextualSpacing(blocks, index);
  if (!block) return;
  if (hasPageBreakBefore(block)) paginator.forcePageBreak();
  const chain = chains.get(index);
  if (chain && wantsNewPage(calculateChainHeight(chain, blocks, measures), paginator)) {
    paginator.forcePageBreak();
  }
  placeBlock(block, measures[index], paginator, contentWidth);
}

export const hasPageBreakBefore = (block: FlowBlock) =>
  block.kind === "paragraph" && block.attrs?.pageBreakBefore === true;

/** Whether a chain of that height is better off on a page of its own. */
function wantsNewPage(chainHeight: number, paginator: Paginator): boolean {
  const { page, topMargin, contentBottom } = paginator.getCurrentState();
  return (
    page.fragments.length > 0 &&
    chainHeight <= contentBottom - topMargin &&
    !paginator.fits(chainHeight)
  );
}

export function finishLayout(run: LayoutRun, options: LayoutOptions): DocumentLayout {
  run.paginator.getCurrentState(); // an empty document has a page too
  const layout: DocumentLayout = { pageSize: run.pageSize, pages: run.paginator.pages };
  if (options.columns) layout.columns = options.columns;
  if (options.pageGap !== undefined) layout.pageGap = options.pageGap;
  return layout;
}
