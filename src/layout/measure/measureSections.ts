import type { FlowBlock } from "../flow/flowBlock";
import type { TextBox } from "../flow/objectPlace";
import type { BlockMeasure } from "./blockMeasure";
import { measureBlocks, type ObjectPages } from "./measureBlocks";

/** Blocks that stand in columns of one width. */
export interface SectionWidth {
  /** The index behind its last block. */
  end: number;
  contentWidth: number;
  text?: TextBox;
}

interface MeasureSectionsOptions {
  /** Only the blocks from `from` up to, not including, `to`. */
  from?: number;
  to?: number;
  pages?: readonly ObjectPages[];
}

/** Measures the blocks, each as wide as its section is. */
export function measureSections(
  blocks: readonly FlowBlock[],
  sections: readonly SectionWidth[],
  { from = 0, to = blocks.length, pages }: MeasureSectionsOptions = {},
): BlockMeasure[] {
  const measures: BlockMeasure[] = [];
  let start = from;
  for (const { end, contentWidth, text } of sections) {
    if (end <= start) continue;
    if (start >= to) break;
    const part = blocks.slice(start, Math.min(end, to));
    for (const measure of measureBlocks(part, contentWidth, text, pages)) measures.push(measure);
    start = end;
  }
  return measures;
}
