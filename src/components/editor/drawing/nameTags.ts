import type { MapNote } from "../graph/mapNote";
import { NODE_HEIGHT, NODE_WIDTH } from "../graph/noteSize";
import { TITLE_FONT } from "./noteFace";
import { type MeasureText, shortenText, wrapText } from "./noteText";

/** A note that is as large as its name needs it. In pixels on the screen. */
export interface NameTag {
  lines: string[];
  /** The size of the letters as a factor. */
  scale: number;
  width: number;
  height: number;
}

export interface TagName {
  lines: string[];
  /** A long word is written smaller. */
  scale: number;
  width: number;
  height: number;
}

const TEXT_WIDTH = 84;
const SMALLEST_SCALE = 0.75;
/** Where it is narrow, all of it is a little smaller. */
const NARROW_SCALE = 0.85;
const MAX_LINES = 3;
export const TAG_LINE_HEIGHT = 14;
const MARGIN_X = 5;
const MARGIN_Y = 2;
const GAP = 2;

export function createTagName(name: string, measure: MeasureText): TagName {
  const widthOf = (text: string) => measure(text, TITLE_FONT);
  const lines = wrapText(name, TEXT_WIDTH, MAX_LINES, widthOf).map((line) =>
    shortenText(line, TEXT_WIDTH / SMALLEST_SCALE, widthOf),
  );
  const textWidth = Math.max(1, ...lines.map(widthOf));
  return {
    lines,
    scale: Math.min(1, TEXT_WIDTH / textWidth),
    width: Math.min(TEXT_WIDTH, textWidth) + 2 * MARGIN_X,
    height: lines.length * TAG_LINE_HEIGHT + 2 * MARGIN_Y,
  };
}

/**
 * On a map that is seen from afar not every name has room. `notes` come in the order of their
 * weight; each gets its name unless it would cover one that has been placed before.
 */
export function placeNameTags(
  notes: Iterable<MapNote>,
  zoom: number,
  nameOf: (note: MapNote) => TagName,
): Map<MapNote, NameTag> {
  const placed: { x: number; y: number; width: number; height: number }[] = [];
  const tags = new Map<MapNote, NameTag>();
  for (const note of notes) {
    const { lines, scale, ...size } = nameOf(note);
    for (const narrow of [1, NARROW_SCALE]) {
      const x = note.x * zoom;
      const y = note.y * zoom;
      const width = size.width * narrow;
      const height = size.height * narrow;
      const isFree = placed.every(
        (other) =>
          Math.abs(x - other.x) >= (width + other.width) / 2 + GAP ||
          Math.abs(y - other.y) >= (height + other.height) / 2 + GAP,
      );
      if (!isFree) continue;
      placed.push({ x, y, width, height });
      tags.set(note, {
        lines,
        scale: scale * narrow,
        width: Math.max(width, NODE_WIDTH * note.scale * zoom),
        height: Math.max(height, NODE_HEIGHT * note.scale * zoom),
      });
      break;
    }
  }
  return tags;
}
