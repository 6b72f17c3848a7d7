import type { FloatingArea, FloatingZone, TextCorner } from "../flow/floatingZones";
import type { FlowBlock } from "../flow/flowBlock";
import type { BlockMeasure, ParagraphMeasure } from "./blockMeasure";
import { extractFloatingZones } from "./extractFloatingZones";
import { getTotalHeight, measureBlock } from "./measureBlock";
import { getCachedMeasure } from "./measureCache";

const SLOW_BLOCK_MS = 500;
/** Pixels that a block takes which cannot be measured. */
const PLACEHOLDER_HEIGHT = 20;

/**
 * By the id of the block that holds a floating object, how many pixels below its top the page ends.
 * What reaches farther does not narrow the lines of the next page.
 */
export type PageFeet = ReadonlyMap<string, number>;

/**
 * Measures a flow of blocks in a column of `contentWidth` pixels, beside its floating objects. It
 * can be called after every change: a block that is the same record as before keeps its measure,
 * unless something else floats beside it.
 */
export function measureBlocks(
  blocks: readonly FlowBlock[],
  contentWidth: number,
  corner?: TextCorner,
  feet?: PageFeet,
): BlockMeasure[] {
  const areasByAnchor = groupByAnchor(extractFloatingZones(blocks, contentWidth, corner));
  let areas: readonly FloatingArea[] = [];
  let lowestBottom = 0;
  let y = 0;
  return blocks.map((block, index) => {
    const anchored = areasByAnchor.get(index);
    if (anchored) {
      const foot = feet?.get(block.id) ?? Number.POSITIVE_INFINITY;
      areas = anchored.map((area) => ({ ...area, bottomY: Math.min(area.bottomY, foot) }));
      lowestBottom = Math.max(...areas.map((area) => area.bottomY));
      y = 0;
    } else if (startsPage(block)) {
      lowestBottom = 0;
    }
    const areasBeside = y < lowestBottom ? areas : [];
    const cached = areasBeside.length === 0 ? getCachedMeasure(block, contentWidth) : undefined;
    const measure = cached ?? measureWatched(block, index, contentWidth, areasBeside, y);
    const isFloating = block.kind === "table" && block.floating;
    if (!isFloating) y += getTotalHeight(measure);
    return measure;
  });
}

/** What floats on the page before does not reach over to the next one. */
const startsPage = (block: FlowBlock) =>
  block.kind === "paragraph"
    ? block.attrs?.pageBreakBefore === true
    : block.kind === "pageBreak" || block.kind === "sectionBreak";

/** The objects that stand at one height of the page act together, from the first of their blocks. */
function groupByAnchor(zones: readonly FloatingZone[]): Map<number, FloatingArea[]> {
  const firstAnchors = new Map<number, number>();
  const byAnchor = new Map<number, FloatingArea[]>();
  for (const { anchorBlockIndex, isMarginRelative, ...area } of zones) {
    let anchor = anchorBlockIndex;
    if (isMarginRelative) {
      anchor = firstAnchors.get(area.topY) ?? anchor;
      firstAnchors.set(area.topY, anchor);
    }
    byAnchor.set(anchor, [...(byAnchor.get(anchor) ?? []), area]);
  }
  return byAnchor;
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
