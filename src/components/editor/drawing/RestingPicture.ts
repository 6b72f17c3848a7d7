import type { GraphView } from "../graph/GraphCanvas";

/** In pixels of the canvas. */
interface Part {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * Remembers what rests on a canvas. While the camera moves, or something else moves above it, the
 * picture is copied, and only what comes into view is painted.
 */
export class RestingPicture {
  private readonly copy = document.createElement("canvas").getContext("2d");
  private key: readonly unknown[] = [];
  private isResting = false;
  /** Where the map's origin lies in the copy; null when it shows nothing of use. */
  private origin: { x: number; y: number } | null = null;

  constructor(private readonly context: CanvasRenderingContext2D) {}

  /** False when it looks different from the frame before. `key` holds all that makes a difference. */
  isAsBefore(key: readonly unknown[]): boolean {
    this.isResting =
      key.length === this.key.length && key.every((value, at) => value === this.key[at]);
    this.key = key;
    if (!this.isResting) this.origin = null;
    return this.isResting;
  }

  /** `paint` is given the parts of the view that are missing. */
  paint(view: GraphView, paint: (part: GraphView) => void): void {
    const { context, origin, copy } = this;
    const { width, height } = context.canvas;
    const { e: x, f: y } = context.getTransform();
    if (!copy || !origin || copy.canvas.width !== width || copy.canvas.height !== height) {
      paint(view);
      // What changes with every frame is not worth a copy.
      if (copy && this.isResting) this.keep(copy, { x, y });
      return;
    }
    const dx = x - origin.x;
    const dy = y - origin.y;
    this.inPixels(() => context.drawImage(copy.canvas, dx, dy));
    if (!dx && !dy) return;
    for (const part of partsBeside(dx, dy, width, height)) this.paintPart(part, view, paint);
    this.keep(copy, { x, y });
  }

  private paintPart(part: Part, view: GraphView, paint: (part: GraphView) => void): void {
    const { context } = this;
    const scale = context.getTransform().a;
    const left = view.left + part.x / scale;
    const top = view.top + part.y / scale;
    context.save();
    this.inPixels(() => {
      context.beginPath();
      context.rect(part.x, part.y, part.width, part.height);
    });
    context.clip();
    paint({
      zoom: view.zoom,
      left,
      top,
      right: left + part.width / scale,
      bottom: top + part.height / scale,
    });
    context.restore();
  }

  private keep(copy: CanvasRenderingContext2D, origin: { x: number; y: number }): void {
    const { canvas } = this.context;
    if (copy.canvas.width !== canvas.width) copy.canvas.width = canvas.width;
    if (copy.canvas.height !== canvas.height) copy.canvas.height = canvas.height;
    copy.globalCompositeOperation = "copy";
    copy.drawImage(canvas, 0, 0);
    this.origin = origin;
  }

  private inPixels(draw: () => void): void {
    const transform = this.context.getTransform();
    this.context.resetTransform();
    draw();
    this.context.setTransform(transform);
  }
}

/** What a picture leaves free after it was moved: a strip at one side, and the rest of one above or below. */
function partsBeside(dx: number, dy: number, width: number, height: number): Part[] {
  const besideWidth = Math.min(Math.abs(dx), width);
  return [
    { x: dx > 0 ? 0 : width - besideWidth, y: 0, width: besideWidth, height },
    {
      x: dx > 0 ? besideWidth : 0,
      y: dy > 0 ? 0 : Math.max(0, height + dy),
      width: width - besideWidth,
      height: Math.min(Math.abs(dy), height),
    },
  ].filter((part) => part.width > 0 && part.height > 0);
}
