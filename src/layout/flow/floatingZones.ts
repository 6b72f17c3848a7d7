import type { ImageFlowRun } from "./flowBlock";

/** A stretch of the column in which lines are narrowed by a floating object. Pixels. */
export interface FloatingArea {
  leftMargin: number;
  rightMargin: number;
  topY: number;
  bottomY: number;
  /** Where an object stands that has text on both sides, from the left edge of the column. */
  middle?: { left: number; right: number };
}

export interface FloatingZone extends FloatingArea {
  /** The block that holds the object. The heights count from its top. */
  anchorBlockIndex: number;
  /** The object stands at a height of the page, from which the heights count then. */
  isMarginRelative?: boolean;
}

/** Whether text flows beside the picture. */
export const isFloatingImageRun = ({ wrapType, displayMode }: ImageFlowRun) =>
  displayMode === "float" ||
  wrapType === "square" ||
  wrapType === "tight" ||
  wrapType === "through";

/** Whether the picture lies behind or in front of the text, which takes no notice of it. */
const isOverlay = ({ wrapType }: ImageFlowRun) => wrapType === "behind" || wrapType === "inFront";

/** Whether the picture has its place on the page and none in its line. */
export const isPlacedImageRun = (run: ImageFlowRun) => isFloatingImageRun(run) || isOverlay(run);

/** Whether the picture stands on a line of its own. */
export const isBlockImageRun = (run: ImageFlowRun) =>
  !isPlacedImageRun(run) && (run.displayMode === "block" || run.wrapType === "topAndBottom");

/** Pictures have whole pixels: by so much they can end too low. */
const ROUNDED_PX = 1;

/**
 * How much a line gives up on both sides, and at which height of its paragraph the first of the
 * objects beside it ends. `paragraphYOffset` is where the paragraph starts.
 */
export function getFloatingMargins(
  lineY: number,
  lineHeight: number,
  zones: readonly FloatingArea[] = [],
  paragraphYOffset = 0,
) {
  const top = paragraphYOffset + lineY;
  const bottom = top + lineHeight;
  let leftMargin = 0;
  let rightMargin = 0;
  let nextY = Number.POSITIVE_INFINITY;
  let middle: FloatingArea["middle"];
  for (const zone of zones) {
    if (bottom <= zone.topY || top >= zone.bottomY - ROUNDED_PX) continue;
    leftMargin = Math.max(leftMargin, zone.leftMargin);
    rightMargin = Math.max(rightMargin, zone.rightMargin);
    middle ??= zone.middle;
    nextY = Math.min(nextY, zone.bottomY - paragraphYOffset);
  }
  return { leftMargin, rightMargin, middle, nextY };
}
