import { nodeIndexFromBlockId } from "../flow/blockIds";
import type { FlowBlock } from "../flow/flowBlock";
import type { BlockMeasure } from "../measure/blockMeasure";
import type { BlockLookup } from "./paintedPage";

/**
 * Finds top-level blocks by their ids. They are searched in their order when they are asked for: a
 * map of all blocks would have to be made anew at every key press, for the few that are painted.
 */
export const createBlockLookup = (
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
): BlockLookup => ({
  get(blockId) {
    const nodeIndex = nodeIndexFromBlockId(blockId);
    let from = 0;
    let to = blocks.length;
    while (from < to) {
      const middle = (from + to) >> 1;
      const block = blocks[middle];
      if (block && nodeIndexFromBlockId(block.id) < nodeIndex) from = middle + 1;
      else to = middle;
    }
    const block = blocks[from];
    const measure = measures[from];
    return block?.id === blockId && measure ? { block, measure } : undefined;
  },
});
