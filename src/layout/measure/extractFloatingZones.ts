import {
  type FloatingArea,
  type FloatingZone,
  getOffset,
  isFloatingImageRun,
  type TextCorner,
} from "../flow/floatingZones";
import type { FloatingTablePosition, FlowBlock, ImageFlowRun, TableBlock } from "../flow/flowBlock";
import { measureTableBlock } from "./measureBlock";

/** Pixels between a floating object and the text beside it, unless the object says otherwise. */
const DEFAULT_SIDE_DISTANCE = 12;

type SideMargins = Pick<FloatingArea, "leftMargin" | "rightMargin">;

/** The zones of all pictures and tables beside which text flows. */
export function extractFloatingZones(
  blocks: readonly FlowBlock[],
  contentWidth: number,
  corner: TextCorner = { left: 0, top: 0 },
): FloatingZone[] {
  const zones: FloatingZone[] = [];
  blocks.forEach((block, anchorBlockIndex) => {
    if (block.kind === "paragraph") {
      for (const run of block.runs) {
        if (run.kind !== "image" || !isFloatingImageRun(run)) continue;
        const area = getImageArea(run, contentWidth, corner);
        const { relativeTo } = run.position?.vertical ?? {};
        const isMarginRelative = relativeTo === "margin" || relativeTo === "page";
        if (area) zones.push({ ...area, anchorBlockIndex, isMarginRelative });
      }
    } else if (block.kind === "table" && block.floating) {
      zones.push({ ...getTableArea(block, block.floating, contentWidth), anchorBlockIndex });
    }
  });
  return zones;
}

/** Undefined for a picture that does not say where it stands. */
function getImageArea(
  run: ImageFlowRun,
  contentWidth: number,
  corner: TextCorner,
): FloatingArea | undefined {
  const { x, y } = getOffset(run, corner);
  const margins = getImageMargins(run, contentWidth, x);
  if (!margins) return undefined;
  if (margins.leftMargin <= 0 && margins.rightMargin <= 0 && !margins.middle) return undefined;
  const { distTop = 0, distBottom = 0 } = run;
  const vertical = run.position?.vertical;
  const isAtTop = vertical?.align === "top" && vertical.relativeTo === "margin";
  const top = isAtTop ? 0 : y;
  return { ...margins, topY: top - distTop, bottomY: top + run.height + distBottom };
}

function getImageMargins(
  run: ImageFlowRun,
  contentWidth: number,
  x: number,
): (SideMargins & Pick<FloatingArea, "middle">) | undefined {
  const { width, distLeft = DEFAULT_SIDE_DISTANCE, distRight = DEFAULT_SIDE_DISTANCE } = run;
  const horizontal = run.position?.horizontal;
  const side = horizontal ? horizontal.align : run.cssFloat;
  if (side === "left") return { leftMargin: width + distRight, rightMargin: 0 };
  if (side === "right") return { leftMargin: 0, rightMargin: width + distLeft };
  if (side === "center") {
    const left = (contentWidth - width) / 2;
    const middle = { left: left - distLeft, right: left + width + distRight };
    return { leftMargin: 0, rightMargin: 0, middle };
  }
  if (horizontal?.posOffset === undefined) return undefined;
  return clearNearerSide({ x, width, distLeft, distRight }, contentWidth);
}

function getTableArea(
  block: TableBlock,
  floating: FloatingTablePosition,
  contentWidth: number,
): FloatingArea {
  const { totalWidth: width, totalHeight } = measureTableBlock(block, contentWidth);
  const { leftFromText = DEFAULT_SIDE_DISTANCE, rightFromText = DEFAULT_SIDE_DISTANCE } = floating;
  const { topFromText = 0, bottomFromText = 0, tblpY: top = 0 } = floating;
  const alignment = floating.tblpXSpec ?? block.justification;
  const x = floating.tblpX ?? (contentWidth - width) * shareOfRoomLeft(alignment);
  const sides = { x, width, distLeft: leftFromText, distRight: rightFromText };
  return {
    ...clearNearerSide(sides, contentWidth),
    topY: top - topFromText,
    bottomY: top + totalHeight + bottomFromText,
  };
}

function shareOfRoomLeft(alignment: string | undefined): number {
  if (alignment === "center") return 0.5;
  return alignment === "right" || alignment === "outside" ? 1 : 0;
}

/** The whole stretch between the object and the side of the column at which it begins. */
function clearNearerSide(
  { x, width, distLeft, distRight }: Record<"x" | "width" | "distLeft" | "distRight", number>,
  contentWidth: number,
): SideMargins {
  return x < contentWidth / 2
    ? { leftMargin: x + width + distRight, rightMargin: 0 }
    : { leftMargin: 0, rightMargin: contentWidth - x + distLeft };
}
