import type { FloatingArea, FloatingZone } from "../flow/floatingZones";
import type { FlowBlock } from "../flow/flowBlock";
import type { TextBox } from "../flow/objectPlace";
import type { BlockMeasure, ParagraphMeasure } from "./blockMeasure";
import { extractFloatingZones } from "./extractFloatingZones";
import { measureBlock } from "./measureBlock";
import { getCachedMeasure } from "./measureCache";
import { stackBlocks } from "./stackBlocks";

const SLOW_BLOCK_MS = 500;
/** Pixels that a block takes which cannot be measured. */
const PLACEHOLDER_HEIGHT = 20;

/** The page on which a floating object stands. Pixels. */
export interface ObjectPage {
  pageIndex: number;
  /** With the block so many before that of the object the page begins. */
  blocksBefore: number;
  /** From the top of that first block down to the top of the page's text, and to its end. */
  top: number;
  foot: number;
  /** From the top of the object's own block to the end of the page. */
  ownFoot: number;
}

/** By the id of the block that holds an object. */
export type ObjectPages = ReadonlyMap<string, ObjectPage>;

/**
 * Measures a flow of blocks in a column of `contentWidth` pixels, beside its floating objects. It
 * can be called after every change: a block that is the same record as before keeps its measure,
 * unless something else floats beside it.
 */
export function measureBlocks(
  blocks: readonly FlowBlock[],
  contentWidth: number,
  text?: TextBox,
  pages?: readonly ObjectPages[],
): BlockMeasure[] {
  const areasByBlock = groupByBlock(
    extractFloatingZones(blocks, contentWidth, text),
    blocks,
    pages,
  );
  const measures: BlockMeasure[] = [];
  let areas: readonly FloatingArea[] = [];
  let y = 0; // from where the heights of the areas count to the top of the block's text
  for (const [index, block] of blocks.entries()) {
    if (startsPage(block)) areas = [];
    if (areas.length > 0) {
      y += getDistance(blocks, measures, index);
      areas = areas.filter(({ bottomY }) => bottomY > y);
    }
    const beginning = areasByBlock.get(index);
    if (beginning) {
      areas = [...areas.map((area) => moveUp(area, y)), ...beginning];
      y = 0;
    }
    const cached = areas.length === 0 ? getCachedMeasure(block, contentWidth) : undefined;
    measures.push(cached ?? measureWatched(block, index, contentWidth, areas, y));
  }
  return measures;
}

/** Between the tops of the texts of a block and of the one before it. */
function getDistance(
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
  index: number,
): number {
  const before = blocks[index - 1];
  if (before?.kind === "table" && before.floating) return 0;
  const pair = blocks.slice(index - 1, index + 1);
  const [from = 0, to = 0] = stackBlocks(pair, measures.slice(index - 1)).tops;
  return to - from;
}

const moveUp = (area: FloatingArea, distance: number): FloatingArea => ({
  ...area,
  topY: area.topY - distance,
  bottomY: area.bottomY - distance,
});

/** What floats on the page before does not reach over to the next one. */
const startsPage = (block: FlowBlock) =>
  block.kind === "paragraph"
    ? block.attrs?.pageBreakBefore === true
    : block.kind === "pageBreak" || block.kind === "sectionBreak";

/** By the block from whose top they count: for objects at a height of the page that is its first. */
function groupByBlock(
  zones: readonly FloatingZone[],
  blocks: readonly FlowBlock[],
  pages: readonly ObjectPages[] = [new Map()],
): ReadonlyMap<number, readonly FloatingArea[]> {
  const byBlock = new Map<number, FloatingArea[]>();
  for (const { anchorBlockIndex, isMarginRelative, ...area } of zones) {
    for (const pageOf of pages) {
      const page = pageOf.get(blocks[anchorBlockIndex]?.id ?? "");
      const { blocksBefore = 0, top = 0 } = (isMarginRelative && page) || {};
      const foot = (isMarginRelative ? page?.foot : page?.ownFoot) ?? Number.POSITIVE_INFINITY;
      const moved = moveUp(area, -top);
      const index = anchorBlockIndex - blocksBefore;
      const areas = byBlock.get(index) ?? [];
      byBlock.set(index, areas);
      areas.push({ ...moved, bottomY: Math.min(moved.bottomY, foot) });
    }
  }
  return byBlock;
}

/** A block that fails takes a placeholder, so that the rest of the book can be written on. */
function measureWatched(
  block: FlowBlock,
  index: number,
  contentWidth: number,
  areas: readonly FloatingArea[],
  y: number,
): BlockMeasure {
  const start = performance.now();
  try {
    return measureBlock(block, contentWidth, areas, y);
  } catch (error) {
    console.error(`[measureBlocks] Error measuring block ${index} (${block.kind}):`, error);
    return createPlaceholder();
  } finally {
    const ms = Math.round(performance.now() - start);
    if (ms > SLOW_BLOCK_MS) {
      console.warn(`[measureBlocks] Block ${index} (${block.kind}) took ${ms}ms`);
    }
  }
}

function createPlaceholder(): ParagraphMeasure {
  const height = PLACEHOLDER_HEIGHT;
  const line = { fromRun: 0, fromChar: 0, toRun: 0, toChar: 0, width: 0, ascent: height };
  return {
    kind: "paragraph",
    lines: [{ ...line, descent: 0, lineHeight: height }],
    totalHeight: height,
  };
}
