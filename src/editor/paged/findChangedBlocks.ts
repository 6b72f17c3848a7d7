import { nodeIndexOfBlock } from "../../layout/blockIds";
import type { MeasuredBlocks } from "../../layout/samePlacement";
import { findDifference } from "./findDifference";

/** The node indices of the blocks from the first that looks different to the last. */
export function findChangedBlocks(now: MeasuredBlocks, before: MeasuredBlocks): Set<number> {
  const text = findDifference(now.blocks, before.blocks);
  const lines = findDifference(now.measures, before.measures);
  const start = Math.min(text.start, lines.start);
  const end = Math.max(text.end, lines.end);
  return new Set(now.blocks.slice(start, end).map(({ id }) => nodeIndexOfBlock(id)));
}
