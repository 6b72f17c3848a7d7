/*
 * Works out which stretches of a column the text has to leave free because of floating pictures
 * and tables. Each object is first placed, then widened by its distances from the text, and the
 * result becomes either margins on one side or a gap in the middle, with a top and a bottom. The
 * index of the block that holds the object is added last, so pictures of one paragraph share it.
 */
import { BESIDE_TEXT_PX } from "../../editor/schema/nodes/distancesFromText";
import { type FloatingArea, type FloatingZone, isFloatingImageRun } from "../flow/floatingZones";
import type { FlowBlock, ImageFlowRun, TableBlock } from "../flow/flowBlock";
import { placePicture, placeTable, type TextBox } from "../flow/objectPlace";
import { MIN_ROOM_AROUND } from "./LineBuilder";
import { measureTableBlock } from "./measureBlock";

/** The zones of all pictures and tables beside which text flows. */
export function extractFloatingZones(
  blocks: readonly FlowBlock[],
  contentWidth: number,
  text?: TextBox,
): FloatingZone[] {
  const zones: FloatingZone[] = [];
  blocks.forEach((block, anchorBlockIndex) => {
    if (block.kind === "paragraph") {
      for (const run of block.runs) {
        if (run.kind !== "image" || !isFloatingImageRun(run)) continue;
        // With a width of 600, a picture whose right edge and distance end at -88 gives a left
        // margin of -88 and is dropped.
        const zone = { ...getPictureZone(run, contentWidth, text), anchorBlockIndex };
        // One that stands beside the column leaves the text alone.
        if (zone.leftMargin > 0 || zone.rightMargin > 0 || zone.middle) zones.push(zone);
      }
    } else if (block.kind === "table" && block.floating) {
      zones.push({ ...getTableZone(block, contentWidth, text), anchorBlockIndex });
    }
  });
  return zones;
}

function getPictureZone(run: ImageFlowRun, contentWidth: number, text: TextBox | undefined) {
  const { distLeft = BESIDE_TEXT_PX, distRight = BESIDE_TEXT_PX } = run;
  const { distTop = 0, distBottom = 0 } = run;
  const { x, y, isOnPage } = placePicture(run, contentWidth, text);
  const left = x - distLeft;
  const right = x + run.width + distRight;
  const roomAround = Math.min(left, contentWidth - right);
  const isCentred = run.position?.horizontal?.align === "center";
  const isFree = !run.cssFloat || run.cssFloat === "none";
  // A centred picture, or an unfloated one with enough room on both sides, lets text run on both.
  // With a width of 600, edges at 188 and 412 leave 188 on each side, so they become the middle;
  // edges at 38 and 262 leave only 38, so the left margin becomes 262.
  const sides: Sides =
    isCentred || (isFree && roomAround >= MIN_ROOM_AROUND)
      ? { leftMargin: 0, rightMargin: 0, middle: { left, right } }
      : clearNearerSide(left, right, contentWidth);
  return {
    ...sides,
    topY: y - distTop,
    bottomY: y + run.height + distBottom,
    isMarginRelative: isOnPage,
  };
}

function getTableZone(block: TableBlock, contentWidth: number, text: TextBox | undefined) {
  const { floating = {} } = block;
  const { leftFromText = BESIDE_TEXT_PX, rightFromText = BESIDE_TEXT_PX } = floating;
  const { topFromText = 0, bottomFromText = 0 } = floating;
  // The table is measured before it is placed, since its place and the extent of its zone both
  // draw on that measure.
  const measure = measureTableBlock(block, contentWidth);
  const { x, y, isOnPage } = placeTable(block, measure, contentWidth, text);
  return {
    ...clearNearerSide(x - leftFromText, x + measure.totalWidth + rightFromText, contentWidth),
    topY: y - topFromText,
    bottomY: y + measure.totalHeight + bottomFromText,
    isMarginRelative: isOnPage,
  };
}

/**
 * Either `middle` is set and both margins are 0, or one margin is 0 and the other reaches across
 * the object; on a tie the left side is cleared.
 */
type Sides = Pick<FloatingArea, "leftMargin" | "rightMargin" | "middle">;

/** The whole stretch between an object, with its distances, and the nearer side of the column. */
const clearNearerSide = (left: number, right: number, contentWidth: number): Sides =>
  left <= contentWidth - right
    ? { leftMargin: right, rightMargin: 0 }
    : { leftMargin: 0, rightMargin: contentWidth - left };
