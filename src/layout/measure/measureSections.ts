import type { TextCorner } from "../flow/floatingZones";
import type { FlowBlock } from "../flow/flowBlock";
import type { BlockMeasure } from "./blockMeasure";
import { measureBlocks, type PageFeet } from "./measureBlocks";

/** Blocks that stand in columns of one width. */
export interface SectionWidth {
  /** The index behind its last block. */
  end: number;
  contentWidth: number;
  corner?: TextCorner;
}

interface MeasureSectionsOptions {
  /** Only the blocks from `from` up to, not including, `to`. */
  from?: number;
  to?: number;
  feet?: PageFeet;
}

/** Measures the blocks, each as wide as its section is. */
export function measureSections(
  blocks: readonly FlowBlock[],
  sections: readonly SectionWidth[],
  { from = 0, to = blocks.length, feet }: MeasureSectionsOptions = {},
): BlockMeasure[] {
  const measures: BlockMeasure[] = [];
  let start = from;
  for (const { end, contentWidth, corner } of sections) {
    if (end <= start) continue;
    if (start >= to) break;
    const part = blocks.slice(start, Math.min(end, to));
    for (const measure of measureBlocks(part, contentWidth, corner, feet)) measures.push(measure);
    start = end;
  }
  return measures;
}
