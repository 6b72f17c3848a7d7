import type { WorldMapPosition } from "../../../services/worldMapData";
import type { MapLink } from "../graph/mapNote";
import { DARK_TEXT, type MeasureText, UI_FONT } from "./noteText";
import { type Attention, hasExtras, isAt, placesOn } from "./paintLinks";
import { type ScreenBox, TakenRoom } from "./TakenRoom";

const TEXT_PX = 14;
const HEIGHT_PX = 18;
/** From the link to the middle of its label: below it, or else above. */
const SIDES_PX = [0.7 * TEXT_PX + 2, -0.7 * TEXT_PX - 2];
const FONT = `500 ${TEXT_PX}px ${UI_FONT}`;

/** What the relationships are called, where the author is looking. Where it is too narrow, some stay silent. */
export function paintLinkLabels(
  context: CanvasRenderingContext2D,
  links: readonly MapLink[],
  { hoveredId, selectedId, notes }: Attention,
  zoom: number,
  measure: MeasureText,
): void {
  const room = new TakenRoom(notes);
  for (const link of links) {
    const isLookedAt = isAt(link, hoveredId) || isAt(link, selectedId);
    if (!isLookedAt || !link.label || !hasExtras(link, hoveredId)) continue;
    const { source, target, label } = link;
    const angle = uprightAngle(Math.atan2(target.y - source.y, target.x - source.x));
    const width = measure(label, FONT) + 8;
    const place = SIDES_PX.flatMap((side) =>
      placesOn(link).map(({ x, y }) => ({
        x: x * zoom - Math.sin(angle) * side,
        y: y * zoom + Math.cos(angle) * side,
      })),
    ).find((middle) => room.take(...piecesOf(middle, angle, width)));
    if (place) drawLabel(context, label, width, { ...place, zoom, angle });
  }
}

/** A turned label, as small boxes. */
function piecesOf(middle: WorldMapPosition, angle: number, width: number): ScreenBox[] {
  const count = Math.ceil(width / HEIGHT_PX);
  return Array.from({ length: count }, (_, index) => {
    const along = ((index + 0.5) / count - 0.5) * width;
    return {
      x: middle.x + Math.cos(angle) * along,
      y: middle.y + Math.sin(angle) * along,
      width: HEIGHT_PX,
      height: HEIGHT_PX,
    };
  });
}

/** On a ground that makes it legible on every background. */
function drawLabel(
  context: CanvasRenderingContext2D,
  label: string,
  width: number,
  { x, y, zoom, angle }: { x: number; y: number; zoom: number; angle: number },
): void {
  context.save();
  context.scale(1 / zoom, 1 / zoom);
  context.translate(x, y);
  context.rotate(angle);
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
