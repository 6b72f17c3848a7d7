import type { BlockMeasure } from "./blockMeasure";
import type { FlowBlock } from "./flowBlock";

/** Where a block is measured: the width in pixels, or a text that also tells what floats there. */
type Room = number | string;

// By the block itself: a block stays the same record until its node changes, and goes with it.
let measures = new WeakMap<FlowBlock, { room: Room; measure: BlockMeasure }>();

/** Only the last measure of a block is kept. */
export function getCachedMeasure(block: FlowBlock, room: Room): BlockMeasure | undefined {
  const entry = measures.get(block);
  return entry?.room === room ? entry.measure : undefined;
}

export function setCachedMeasure(block: FlowBlock, room: Room, measure: BlockMeasure): void {
  measures.set(block, { room, measure });
}

/** To be called when fonts have arrived, together with `resetCanvasContext`. */
export function clearAllCaches(): void {
  measures = new WeakMap();
}
