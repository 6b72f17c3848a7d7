import type { FlowBlock, FlowTableCell } from "../flow/flowBlock";
import type { BlockMeasure, TableCellMeasure } from "./blockMeasure";
import { forgetLines } from "./knownLines";

/** Where something is measured: the width in pixels, or a text that also tells what floats there. */
type Room = number | string;

type Measured = FlowBlock | FlowTableCell;
type Measure = BlockMeasure | TableCellMeasure;

// By the record itself: it stays the same until its node changes, and goes with it.
let measures = new WeakMap<Measured, { room: Room; measure: Measure }>();

/** Only the last measure of a block or cell is kept. */
export function getCachedMeasure(block: FlowBlock, room: Room): BlockMeasure | undefined;
export function getCachedMeasure(cell: FlowTableCell, room: Room): TableCellMeasure | undefined;
export function getCachedMeasure(measured: Measured, room: Room): Measure | undefined {
  const entry = measures.get(measured);
  return entry?.room === room ? entry.measure : undefined;
}

export function setCachedMeasure(measured: Measured, room: Room, measure: Measure): void {
  measures.set(measured, { room, measure });
}

/** To be called when fonts have arrived, together with `resetCanvasContext`. */
export function clearAllCaches(): void {
  measures = new WeakMap();
  forgetLines();
}
