import type { WorldMapPosition } from "../../../services/worldMapData";
import type { MapLink } from "../graph/mapNote";
import { DARK_TEXT, type MeasureText, UI_FONT } from "./noteText";
import { type Attention, hasExtras, isAt, placeOn } from "./paintLinks";

const TEXT_PX = 14;
const HEIGHT_PX = 18;
const FONT = `500 ${TEXT_PX}px ${UI_FONT}`;

/** On the way from source to target: in the middle, or where it has room beside the others. */
const PLACES = [0.5, 0.68, 0.32, 0.8, 0.2];

/** What the relationships are called, where the author is looking. Where it is too narrow, some stay silent. */
export function paintLinkLabels(
  context: CanvasRenderingContext2D,
  links: readonly MapLink[],
  { hoveredId, selectedId }: Attention,
  zoom: number,
  measure: MeasureText,
): void {
  const covered: WorldMapPosition[] = [];
  for (const link of links) {
    const isLookedAt = isAt(link, hoveredId) || isAt(link, selectedId);
    if (!isLookedAt || !link.label || !hasExtras(link, hoveredId)) continue;
    const { source, target, label } = link;
    const angle = uprightAngle(Math.atan2(target.y - source.y, target.x - source.x));
    const width = measure(label, FONT) + 8;
    for (const share of PLACES) {
      const { x, y } = placeOn(link, share);
      const spots = spotsAlong({ x: x * zoom, y: y * zoom }, angle, width);
      if (spots.some((spot) => covered.some((other) => areClose(spot, other)))) continue;
      covered.push(...spots);
      drawLabel(context, label, width, { x, y, zoom, angle });
      break;
    }
  }
}

/** Points that stand for a turned label when it is compared with others. */
function spotsAlong(middle: WorldMapPosition, angle: number, width: number): WorldMapPosition[] {
  const count = Math.ceil(width / HEIGHT_PX);
  return Array.from({ length: count }, (_, index) => {
    const distance = ((index + 0.5) / count - 0.5) * width;
    return { x: middle.x + Math.cos(angle) * distance, y: middle.y + Math.sin(angle) * distance };
  });
}

const areClose = (a: WorldMapPosition, b: WorldMapPosition) =>
  Math.hypot(a.x - b.x, a.y - b.y) < HEIGHT_PX;

/** Below the link, on a ground that makes it legible on every background. */
function drawLabel(
  context: CanvasRenderingContext2D,
  label: string,
  width: number,
  { x, y, zoom, angle }: { x: number; y: number; zoom: number; angle: number },
): void {
  context.save();
  context.translate(x, y);
  context.rotate(angle);
  context.scale(1 / zoom, 1 / zoom);
  context.translate(0, 0.7 * TEXT_PX + 2);
  context.fillStyle = "rgba(255, 255, 255, 0.92)";
  context.beginPath();
  context.roundRect(-width / 2, -HEIGHT_PX / 2, width, HEIGHT_PX, 3);
  context.fill();
  context.font = FONT;
  context.fillStyle = DARK_TEXT;
  context.textAlign = "center";
  context.textBaseline = "middle";
  context.fillText(label, 0, 0);
  context.restore();
}

/** No label stands on its head. */
function uprightAngle(angle: number): number {
  if (angle > Math.PI / 2) return angle - Math.PI;
  return angle < -Math.PI / 2 ? angle + Math.PI : angle;
}
