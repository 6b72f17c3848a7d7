import { formatPx } from "../../../model/units";
import type { RangeBox } from "./listBoxes";

interface PaintedBox<Range> {
  element: HTMLElement;
  box: RangeBox<Range>;
}

/** The elements of an overlay. A letter moves few boxes: the others are not touched. */
export class BoxPainter<Range> {
  /** By their lines. */
  private readonly painted = new Map<Element, PaintedBox<Range>[]>();

  /** `dress` gives an element the look of its range. */
  constructor(
    private readonly layer: HTMLElement,
    private readonly dress: (element: HTMLElement, range: Range) => void,
  ) {}

  /** With `lines`, the boxes on all other lines stay as they are. */
  paint(boxes: readonly RangeBox<Range>[], lines: Iterable<Element> = this.painted.keys()): void {
    const stale = [...lines].flatMap((line) => this.takeBoxes(line)).sort(compareByPlace);
    const spare = new Map<Range, PaintedBox<Range>[]>();
    for (const painted of stale) {
      const ofRange = spare.get(painted.box.range);
      if (ofRange) ofRange.push(painted);
      else spare.set(painted.box.range, [painted]);
    }
    const kept = boxes.map((box) => spare.get(box.range)?.shift());
    // After a new scan the ranges are others, but mostly look the same in the same order.
    const left = [...spare.values()].flat().sort(compareByPlace);
    for (const [index, box] of boxes.entries()) {
      const painted = this.paintBox(box, kept[index] ?? left.shift());
      const onLine = this.painted.get(box.line.element);
      if (onLine) onLine.push(painted);
      else this.painted.set(box.line.element, [painted]);
    }
    for (const { element } of left) element.remove();
  }

  /** For when something else than the ranges has changed their look. */
  dressAgain(): void {
    for (const { element, box } of this.listPainted()) this.dress(element, box.range);
  }

  findRange = (element: EventTarget | null): Range | undefined =>
    this.listPainted().find((painted) => painted.element === element)?.box.range;

  private listPainted = () => [...this.painted.values()].flat();

  private takeBoxes(line: Element): PaintedBox<Range>[] {
    const boxes = this.painted.get(line) ?? [];
    this.painted.delete(line);
    return boxes;
  }

  private paintBox(box: RangeBox<Range>, shown: PaintedBox<Range> | undefined): PaintedBox<Range> {
    const element = shown?.element ?? this.layer.appendChild(document.createElement("div"));
    const { style } = element;
    const { x, y, width, height, range } = box;
    if (x !== shown?.box.x) style.setProperty("--x", formatPx(x));
    if (y !== shown?.box.y) style.setProperty("--y", formatPx(y));
    if (width !== shown?.box.width) style.width = formatPx(width);
    if (height !== shown?.box.height) style.setProperty("--height", formatPx(height));
    if (range !== shown?.box.range) this.dress(element, range);
    return { element, box };
  }
}

const compareByPlace = ({ box: a }: PaintedBox<unknown>, { box: b }: PaintedBox<unknown>) =>
  a.y - b.y || a.x - b.x;
