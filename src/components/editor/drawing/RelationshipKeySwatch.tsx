/*
 * Draws a short sample line with the icon of its category in the middle. The drawing happens in an
 * effect, once the canvas exists, and again when the category changes.
 */
import { useEffect, useRef } from "react";
import {
  RELATIONSHIP_COLORS,
  RELATIONSHIP_DASH,
  type RelationshipCategory,
} from "../graph/relationships";
import { drawLightDisc } from "./relationshipBadge";
import { drawRelationshipIcon } from "./relationshipIcon";

const WIDTH = 28;
const HEIGHT = 14;

/** How a relationship looks on the map, for the key. */
export function RelationshipKeySwatch({ category }: { category: RelationshipCategory }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    const context = canvas.current?.getContext("2d");
    if (!context) return;
    // At a ratio of 2 the canvas has 56 by 28 pixels but is still shown at 28 by 14. Setting its
    // size also resets the transform, so the scale doesn't add up over several runs.
    const ratio = window.devicePixelRatio || 1;
    // A new size also clears it.
    context.canvas.width = WIDTH * ratio;
    context.canvas.height = HEIGHT * ratio;
    context.scale(ratio, ratio);
    const color = RELATIONSHIP_COLORS[category];
    // The line comes first, as the disc has to cover its middle and carry the icon.
    drawKeySwatch(context, category, color);
    drawLightDisc(context, WIDTH / 2, HEIGHT / 2, 5);
    drawRelationshipIcon(context, category, { x: WIDTH / 2, y: HEIGHT / 2, size: 8, color });
  }, [category]);
  return <canvas ref={canvas} style={{ width: WIDTH, height: HEIGHT }} />;
}

function drawKeySwatch(
  context: CanvasRenderingContext2D,
  category: RelationshipCategory,
  color: string,
): void {
  context.strokeStyle = color;
  context.lineWidth = 2.5;
  context.setLineDash(RELATIONSHIP_DASH[category]);
  context.beginPath();
  context.moveTo(2, HEIGHT / 2);
  context.lineTo(WIDTH - 2, HEIGHT / 2);
  context.stroke();
  // Otherwise the dashes would carry over to whatever is stroked next.
  context.setLineDash([]);
}
