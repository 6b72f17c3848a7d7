import { nodeIndexFromBlockId } from "../../../layout/flow/blockIds";
import { findChangedRecords, type MeasuredBlocks } from "../../../layout/paginate/samePlacement";

/** The node indices of the blocks from the first that looks different to the last. */
export function findChangedBlocks(now: MeasuredBlocks, before: MeasuredBlocks): Set<number> {
  const { start, end } = findChangedRecords(now, before);
  return new Set(now.blocks.slice(start, end).map(({ id }) => nodeIndexFromBlockId(id)));
}
