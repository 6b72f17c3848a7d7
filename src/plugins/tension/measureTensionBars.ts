import type { RangeBox } from "../overlays/boxes/listBoxes";
import type { TensionMarker } from "./computeTensionMarkers";

/** Pixels as at a zoom of 1, from the top of the page column. */
export interface TensionBar {
  marker: TensionMarker;
  top: number;
  height: number;
}

/** The height of a bar over an empty or a very low paragraph. */
const MIN_HEIGHT = 4;

/** One bar for each marker, from the first to the last of its boxes. */
export function measureTensionBars(boxes: readonly RangeBox<TensionMarker>[]): TensionBar[] {
  const bars = new Map<TensionMarker, { top: number; bottom: number }>();
  for (const { y, height, range } of boxes) {
    const bar = bars.get(range) ?? { top: y, bottom: y };
    bar.top = Math.min(bar.top, y);
    bar.bottom = Math.max(bar.bottom, y + height);
    bars.set(range, bar);
  }
  return Array.from(bars, ([marker, { top, bottom }]) => ({
    marker,
    top,
    height: Math.max(bottom - top, MIN_HEIGHT),
  }));
}

export const areSameBars = (a: readonly TensionBar[], b: readonly TensionBar[]): boolean =>
  a.length === b.length &&
  a.every((bar, index) => {
    const other = b[index];
    return bar.marker === other?.marker && bar.top === other.top && bar.height === other.height;
  });
