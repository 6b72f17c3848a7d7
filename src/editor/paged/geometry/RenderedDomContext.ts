import { createRuler } from "./coordinates";
import { findCaretRun, getCaretBox } from "./findCaretRun";
import {
  findSpansInRange,
  getSelectedBox,
  listSpans,
  type PaintedSpan,
  RUN_SPANS,
  readPositions,
} from "./paintedRuns";

/**
 * Where the text stands on the painted pages. Pixels as at a zoom of 1, measured from the top left
 * corner of `pagesContainer`; only pages near the view are painted.
 */
export interface RenderedDomContext {
  pagesContainer: HTMLElement;
  getCoordinatesForPosition(pos: number): { x: number; y: number; height: number } | null;
  /** The painted runs that a range touches. */
  findElementsForRange(from: number, to: number): Element[];
  /** One range for each painted page with text. */
  getVisiblePagePmRanges(): { from: number; to: number }[];
  getRectsForRange(
    from: number,
    to: number,
  ): { x: number; y: number; width: number; height: number }[];
  /** From the page column's corner to the pages container's. */
  getContainerOffset(): { x: number; y: number };
}

class RenderedDomContextImpl implements RenderedDomContext {
  private spans: PaintedSpan[] | null = null;

  constructor(readonly pagesContainer: HTMLElement) {}

  getCoordinatesForPosition(pos: number) {
    const run = findCaretRun(this.pagesContainer, pos);
    if (!run) return null;
    const { x, y, height } = this.measure(getCaretBox(run, pos));
    return { x, y, height };
  }

  findElementsForRange(from: number, to: number) {
    return findSpansInRange(this.listSpans(), from, to).map(({ element }) => element);
  }

  getVisiblePagePmRanges() {
    return [...this.pagesContainer.children].flatMap((page) => {
      const spans = page.querySelectorAll(RUN_SPANS);
      const [first, last] = [spans[0], spans[spans.length - 1]];
      if (!first || !last) return [];
      const from = readPositions(first).start;
      return { from, to: Math.max(readPositions(last).end, from + 1) };
    });
  }

  getRectsForRange(from: number, to: number) {
    return findSpansInRange(this.listSpans(), from, to).map((span) =>
      this.measure(getSelectedBox(span, from, to)),
    );
  }

  getContainerOffset() {
    const measureFromColumn = createRuler(this.pagesContainer);
    const { x, y } = measureFromColumn(this.pagesContainer.getBoundingClientRect());
    return { x, y };
  }

  private measure(box: DOMRect) {
    return createRuler(this.pagesContainer, this.pagesContainer)(box);
  }

  /** An overlay asks for hundreds of ranges in a row, between which nothing is painted. */
  private listSpans(): PaintedSpan[] {
    if (!this.spans) {
      this.spans = listSpans(this.pagesContainer);
      queueMicrotask(() => {
        this.spans = null;
      });
    }
    return this.spans;
  }
}

export const createRenderedDomContext = (pagesContainer: HTMLElement): RenderedDomContext =>
  new RenderedDomContextImpl(pagesContainer);
