import {
  findText,
  getTextBox,
  RUN_SPANS,
  readPositions,
} from "../../../editor/paged/geometry/paintedRuns";
import type { TextRange } from "../text/textChange";

/** Pixels as at a zoom of 1, measured from the top left corner of the page column. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Brings a box of the window into those pixels. */
export type Ruler = (box: DOMRect) => Box;

/**
 * A painted line. What is measured in it holds until it is painted anew or stands elsewhere; only the
 * positions of its text move with every letter before it.
 */
export class PaintedLine {
  readonly runs: readonly PaintedRun[];

  constructor(readonly element: Element) {
    this.runs = [...element.children]
      .filter((child) => child.matches(RUN_SPANS))
      .map((run) => new PaintedRun(run, this));
  }

  /** Brings the positions up to date: all of them have moved by the same distance. */
  follow(): void {
    const [first] = this.runs;
    const distance = first ? first.readStart() - first.from : 0;
    if (distance !== 0) for (const run of this.runs) run.move(distance);
  }
}

/** A stretch of a line in one format. */
export class PaintedRun implements TextRange {
  from: number;
  to: number;
  /** By the offsets of their ends. */
  private readonly boxes = new Map<number, Box>();

  constructor(
    private readonly element: Element,
    readonly line: PaintedLine,
  ) {
    const { start, end } = readPositions(element);
    this.from = start;
    this.to = end;
  }

  readStart = () => readPositions(this.element).start;

  move(distance: number): void {
    this.from += distance;
    this.to += distance;
  }

  /** What a range covers of this run, which it touches. */
  getBox({ from, to }: TextRange, measure: Ruler): Box {
    const start = Math.max(from, this.from) - this.from;
    const end = Math.min(to, this.to) - this.from;
    const key = start * 0x10000 + end;
    let box = this.boxes.get(key);
    if (!box) {
      box = roundBox(measure(this.findInWindow(start, end)));
      this.boxes.set(key, box);
    }
    return box;
  }

  private findInWindow(start: number, end: number): DOMRect {
    const text = findText(this.element);
    if (!text) return this.element.getBoundingClientRect();
    // The spaces at the end of a line stand in the margin.
    const visibleEnd = Math.min(end, text.data.trimEnd().length);
    return getTextBox(text, start, Math.max(start, visibleEnd));
  }
}

/** To half pixels: the ends of a justified line move by a fraction of one with every letter. */
function roundBox({ x, y, width, height }: Box): Box {
  const round = (pixels: number) => Math.round(2 * pixels) / 2;
  return { x: round(x), y: round(y), width: round(width), height: round(height) };
}
