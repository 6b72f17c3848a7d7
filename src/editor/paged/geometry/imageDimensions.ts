/** A corner of a picture, by the points of the compass. */
export type Corner = "nw" | "ne" | "se" | "sw";

/** Pixels as at a zoom of 1. */
export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Pixels, for either side of a picture. */
const MIN_SIZE = 20;
const MAX_SIZE = 2000;

/** The frame when one of its corners is dragged so far; the opposite one stays where it is. */
export function dragCorner(
  frame: Frame,
  corner: Corner,
  movement: { x: number; y: number },
  keepsRatio: boolean,
): Frame {
  const { width, height } = calculateNewDimensions(frame, corner, movement, keepsRatio);
  return {
    x: corner.includes("w") ? frame.x + frame.width - width : frame.x,
    y: corner.includes("n") ? frame.y + frame.height - height : frame.y,
    width,
    height,
  };
}

function calculateNewDimensions(
  start: Frame,
  corner: Corner,
  { x, y }: { x: number; y: number },
  keepsRatio: boolean,
) {
  let width = start.width + (corner.includes("w") ? -x : x);
  let height = start.height + (corner.includes("n") ? -y : y);
  if (keepsRatio) {
    const scale = Math.max(width / (start.width || 1), height / (start.height || 1));
    width = start.width * scale;
    height = start.height * scale;
  }
  return { width: limit(width), height: limit(height) };
}

const limit = (size: number) => Math.min(Math.max(size, MIN_SIZE), MAX_SIZE);
