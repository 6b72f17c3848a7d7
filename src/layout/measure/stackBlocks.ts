import type { FlowBlock } from "../flow/flowBlock";
import { getBorderRoom } from "../flow/paragraphBorders";
import { getSpacingAfter, getSpacingBefore, withSharedSpacing } from "../flow/paragraphSpacing";
import { type BlockMeasure, getLinesHeight } from "./blockMeasure";

/** Pixels from the top of a cell, a header or a footer. */
export interface BlockStack {
  /** Where the text of each block begins. */
  tops: number[];
  height: number;
}

/** Blocks one below the other, with the spaces between them that they would have on a page. */
export function stackBlocks(
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
): BlockStack {
  const tops: number[] = [];
  let y = 0;
  let spaceAbove = 0;
  for (const index of blocks.keys()) {
    const block = withSharedSpacing(blocks, index);
    if (!block) continue;
    const { above, below } = getBorderRoom(blocks, index);
    y += Math.max(spaceAbove, getSpacingBefore(block)) + above;
    tops.push(y);
    y += getContentHeight(measures[index]) + below;
    spaceAbove = getSpacingAfter(block);
  }
  return { tops, height: y + spaceAbove };
}

/** Without the space around the block. */
function getContentHeight(measure: BlockMeasure | undefined): number {
  switch (measure?.kind) {
    case "paragraph":
      return getLinesHeight(measure.lines);
    case "table":
      return measure.totalHeight;
    case "image":
      return measure.height;
    default:
      return 0;
  }
}
