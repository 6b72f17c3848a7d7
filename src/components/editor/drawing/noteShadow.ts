import { NODE_HEIGHT, NODE_WIDTH } from "../graph/noteSize";
import type { NoteState } from "./noteRect";

/** How far the shadow reaches beyond the note. */
const REACH = 24;
const PIXELS_PER_UNIT = 2;

const shadows = new Map<number, HTMLCanvasElement>();

/** Below a note of the usual size around the origin. Blurring hundreds of them per frame would take too long. */
export function drawNoteShadow(
  context: CanvasRenderingContext2D,
  { isLifted, opening }: NoteState,
): void {
  const blur = isLifted ? 12 : 6;
  const shadow = shadows.get(blur) ?? createShadow(blur);
  shadows.set(blur, shadow);
  const opacity = context.globalAlpha;
  context.globalAlpha = opacity * (0.15 + 0.2 * opening);
  context.drawImage(
    shadow,
    -NODE_WIDTH / 2 - REACH,
    -NODE_HEIGHT / 2 - REACH + blur / 3,
    NODE_WIDTH + 2 * REACH,
    NODE_HEIGHT + 2 * REACH,
  );
  context.globalAlpha = opacity;
}

function createShadow(blur: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = (NODE_WIDTH + 2 * REACH) * PIXELS_PER_UNIT;
  canvas.height = (NODE_HEIGHT + 2 * REACH) * PIXELS_PER_UNIT;
  const context = canvas.getContext("2d");
  if (!context) return canvas;
  // The note itself stays outside the picture: only its shadow falls in.
  context.shadowColor = "#000";
  context.shadowBlur = blur * PIXELS_PER_UNIT;
  context.shadowOffsetX = canvas.width;
  context.scale(PIXELS_PER_UNIT, PIXELS_PER_UNIT);
  context.fillRect(REACH - canvas.width / PIXELS_PER_UNIT, REACH, NODE_WIDTH, NODE_HEIGHT);
  return canvas;
}
