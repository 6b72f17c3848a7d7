import type { WorldMapPosition } from "../../../services/worldMapData";
import type { MapNote } from "../graph/mapNote";
import { EXPAND_SCALE, LIFTED_SCALE, NODE_HEIGHT, NODE_WIDTH } from "../graph/noteSize";

export interface NoteState {
  /** Under the pointer, or selected. */
  isLifted: boolean;
  /** How far it is open, from 0 to 1. */
  opening: number;
}

/** Below this zoom an opened note keeps its size on the screen: it is there to be read. */
const READING_ZOOM = 0.9;

/** How much larger than a resting note of the usual size it is. */
export const noteFactor = ({ scale }: MapNote, { isLifted, opening }: NoteState) =>
  scale * (isLifted ? LIFTED_SCALE : 1) * (1 + (EXPAND_SCALE - 1) * opening);

/** What an opened note, with all that is written on it, is enlarged by. */
export const readingFactor = (opening: number, zoom: number) =>
  1 + (Math.max(1, READING_ZOOM / zoom) - 1) * opening;

/** In the map's units. */
export function drawnSize(note: MapNote, state: NoteState, zoom: number) {
  const factor = noteFactor(note, state) * readingFactor(state.opening, zoom);
  return { width: NODE_WIDTH * factor, height: NODE_HEIGHT * factor };
}

/** Whether a position lies in a rectangle of this size around another. */
export const isWithin = (
  { x, y }: WorldMapPosition,
  middle: WorldMapPosition,
  width: number,
  height: number,
) => Math.abs(x - middle.x) <= width / 2 && Math.abs(y - middle.y) <= height / 2;
