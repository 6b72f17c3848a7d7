import type { GraphView } from "../graph/GraphCanvas";

type Paint = (context: CanvasRenderingContext2D, view: GraphView) => void;

/** What the picture holds beyond the view on each side, as a share of it. */
const MARGIN = 0.25;
/** While the camera moves, the picture may be enlarged as far as this. */
const MOST_GROWTH = 1.5;

/**
 * Keeps what takes long to paint on a canvas of its own. While the camera moves, the picture moves
 * and grows with the map; at rest it is as sharp as if it were painted anew.
 */
export class RestingPicture {
  private readonly own = document.createElement("canvas").getContext("2d")!;
  private key: readonly unknown[] = [];
  /** How the map lay on the canvas when the picture was painted. Null when it is out of date. */
  private painted: DOMMatrix | null = null;

  constructor(private readonly context: CanvasRenderingContext2D) {}

  /** `key` holds all that makes a difference to the picture, except for the camera. */
  paint(view: GraphView, key: readonly unknown[], paint: Paint): void {
    const { context, own } = this;
    const isAsBefore =
      key.length === this.key.length && key.every((value, at) => value === this.key[at]);
    this.key = key;
    if (!isAsBefore) this.painted = null;
    // What changes while it moves is not worth a picture.
    if (!isAsBefore && view.isMoving) {
      paint(context, view);
      return;
    }
    const { x, y, growth } = this.findPlace(view.isMoving) ?? this.renew(view, paint);
    const { width, height } = own.canvas;
    const transform = context.getTransform();
    context.resetTransform();
    context.drawImage(own.canvas, x, y, width * growth, height * growth);
    context.setTransform(transform);
  }

  /** Where the picture lies now, in pixels of the canvas. Null when it doesn't serve there. */
  private findPlace(isMoving: boolean) {
    const { context, own, painted } = this;
    if (!painted) return null;
    const { a: scale, e, f } = context.getTransform();
    const growth = scale / painted.a;
    const x = e - painted.e * growth;
    const y = f - painted.f * growth;
    const isFilling =
      x <= 0 &&
      y <= 0 &&
      x + own.canvas.width * growth >= context.canvas.width &&
      y + own.canvas.height * growth >= context.canvas.height;
    const isSharpEnough = growth === 1 || (isMoving && growth < MOST_GROWTH);
    return isFilling && isSharpEnough ? { x, y, growth } : null;
  }

  private renew(view: GraphView, paint: Paint) {
    const { context, own } = this;
    const { width, height } = context.canvas;
    const marginX = Math.round(width * MARGIN);
    const marginY = Math.round(height * MARGIN);
    own.canvas.width = width + 2 * marginX;
    own.canvas.height = height + 2 * marginY;
    const { a: scale, e, f } = context.getTransform();
    this.painted = new DOMMatrix([scale, 0, 0, scale, e + marginX, f + marginY]);
    own.setTransform(this.painted);
    paint(own, {
      ...view,
      left: view.left - marginX / scale,
      top: view.top - marginY / scale,
      right: view.right + marginX / scale,
      bottom: view.bottom + marginY / scale,
    });
    return { x: -marginX, y: -marginY, growth: 1 };
  }
}
