import type { MapNote } from "../graph/mapNote";
import { NODE_HEIGHT, NODE_WIDTH } from "../graph/noteSize";
import { TITLE_FONT } from "./noteFace";
import { type MeasureText, shortenText, wrapText } from "./noteText";
import { type ScreenBox, TakenRoom } from "./TakenRoom";

/** A note that is as large as its name needs it. In pixels on the screen. */
export interface NameTag {
  lines: string[];
  /** The size of the letters as a factor. */
  scale: number;
  width: number;
  height: number;
  /** How far it has moved from its note to find room. */
  dx: number;
  dy: number;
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
/** For the names of all notes alike. */
const EVEN_SIZES = [1, 0.9, 0.8, 0.7];
/** For single names where it is narrow, */
const NARROW_SIZES = [0.85, 0.7];
/** and how far they move there, the nearest place first. */
const MOVES = stepsAround(4)
  .flatMap((column) => stepsAround(6).map((row) => ({ dx: column * 18, dy: row * 9 })))
  .toSorted((a, b) => Math.hypot(a.dx, a.dy) - Math.hypot(b.dx, b.dy));
/** The names are placed anew with every frame of a zoom: a large cast tries fewer places for each. */
const MOST_MOVES = 12_000;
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
 * On a map that is seen from afar all names are written in the largest letters that leave room for
 * every one of them. Where there are too many, they make room for each other, and the first notes get the best
 * places: `notes` come in the order of their weight.
 */
export function placeNameTags(
  notes: readonly MapNote[],
  zoom: number,
  nameOf: (note: MapNote) => TagName,
): Map<MapNote, NameTag> {
  const boxOf = (note: MapNote, size: number, { dx, dy } = MOVES[0]!): ScreenBox => {
    const { width, height } = nameOf(note);
    return {
      x: note.x * zoom + dx,
      y: note.y * zoom + dy,
      width: width * size + GAP,
      height: height * size + GAP,
    };
  };
  const evenSize = EVEN_SIZES.find((size) => {
    const room = new TakenRoom();
    return notes.every((note) => room.take(boxOf(note, size)));
  });
  const sizes = evenSize ? [evenSize] : NARROW_SIZES;
  const moves = MOVES.slice(0, Math.ceil(MOST_MOVES / notes.length));
  const places = moves.flatMap((move) => sizes.map((size) => ({ size, move })));
  const room = new TakenRoom();
  const tags = new Map<MapNote, NameTag>();
  for (const note of notes) {
    const place = places.find(({ size, move }) => room.take(boxOf(note, size, move)));
    if (!place) continue;
    tags.set(note, { ...createTag(nameOf(note), place.size, note.scale * zoom), ...place.move });
  }
  return tags;
}

const createTag = (name: TagName, size: number, noteFactor: number) => ({
  lines: name.lines,
  scale: name.scale * size,
  width: Math.max(name.width * size, NODE_WIDTH * noteFactor),
  height: Math.max(name.height * size, NODE_HEIGHT * noteFactor),
});

function stepsAround(count: number): number[] {
  return Array.from({ length: 2 * count + 1 }, (_, index) => index - count);
}
