import { formatPx } from "../../../model/units";
import type { RangeBox } from "./listBoxes";
import type { Box } from "./PaintedLine";

interface PaintedBox<Range> {
  element: HTMLElement;
  box: RangeBox<Range>;
}

/** The elements of an overlay. A letter moves few boxes: the others are not touched. */
export class BoxPainter<Range> {
  private painted: readonly PaintedBox<Range>[] = [];

  /** `dress` gives an element the look of its range. */
  constructor(
    private readonly layer: HTMLElement,
    private readonly dress: (element: HTMLElement, range: Range) => void,
  ) {}

  /** With `lines`, the boxes on all other lines stay as they are. */
  paint(boxes: readonly RangeBox<Range>[], lines?: ReadonlySet<Element>): void {
    const isStale = ({ box }: PaintedBox<Range>) => !lines || lines.has(box.line.element);
    const staying = lines ? this.painted.filter((painted) => !isStale(painted)) : [];
    const spare = new Map<Range, PaintedBox<Range>[]>();
    for (const painted of this.painted.filter(isStale)) {
      const ofRange = spare.get(painted.box.range);
      if (ofRange) ofRange.push(painted);
      else spare.set(painted.box.range, [painted]);
    }
    const kept = boxes.map((box) => spare.get(box.range)?.shift());
    // After a new scan the ranges are others, but mostly look the same in the same order.
    const left = [...spare.values()].flat().sort((a, b) => compareByPlace(a.box, b.box));
    const painted = boxes.map((box, index) => this.paintBox(box, kept[index] ?? left.shift()));
    this.painted = [...staying, ...painted];
    for (const { element } of left) element.remove();
  }

  /** For when something else than the ranges has changed their look. */
  dressAgain(): void {
    for (const { element, box } of this.painted) this.dress(element, box.range);
  }

  findRange = (element: EventTarget | null): Range | undefined =>
    this.painted.find((painted) => painted.element === element)?.box.range;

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

const compareByPlace = (a: Box, b: Box) => a.y - b.y || a.x - b.x;
