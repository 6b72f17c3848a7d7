import type { GraphNode } from "./buildGraph";
import type { StoryLink } from "./readStory";

/** A note on the map. The layout moves `x` and `y`; where `fx` and `fy` are set, the note stays. */
export interface MapNote extends GraphNode {
  x: number;
  y: number;
  vx?: number;
  vy?: number;
  fx?: number | null;
  fy?: number | null;
  /** Its size as a factor. */
  scale: number;
}

export interface MapLink extends Omit<StoryLink, "source" | "target"> {
  source: MapNote;
  target: MapNote;
}
