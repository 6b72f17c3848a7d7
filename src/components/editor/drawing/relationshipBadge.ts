import { RELATIONSHIP_COLORS, type RelationshipCategory } from "../graph/relationships";
import { drawRelationshipIcon } from "./relationshipIcon";

/** The icon's size on the screen, whatever the zoom. */
const ICON_PX = 10;
const DISC_PX = 0.7 * ICON_PX;
export const BADGE_PX = 2 * DISC_PX + 2;
const SHARPNESS = 3;

const badges = new Map<RelationshipCategory, HTMLCanvasElement>();

/** The sign of a relationship on a light disc in the middle of its link. Drawn once, then copied. */
export function drawRelationshipBadge(
  context: CanvasRenderingContext2D,
  category: RelationshipCategory,
  { x, y, zoom }: { x: number; y: number; zoom: number },
): void {
  const badge = badges.get(category) ?? createBadge(category);
  badges.set(category, badge);
  const size = BADGE_PX / zoom;
  context.drawImage(badge, x - size / 2, y - size / 2, size, size);
}

function createBadge(category: RelationshipCategory): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = Math.ceil(BADGE_PX * SHARPNESS);
  const context = canvas.getContext("2d");
  if (!context) return canvas;
  context.scale(SHARPNESS, SHARPNESS);
  const middle = BADGE_PX / 2;
  const color = RELATIONSHIP_COLORS[category];
  drawRelationshipIcon(context, category, { x: middle, y: middle, size: ICON_PX, color });
  // Behind the icon, which may have holes.
  context.globalCompositeOperation = "destination-over";
  drawLightDisc(context, middle, middle, DISC_PX);
  return canvas;
}

export function drawLightDisc(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  radius: number,
): void {
  context.fillStyle = "rgba(255, 255, 255, 0.92)";
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fill();
}
