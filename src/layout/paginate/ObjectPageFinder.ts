import { roundPixels } from "../../model/units";
import type { FlowBlock } from "../flow/flowBlock";
import type { BlockMeasure } from "../measure/blockMeasure";
import { extractFloatingZones } from "../measure/extractFloatingZones";
import type { ObjectPage, ObjectPages } from "../measure/measureBlocks";
import type { SectionWidth } from "../measure/measureSections";
import type { DocumentLayout, LayoutPage, PageFragment } from "./documentLayout";
import { keepsNext } from "./keepNextChains";
import type { MeasuredBlocks } from "./samePlacement";
import { listEdges } from "./splitRow";
import { getTextRange } from "./textOnPages";

/** Where the pages of floating objects begin and end decides which lines make way for them. */
export class ObjectPageFinder {
  /** Mostly one. Where no page is right, the lines make way for the objects on several. */
  pages: readonly ObjectPages[] = [new Map()];
  /**
   * Lines that make way can push an object to the next page, and take it back when it is there: then
   * its paragraph stays there. With the room that this leaves on the page before, in pixels.
   */
  private readonly held = new Map<FlowBlock, number | undefined>();
  /** All that were found for the present text. */
  private tried: ObjectPages[] = [];
  private text: MeasuredBlocks["blocks"] = [];

  /** Whether the pages of a layout are others than those with which its text was measured. */
  follow(
    layout: DocumentLayout,
    measured: MeasuredBlocks,
    sections: readonly SectionWidth[],
  ): boolean {
    const found = findObjectPages(layout, measured, sections);
    const isFound = (pages: ObjectPages) => isSame(pages, found);
    const isNewText = measured.blocks !== this.text;
    if (isNewText) this.tried = [];
    this.text = measured.blocks;
    const isReleased = this.checkHeld(layout, measured, isNewText);
    if (this.pages.some(isFound)) return isReleased;
    const isCircle = this.tried.some(isFound);
    const swinging = isCircle && this.findSwinging(found, measured);
    if (swinging) {
      this.held.set(swinging, undefined);
      this.tried = [];
    }
    this.pages = isCircle && !swinging ? [...this.pages, found] : [found];
    this.tried.push(found);
    return true;
  }

  /** The measures, with those marked that begin a page for an object's sake. */
  markPageStarts(
    blocks: readonly FlowBlock[],
    measures: readonly BlockMeasure[],
  ): readonly BlockMeasure[] {
    if (this.held.size === 0) return measures;
    const starts = new Set([...this.held.keys()].map((block) => findStart(blocks, block)));
    return measures.map((measure, index) =>
      measure.kind === "paragraph" && starts.has(index)
        ? { ...measure, startsPage: true }
        : measure,
    );
  }

  /** Lets go of those that may find room now, and says whether there are any. */
  private checkHeld(
    { pages }: DocumentLayout,
    { blocks }: MeasuredBlocks,
    isNewText: boolean,
  ): boolean {
    let isReleased = false;
    for (const [block, roomBefore] of this.held) {
      const { id } = blocks[findStart(blocks, block)] ?? {};
      const page = pages.findIndex(({ fragments }) => fragments.find(isInFlow)?.blockId === id);
      const room = getRoomBelow(pages[page - 1]);
      if (isNewText && room !== roomBefore) {
        this.held.delete(block);
        isReleased = true;
      } else {
        this.held.set(block, room);
      }
    }
    return isReleased;
  }

  /** The first paragraph that has changed its page, unless it is held already. */
  private findSwinging(found: ObjectPages, { blocks }: MeasuredBlocks): FlowBlock | undefined {
    const [before] = this.pages;
    const block = blocks.find(
      ({ id }) => found.has(id) && before?.get(id)?.pageIndex !== found.get(id)?.pageIndex,
    );
    return block?.kind === "paragraph" && !this.held.has(block) ? block : undefined;
  }
}

/** The index of the block, or of the first of those before it that stay on its page. */
function findStart(blocks: readonly FlowBlock[], block: FlowBlock): number {
  let index = blocks.indexOf(block);
  while (keepsNext(blocks[index - 1])) index--;
  return index;
}

const isSame = (a: ObjectPages, b: ObjectPages) =>
  JSON.stringify([...a]) === JSON.stringify([...b]);

/** Of those objects that stand at a height of their page or reach over its foot. */
function findObjectPages(
  { pages }: DocumentLayout,
  measured: MeasuredBlocks,
  sections: readonly SectionWidth[],
): ObjectPages {
  const { blocks } = measured;
  const found = new Map<string, ObjectPage>();
  let sectionStart = 0;
  let pageIndex = 0;
  for (const { end, contentWidth, text } of sections) {
    const zones = extractFloatingZones(blocks.slice(sectionStart, end), contentWidth, text);
    for (const { anchorBlockIndex, bottomY, isMarginRelative } of zones) {
      const anchor = sectionStart + anchorBlockIndex;
      const { id = "", pmStart = 0 } = blocks[anchor] ?? {};
      pageIndex = findPage(pages, pmStart, pageIndex);
      const page = describePage(pages, pageIndex, measured, { anchor, sectionStart });
      if (page && (isMarginRelative || page.ownFoot < bottomY)) found.set(id, page);
    }
    sectionStart = end;
  }
  return found;
}

/** The index of the page on which the text at `pos` begins, which is not before the page `from`. */
function findPage(pages: readonly LayoutPage[], pos: number, from: number): number {
  let found = from;
  for (let index = from + 1; index < pages.length; index++) {
    const [first] = pages[index]?.fragments ?? [];
    if (first && getTextRange(first).start > pos) break;
    if (first) found = index;
  }
  return found;
}

function describePage(
  pages: readonly LayoutPage[],
  pageIndex: number,
  { blocks, measures }: MeasuredBlocks,
  { anchor, sectionStart }: { anchor: number; sectionStart: number },
): ObjectPage | undefined {
  const { fragments = [], margins } = pages[pageIndex] ?? {};
  const text = fragments.filter(isInFlow);
  let firstBlock = anchor;
  while (firstBlock > sectionStart && blocks[firstBlock]?.id !== text[0]?.blockId) firstBlock--;
  const first = text.find(({ blockId }) => blockId === blocks[firstBlock]?.id);
  const last = text.at(-1);
  if (!first || !last || !margins) return undefined;

  const bottom = pageIndex === pages.length - 1 ? Number.POSITIVE_INFINITY : last.y + last.height;
  const own = fragments.findIndex(({ blockId }) => blockId === blocks[anchor]?.id);
  const beside = fragments.slice(own).find(isInFlow);
  const measure = measures[firstBlock];
  const linesBefore =
    (listEdges(measure, 0)[getFirstPiece(first)] ?? 0) +
    getHeightOfEarlyLines(pages[pageIndex - 1], first, measure);
  return {
    pageIndex,
    blocksBefore: anchor - firstBlock,
    // Rounded, since sums of the same heights differ a little and would look like other pages.
    top: roundPixels(linesBefore + margins.top - first.y),
    foot: roundPixels(linesBefore + bottom - first.y),
    ownFoot: beside ? roundPixels(bottom - beside.y) : 0,
  };
}

/**
 * Lines that begin a page below an object although the page before has room for them: they came there
 * with an earlier layout, and only the object keeps them. The page begins behind them.
 */
function getHeightOfEarlyLines(
  before: LayoutPage | undefined,
  first: PageFragment,
  measure: BlockMeasure | undefined,
): number {
  if (first.kind !== "paragraph" || measure?.kind !== "paragraph") return 0;
  const { fromLine } = first;
  const { lineHeight = 0, spaceAbove = 0 } = measure.lines[fromLine] ?? {};
  if (fromLine === 0 || spaceAbove <= 0) return 0;
  const height = lineHeight - spaceAbove;
  // Two lines of the paragraph stay on the page.
  const count = Math.min(
    Math.floor(getRoomBelow(before) / height),
    measure.lines.length - fromLine - 2,
  );
  return Math.max(0, count) * height;
}

/** Below the last text of the page; 0 on one without text. */
function getRoomBelow(page: LayoutPage | undefined): number {
  const last = page?.fragments.findLast(isInFlow);
  if (!page || !last) return 0;
  const { size, margins, footnoteReservedHeight = 0 } = page;
  return size.h - margins.bottom - footnoteReservedHeight - last.y - last.height;
}

const isInFlow = (fragment: PageFragment) =>
  !(fragment.kind === "table" && fragment.isFloating) &&
  !(fragment.kind === "image" && fragment.isAnchored);

/** Its first line or row. */
function getFirstPiece(fragment: PageFragment): number {
  if (fragment.kind === "image") return 0;
  return fragment.kind === "paragraph" ? fragment.fromLine : fragment.fromRow;
}
