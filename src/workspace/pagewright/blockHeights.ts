import type { Node } from "prosemirror-model";
import { sum } from "../../model/sum";
import { EMU_PER_INCH, PIXELS_PER_INCH, twipsToPixels } from "../../model/units";

// Pagewright lays out text alone: tables and pictures reach it as heights, all in pixels.

const MAX_HEIGHT_PX = 720;
const ROW_HEIGHT_PX = 28;
const TABLE_MARGINS_PX = 12;
const MIN_IMAGE_HEIGHT_PX = 24;
const USUAL_IMAGE_HEIGHT_PX = 180;

/** For a table that is not on the screen. */
export function estimateTableBlockHeightPx(table: Node): number {
  const knownHeights = table.children.flatMap((row) => numericAttr(row, "height") ?? []);
  const otherRows =
    knownHeights.length > 0
      ? table.childCount - knownHeights.length
      : Math.max(table.childCount, countParagraphs(table));
  const height =
    sum(knownHeights.map(maybeDocxUnitToPixels)) + ROW_HEIGHT_PX * otherRows + TABLE_MARGINS_PX;
  return Math.min(height, MAX_HEIGHT_PX);
}

function countParagraphs(table: Node): number {
  let count = 0;
  table.descendants((node) => {
    if (node.type.name === "paragraph") count++;
  });
  return count;
}

/**
 * The height of all pictures in a paragraph, and how many they are. `renderedHeightsPx` are those of
 * the pictures on the screen; the paragraph's own begin at `start`.
 */
export function estimateEmbeddedBlockHeightWithRenderedImagesPx(
  paragraph: Node,
  renderedHeightsPx: readonly number[],
  start: number,
): { heightPx: number; consumedImages: number } {
  let heightPx = 0;
  let consumedImages = 0;
  paragraph.descendants((node) => {
    if (node.type.name !== "image") return;
    heightPx += renderedHeightsPx[start + consumedImages] ?? estimateImageBlockHeightPx(node);
    consumedImages++;
  });
  return { heightPx: Math.min(heightPx, MAX_HEIGHT_PX), consumedImages };
}

function estimateImageBlockHeightPx(image: Node): number {
  const height = numericAttr(image, "height");
  if (height === null) return USUAL_IMAGE_HEIGHT_PX;
  return Math.min(Math.max(maybeDocxUnitToPixels(height), MIN_IMAGE_HEIGHT_PX), MAX_HEIGHT_PX);
}

function numericAttr(node: Node, name: string): number | null {
  const value: unknown = node.attrs[name];
  return typeof value === "number" && Number.isFinite(value) && value > 0 ? value : null;
}

/** Files carry heights in several units; these are the sizes that no page has in pixels or twips. */
const MAX_PIXELS = 900;
const MAX_TWIPS = 50000;

function maybeDocxUnitToPixels(length: number): number {
  if (length > MAX_TWIPS) return (length / EMU_PER_INCH) * PIXELS_PER_INCH;
  return length > MAX_PIXELS ? twipsToPixels(length) : length;
}
