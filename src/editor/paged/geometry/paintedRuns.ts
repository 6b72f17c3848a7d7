import { updatePositionOf, updatePositions } from "../../../layout/paint/movedPages";

/** Text, fields and tabs. Pictures and line breaks are runs of a line as well, but no spans. */
export const RUN_SPANS = "span[data-pm-start][data-pm-end]";
const RUNS_OF_LINE = ".layout-line > [data-pm-start][data-pm-end]";

export interface PaintedSpan {
  element: Element;
  start: number;
  end: number;
}

/** In the order of the text, as far as it is painted. */
export function listSpans(element: Element): PaintedSpan[] {
  updatePositions();
  return Array.from(element.querySelectorAll(RUN_SPANS), (span) => ({
    element: span,
    ...readPositions(span),
  }));
}

export const findSpansInRange = (spans: readonly PaintedSpan[], from: number, to: number) =>
  spans.filter(({ start, end }) => end > from && start < to);

export const findRuns = (element: Element) => [...element.querySelectorAll(RUNS_OF_LINE)];

/** What is painted with exactly that start, or end. */
export function findElementAt(
  pagesContainer: Element,
  pos: number,
  edge: "start" | "end" = "start",
): Element | null {
  updatePositions();
  return pagesContainer.querySelector(`[data-pm-${edge}="${pos}"]`);
}

export function readPositions(element: Element): { start: number; end: number } {
  updatePositionOf(element);
  return {
    start: Number(element.getAttribute("data-pm-start")),
    end: Number(element.getAttribute("data-pm-end")),
  };
}

/**
 * The text of a run, in a link or not, when every character has a position of its own. A field or the
 * number of a note is one thing, however many letters it shows: it has none, like a tab or a picture.
 */
export function findText(run: Element): Text | null {
  if (!run.matches(".layout-run-text")) return null;
  const text = (run.firstElementChild ?? run).firstChild;
  const { start, end } = readPositions(run);
  return text instanceof Text && text.length === end - start ? text : null;
}

/** The only one: every change of the page takes time for each range that there is. */
let range: Range | undefined;

/** In the window. Without `to` it is the place between two letters: as high as they, without width. */
export function getTextBox(text: Text, from: number, to = from): DOMRect {
  range ??= document.createRange();
  range.setStart(text, from);
  range.setEnd(text, to);
  return range.getBoundingClientRect();
}

/** What a range covers of a run, in the window. */
export function getSelectedBox({ element, start }: PaintedSpan, from: number, to: number): DOMRect {
  const text = findText(element);
  if (!text) return element.getBoundingClientRect();
  return getTextBox(text, Math.max(0, from - start), Math.min(text.length, to - start));
}
