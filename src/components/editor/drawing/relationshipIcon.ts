/*
 * Draws one of six small signs in a single colour, chosen by category from a table of drawing
 * functions. The entry point moves the origin to the icon's middle and sets colour and line style;
 * the shapes then work around 0, 0 in fractions of the size. Whatever they change on the context
 * is undone when they return.
 */
import type { RelationshipCategory } from "../graph/relationships";

/** Draws the sign of a relationship around a point. */
export function drawRelationshipIcon(
  context: CanvasRenderingContext2D,
  category: RelationshipCategory,
  icon: { x: number; y: number; size: number; color: string },
): void {
  const { x, y, size, color } = icon;
  context.save();
  context.translate(x, y);
  context.fillStyle = color;
  context.strokeStyle = color;
  // A size of 10 gives 1.8; the lower bound keeps the strokes of small icons from getting thinner
  // than 1.
  context.lineWidth = Math.max(1, 0.18 * size);
  context.lineJoin = "round";
  context.lineCap = "round";
  DRAW_ICON[category](context, size);
  context.restore();
}

/** The hearts are drawn from their upper edge. */
const HEART_MIDDLE = 0.42;

type DrawIcon = (context: CanvasRenderingContext2D, size: number) => void;

const DRAW_ICON: Record<RelationshipCategory, DrawIcon> = {
  romantic: (context, size) => {
    context.translate(0, -HEART_MIDDLE * size);
    drawHeart(context, size);
  },
  negative: (context, size) => {
    context.translate(0, -HEART_MIDDLE * size);
    drawCrackedHeart(context, size);
  },
  positive: drawStar,
  influence: drawTarget,
  organizational: drawBriefcase,
  neutral: (context, size) => drawDisc(context, 0.3 * size),
};

function drawHeart(context: CanvasRenderingContext2D, s: number): void {
  context.beginPath();
  context.moveTo(0, 0.3 * s);
  context.bezierCurveTo(0, 0, -0.5 * s, 0, -0.5 * s, 0.2 * s);
  context.bezierCurveTo(-0.5 * s, 0.45 * s, 0, 0.6 * s, 0, 0.75 * s);
  context.bezierCurveTo(0, 0.6 * s, 0.5 * s, 0.45 * s, 0.5 * s, 0.2 * s);
  context.bezierCurveTo(0.5 * s, 0, 0, 0, 0, 0.3 * s);
  context.closePath();
  context.fill();
}

function drawCrackedHeart(context: CanvasRenderingContext2D, s: number): void {
  const opacity = context.globalAlpha;
  // Multiplied with the caller's opacity, so a faded icon stays faded. The heart is paler than the
  // cracks, which have the same colour and would vanish on it otherwise.
  context.globalAlpha = 0.85 * opacity;
  drawHeart(context, s);
  context.globalAlpha = opacity;
  context.beginPath();
  context.moveTo(-0.1 * s, 0.1 * s);
  context.lineTo(0.05 * s, 0.5 * s);
  context.moveTo(0.1 * s, 0.1 * s);
  context.lineTo(-0.05 * s, 0.5 * s);
  context.stroke();
}

function drawStar(context: CanvasRenderingContext2D, s: number): void {
  context.beginPath();
  for (let point = 0; point < 10; point++) {
    // Starts straight up and alternates outer tips with inner corners, 36 degrees apart. The sine
    // is negated because y grows downwards: point 0 lies at 0, -0.45 s.
    const angle = Math.PI / 2 + (point * Math.PI) / 5;
    const radius = (point % 2 ? 0.2 : 0.45) * s;
    context.lineTo(Math.cos(angle) * radius, -Math.sin(angle) * radius);
  }
  context.closePath();
  context.fill();
}

function drawTarget(context: CanvasRenderingContext2D, s: number): void {
  drawDisc(context, 0.45 * s);
  // Cuts the ring's hole out of all that is already on the canvas there, not just the disc. A
  // ground therefore has to be added behind the icon afterwards, as createBadge does. The mode
  // must be back to normal before the dot, or that would erase too.
  context.globalCompositeOperation = "destination-out";
  drawDisc(context, 0.22 * s);
  context.globalCompositeOperation = "source-over";
  drawDisc(context, 0.08 * s);
}

function drawBriefcase(context: CanvasRenderingContext2D, s: number): void {
  const width = 0.9 * s;
  const height = 0.6 * s;
  context.beginPath();
  context.roundRect(-width / 2, -height / 2, width, height, 0.1 * s);
  context.fill();
  // Thinner than the shared line width, for the handle alone: 1 instead of 1.8 at a size of 10.
  context.lineWidth = Math.max(1, 0.1 * s);
  const top = -height / 2 - 0.18 * s;
  context.beginPath();
  context.moveTo(-0.25 * width, -height / 2);
  context.lineTo(-0.25 * width, top);
  context.lineTo(0.25 * width, top);
  context.lineTo(0.25 * width, -height / 2);
  context.stroke();
}

function drawDisc(context: CanvasRenderingContext2D, radius: number): void {
  context.beginPath();
  context.arc(0, 0, radius, 0, 2 * Math.PI);
  context.fill();
}
