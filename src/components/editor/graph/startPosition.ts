import type { WorldMapPosition } from "../../../services/worldMapData";
import type { StoryNode } from "./readStory";
import { getStableTimelineNodeSeed } from "./stableSeed";

interface Place {
  /** Of the notes on show. */
  index: number;
  count: number;
  /** How far into the book the note appears, from 0 to 1. */
  progress: number;
}

/** Where a note that never had a place begins: on a ring, and the later in the story the further right. */
export function startPosition(node: StoryNode, place: Place): WorldMapPosition {
  if (node.x !== undefined && node.y !== undefined) return { x: node.x, y: node.y };
  const seed = getStableTimelineNodeSeed(node.id || node.name || String(place.index));
  const angle = (place.index / place.count) * 2 * Math.PI + ((seed % 360) / 360) * 0.42;
  const ring = 150 + (seed % 5) * 44;
  const timeOffset = (place.progress - 0.5) * 260;
  return { x: Math.cos(angle) * ring + timeOffset, y: Math.sin(angle) * ring };
}
