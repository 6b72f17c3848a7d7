import type { ImageFlowRun } from "./flowBlock";

/** A stretch of the column in which lines are narrowed by a floating object. Pixels. */
export interface FloatingArea {
  leftMargin: number;
  rightMargin: number;
  topY: number;
  bottomY: number;
}

export interface FloatingZone extends FloatingArea {
  /** The block that holds the object. The heights count from its top. */
  anchorBlockIndex: number;
  /** The object stands at a height of the page, wherever its paragraph is. */
  isMarginRelative?: boolean;
}

/** Whether text flows beside the picture. */
export const isFloatingImageRun = ({ wrapType, displayMode }: ImageFlowRun) =>
  displayMode === "float" ||
  wrapType === "square" ||
  wrapType === "tight" ||
  wrapType === "through";

/** How much a line gives up on both sides. `paragraphYOffset` is where its paragraph starts. */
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
  for (const zone of zones) {
    if (bottom <= zone.topY || top >= zone.bottomY) continue;
    leftMargin = Math.max(leftMargin, zone.leftMargin);
    rightMargin = Math.max(rightMargin, zone.rightMargin);
  }
  return { leftMargin, rightMargin };
}
