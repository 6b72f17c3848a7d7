import type { FlowBlock, FlowRun, ImageFlowRun } from "./flowBlock";

/** Whether a picture in a header or footer has a place of its own, apart from the text. */
export const isPlacedPicture = (run: FlowRun): run is ImageFlowRun =>
  run.kind === "image" && run.position !== undefined;

/** The block as it is measured: such pictures take no room in it. */
export function withoutPlacedPictures<Block extends FlowBlock>(block: Block): Block {
  if (block.kind !== "paragraph" || !block.runs.some(isPlacedPicture)) return block;
  return { ...block, runs: block.runs.filter((run) => !isPlacedPicture(run)) };
}
