/*
 * Finds the box around the notes' finite positions, widens it by a margin and takes the zoom that
 * fits the tighter side, held between two limits. The offsets then put the box's middle in the
 * middle of the area.
 */
import type { WorldMapCamera, WorldMapPosition } from "../../../services/worldMapData";
import { NODE_HEIGHT, NODE_WIDTH } from "./noteSize";

const SMALLEST_ZOOM = 0.14;
const LARGEST_ZOOM = 0.92;
const NOTE_REACH = 0.55 * Math.max(NODE_WIDTH, NODE_HEIGHT);

/** The camera that shows all of these notes in an area of this size; null when there are none. */
export function computeFitTransform(
  notes: Iterable<Partial<WorldMapPosition>>,
  width: number,
  height: number,
  pad = 120,
): WorldMapCamera | null {
  let [left, right, top, bottom] = [Infinity, -Infinity, Infinity, -Infinity];
  for (const { x, y } of notes) {
    if (!Number.isFinite(x) || !Number.isFinite(y)) continue;
    left = Math.min(left, x!);
    right = Math.max(right, x!);
    top = Math.min(top, y!);
    bottom = Math.max(bottom, y!);
  }
  // Still true of the starting infinities, so no finite position came.
  if (left > right) return null;
  const margin = 2 * (NOTE_REACH + pad);
  const zoom = Math.min(width / (right - left + margin), height / (bottom - top + margin));
  const k = Math.max(SMALLEST_ZOOM, Math.min(LARGEST_ZOOM, zoom));
  // With width 1000, notes from 100 to 300 and k 0.5, x is 400, and their middle, 200, lands on
  // 500.
  return { k, x: width / 2 - ((left + right) / 2) * k, y: height / 2 - ((top + bottom) / 2) * k };
}
