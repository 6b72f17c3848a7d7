import { isOnPage } from "../../../layout/paginate/textOnPages";
import type { PagesContainer } from "../../../layout/paint/renderPages";
import { type CaretPosition, createRuler, getPageIndex } from "./coordinates";
import { findRuns, findText, getTextBox, readPositions } from "./paintedRuns";

/**
 * The painted run beside which the caret stands at `pos`, or what is painted in its place on a line
 * without any. Where a line is wrapped, its end and the start of the next one are the same position:
 * the caret stands at the end unless `isAtLineStart`.
 */
export function findCaretRun(
  pagesContainer: PagesContainer,
  pos: number,
  isAtLineStart = false,
): Element | null {
  const paragraphs = findPages(pagesContainer, pos)
    .flatMap((page) => [...page.querySelectorAll(".layout-paragraph[data-pm-start]")])
    .filter((paragraph) => getDistance(paragraph, pos) === 0);
  const runs = paragraphs.flatMap(findRuns);
  const runsAtCaret = runs.filter(
    (run, index) => holdsCaret(run, pos) && !isWithinPieces(runs, index, pos),
  );
  const emptyRuns = paragraphs.flatMap((one) => [...one.querySelectorAll(".layout-empty-run")]);
  return (
    (isAtLineStart && runsAtCaret.findLast(isFirstOfLine)) ||
    runsAtCaret[0] ||
    runs.find((run) => readPositions(run).end === pos && !run.matches("br")) ||
    emptyRuns[0] ||
    // The edges of a content control take positions at which nothing is painted.
    runs.find((run) => getDistance(run, pos) === 1) ||
    null
  );
}

/** Those of the painted pages that can show `pos`. A short document has all its pages painted. */
function findPages({ children, __pageRenderState }: PagesContainer, pos: number): Element[] {
  if (!__pageRenderState) return [...children];
  const pages: Element[] = [];
  for (const [element, { rendered, page }] of __pageRenderState.pageDataMap) {
    if (rendered && isOnPage(page, pos)) pages.push(element);
  }
  return pages;
}

/** Behind anything but text, the caret belongs to what follows there, if something does. */
function holdsCaret(run: Element, pos: number): boolean {
  const { start, end } = readPositions(run);
  if (run.matches("br")) return pos === start && isFirstOfLine(run);
  return start <= pos && (pos < end || (pos === end && run.matches(".layout-run-text")));
}

/** A field can be painted in pieces: the caret stands before the first one or behind the last. */
function isWithinPieces(runs: readonly Element[], index: number, pos: number): boolean {
  const { start, end } = readPositions(runs[index]!);
  const neighbour = runs[index + (pos === end ? 1 : -1)];
  return neighbour !== undefined && readPositions(neighbour).start === start;
}

function getDistance(element: Element, pos: number): number {
  const { start, end } = readPositions(element);
  return Math.max(start - pos, pos - end, 0);
}

const isFirstOfLine = (run: Element) => !run.previousElementSibling?.hasAttribute("data-pm-start");

/** Where the caret stands in the window: as high as the letters, and without width. */
export function getCaretBox(run: Element, pos: number): DOMRect {
  const { start } = readPositions(run);
  const text = findText(run);
  if (text) return getTextBox(text, Math.min(Math.max(pos - start, 0), text.length));
  const shown = (run.querySelector("img") ?? run).getBoundingClientRect();
  const isBehind = run.hasAttribute("data-pm-start") && pos > start;
  // A field can be without any text, and a line with nothing else has no letters.
  const { top, height } =
    shown.height > 0 ? shown : (run.parentElement ?? run).getBoundingClientRect();
  return new DOMRect(isBehind ? shown.right : shown.left, top, 0, height);
}

/** Null for a caret on a page that is not painted. */
export function getCaretFromDom(
  pagesContainer: HTMLElement,
  pos: number,
  isAtLineStart = false,
): CaretPosition | null {
  const run = findCaretRun(pagesContainer, pos, isAtLineStart);
  if (!run) return null;
  const { x, y, height } = createRuler(pagesContainer)(getCaretBox(run, pos));
  return { x, y, height, pageIndex: getPageIndex(run) };
}
