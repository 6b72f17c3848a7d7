import type { FlowBlock } from "../flow/flowBlock";
import { movePiece } from "../flow/flowPieces";
import type { BlockMeasure } from "../measure/blockMeasure";
import type { DocumentLayout, LayoutPage, PageFragment } from "./documentLayout";
import { isMidChain } from "./keepNextChains";
import {
  finishLayout,
  type LayoutOptions,
  type LayoutRun,
  placeNext,
  startLayout,
} from "./layoutDocument";
import { findTextEnds } from "./layoutParagraph";
import { findRowEnds } from "./layoutTable";
import { DEFAULT_PAGE_SIZE } from "./pageGeometry";
import { findSection } from "./pageSections";
import type { PaginatorState } from "./paginator";
import { findChangedRecords, findOtherPlacements } from "./samePlacement";

interface FinishedRun {
  blocks: readonly FlowBlock[];
  measures: readonly BlockMeasure[];
  options: LayoutOptions;
  layout: DocumentLayout;
  pageStarts: readonly PageStart[];
}

/** How a page stood when the first block began on it. */
interface PageStart {
  blockIndex: number;
  fragmentCount: number;
  reservedHeight?: number;
  state: PaginatorState;
}

/** What is not as it was in the last run. */
interface Change {
  /** The first block that may come to stand elsewhere. */
  firstBlock: number;
  /** From this block on all blocks are as before. */
  sameFrom: number;
}

const NO_RUN: FinishedRun = {
  blocks: [],
  measures: [],
  options: {},
  layout: { pageSize: DEFAULT_PAGE_SIZE, pages: [] },
  pageStarts: [],
};

/**
 * Lays a document out again and again while it is being written, with the results of
 * `layoutDocument`. Only the pages from a change to the next place where all stands as before are
 * made anew; the others go over from the last layout, which is thereby used up. When no block
 * moved, the last layout itself comes back, with the positions of the new blocks.
 */
export class IncrementalLayout {
  private last = NO_RUN;

  update(
    blocks: readonly FlowBlock[],
    measures: readonly BlockMeasure[],
    options: LayoutOptions = {},
  ): DocumentLayout {
    const last = hasSameGeometry(this.last.options, options) ? this.last : NO_RUN;
    this.last = NO_RUN; // a run that fails leaves nothing to go on from
    const run = startLayout(blocks, measures, options);
    const changedRecords = findChangedRecords(run, last);
    const change = findChange(run, last, changedRecords);
    const { layout, pageStarts } = change ? layoutChange(run, options, last, change) : last;
    const { unmovedBlocks = 0, movedAlikeFrom = Infinity } = options;
    renewFragments(layout.pages, pageStarts, run, {
      firstMoved: Math.min(unmovedBlocks, changedRecords.start),
      movedAlikeFrom: Math.max(movedAlikeFrom, changedRecords.end),
    });
    this.last = { blocks, measures, options, layout, pageStarts };
    return layout;
  }
}

const hasSameGeometry = (a: LayoutOptions, b: LayoutOptions) =>
  describeGeometry(a) === describeGeometry(b);

const describeGeometry = ({
  pageSize,
  margins,
  sections = [],
  columns,
  pageGap,
  footnoteHeights,
}: LayoutOptions) => {
  const setups = sections.flatMap((section) => [section.pageSize, section.margins]);
  return JSON.stringify([pageSize, margins, setups, columns, pageGap, ...(footnoteHeights ?? [])]);
};

function findChange(
  run: LayoutRun,
  last: FinishedRun,
  changedRecords: { start: number; end: number },
): Change | null {
  const moved = findOtherPlacements(run, last, changedRecords);
  if (!moved && last !== NO_RUN) return null;

  // The block before the change may share its space with it, and a chain looks ahead to its end.
  const { start, end } = moved ?? changedRecords;
  let firstBlock = start - 1;
  while (isMidChain(run.blocks, firstBlock)) firstBlock--;
  return { firstBlock, sameFrom: end };
}

function layoutChange(run: LayoutRun, options: LayoutOptions, last: FinishedRun, change: Change) {
  const { blocks, paginator } = run;
  const resumed = last.pageStarts.findLastIndex(
    ({ blockIndex }) => blockIndex <= change.firstBlock,
  );
  const from = last.pageStarts[resumed];
  if (from) resume(run, last, from);

  const pageStarts = last.pageStarts.slice(0, Math.max(resumed, 0));
  const shift = blocks.length - last.blocks.length;
  const startsBefore = new Map(last.pageStarts.map((start) => [start.blockIndex + shift, start]));
  for (let index = from?.blockIndex ?? 0; index < blocks.length; index++) {
    const state = paginator.states.at(-1);
    if (state && state.page !== pageStarts.at(-1)?.state.page) {
      const { fragments, footnoteReservedHeight: reservedHeight } = state.page;
      const place = { blockIndex: index, fragmentCount: fragments.length, reservedHeight };
      const start = { ...place, state: { ...state } };
      const before = startsBefore.get(index);
      pageStarts.push(start);
      if (before && index > change.sameFrom && goesOnAsBefore(start, before, run)) {
        pageStarts.push(...takeOver(run, last, start, before));
        break;
      }
    }
    placeNext(run, index);
  }
  return { layout: finishLayout(run, options), pageStarts };
}

/** Puts the paginator back to where it was when the page began. */
function resume({ paginator, sections }: LayoutRun, last: FinishedRun, start: PageStart): void {
  const section = findSection(sections, start.blockIndex);
  if (section) paginator.startSection(section);
  const { state, fragmentCount, reservedHeight } = start;
  const page: LayoutPage = {
    ...state.page,
    fragments: state.page.fragments.slice(0, fragmentCount),
    footnoteReservedHeight: reservedHeight,
  };
  paginator.pages.push(...last.layout.pages.slice(0, page.number - 1), page);
  paginator.states.push({ ...state, page });
}

/** Whether the blocks from here on, the same as before, also come to stand as before. */
function goesOnAsBefore(start: PageStart, before: PageStart, { blocks }: LayoutRun): boolean {
  const { state } = start;
  const pageShift = state.page.number - before.state.page.number;
  return (
    state.cursorY === before.state.cursorY &&
    state.columnIndex === before.state.columnIndex &&
    state.contentBottom === before.state.contentBottom &&
    state.trailingSpacing === before.state.trailingSpacing &&
    state.startsAfterBreak === before.state.startsAfterBreak &&
    start.fragmentCount > 0 === before.fragmentCount > 0 &&
    (pageShift % 2 === 0 || !blocks.slice(start.blockIndex).some(asksForEvenOrOdd))
  );
}

const asksForEvenOrOdd = (block: FlowBlock) =>
  block.kind === "sectionBreak" && (block.type === "evenPage" || block.type === "oddPage");

/** Ends the run with the pages of the last one, and returns how those began. */
function takeOver(run: LayoutRun, last: FinishedRun, start: PageStart, before: PageStart) {
  const { page } = start.state;
  const pageBefore = before.state.page;
  page.fragments.push(...pageBefore.fragments.slice(before.fragmentCount));
  page.footnoteReservedHeight = pageBefore.footnoteReservedHeight;
  const pageShift = page.number - pageBefore.number;
  const following = last.layout.pages.slice(pageBefore.number);
  for (const later of following) later.number += pageShift;
  run.paginator.pages.push(...following);

  const blockShift = run.blocks.length - last.blocks.length;
  return last.pageStarts
    .slice(last.pageStarts.indexOf(before) + 1)
    .map((later) => ({ ...later, blockIndex: later.blockIndex + blockShift }));
}

/**
 * Gives the fragments of `firstMoved` and the blocks behind it the ids and positions that these have
 * now. They are changed in place: this runs on every key press, and nearly all only move by a letter.
 */
function renewFragments(
  pages: readonly LayoutPage[],
  pageStarts: readonly PageStart[],
  run: LayoutRun,
  { firstMoved, movedAlikeFrom }: { firstMoved: number; movedAlikeFrom: number },
): void {
  const start = pageStarts.findLast(({ blockIndex }) => blockIndex <= firstMoved);
  const { blockIndex = 0, fragmentCount = 0 } = start ?? {};
  const movedPages = pages.slice(start && start.state.page.number - 1);
  let index = blockIndex - 1;
  for (const [pageIndex, { fragments }] of movedPages.entries()) {
    const first = pageIndex === 0 ? fragmentCount : 0;
    for (const [place, fragment] of fragments.slice(first).entries()) {
      const continues = fragment.kind !== "image" && fragment.continuesFromPrev;
      if (!continues) index = findPlacedBlock(run, index + 1);
      const block = run.blocks[index];
      if (!block) return;
      const distance = (block.pmStart ?? 0) - (fragment.pmStart ?? 0);
      // A new fragment is right already; behind the first old one, all are old.
      if (distance !== 0 && index >= movedAlikeFrom && block.id === fragment.blockId) {
        moveFragments(movedPages.slice(pageIndex), first + place, distance);
        return;
      }
      renewFragment(fragment, block, run.measures[index]);
    }
  }
}

/** From the fragment at `firstOnPage` of the first page on. */
function moveFragments(pages: readonly LayoutPage[], firstOnPage: number, distance: number): void {
  let first = firstOnPage;
  for (const { fragments } of pages) {
    for (let place = first; place < fragments.length; place++)
      movePiece(fragments[place]!, distance);
    first = 0;
  }
}

function renewFragment(
  fragment: PageFragment,
  block: FlowBlock,
  measure: BlockMeasure | undefined,
): void {
  fragment.blockId = block.id;
  fragment.pmStart = block.pmStart;
  fragment.pmEnd = block.pmEnd;
  if (fragment.kind === "image" || !(fragment.continuesFromPrev || fragment.continuesOnNext))
    return;
  if (fragment.kind === "table" && block.kind === "table") {
    Object.assign(fragment, findRowEnds(block, fragment.fromRow, fragment.toRow));
  } else if (fragment.kind === "paragraph" && measure?.kind === "paragraph") {
    const { fromLine, toLine } = fragment;
    Object.assign(fragment, findTextEnds(block, measure.lines, fromLine, toLine));
  }
}

/** The next block that has a fragment: breaks and empty tables have none. */
function findPlacedBlock({ blocks, measures }: LayoutRun, from: number): number {
  let index = from;
  while (index < blocks.length && !isPlaced(blocks[index], measures[index])) index++;
  return index;
}

function isPlaced(block: FlowBlock | undefined, measure: BlockMeasure | undefined): boolean {
  if (block?.kind !== "table") return block?.kind === "paragraph" || block?.kind === "image";
  return Boolean(block.floating) || measure?.kind !== "table" || measure.rows.length > 0;
}
