import { ensurePageRendered } from "../../../layout/paint/renderPages";
import { findPositionOnLineAtClientX } from "./clickToPositionDom";
import { getPageIndex } from "./coordinates";
import { readPositions } from "./paintedRuns";

const CELLS = ".layout-table-cell";

/** A painted line, and a position on it. */
export interface LinePlace {
  line: Element;
  pos: number;
}

interface Walk {
  /** 1 goes down. */
  step: 1 | -1;
  /** The column, in pixels of the window. */
  clientX: number;
}

/**
 * Where the caret can go from a line to those below or above it, the nearest first. Pages on the way
 * are painted; lines on which it would not get ahead in the text are passed over.
 */
export function* walkLines(
  pagesContainer: HTMLElement,
  start: LinePlace,
  { step, clientX }: Walk,
): Generator<LinePlace> {
  for (const line of findLinesAhead(pagesContainer, start.line, step)) {
    const pos = findPositionOnLineAtClientX(line, clientX);
    if (pos !== null && (pos - start.pos) * step > 0) yield { line, pos };
  }
}

function* findLinesAhead(
  pagesContainer: HTMLElement,
  start: Element,
  step: 1 | -1,
): Generator<Element> {
  const paintPage = (index: number) => {
    ensurePageRendered(pagesContainer, index);
    return pagesContainer.children[index];
  };
  const listAhead = (element: Element | null | undefined) => {
    const lines = listLines(element);
    if (step < 0) lines.reverse();
    return lines.slice(lines.indexOf(start) + 1);
  };
  let index = getPageIndex(start);
  let page = paintPage(index);
  // A cell that is divided between two pages goes on there, before the cells at its side.
  const cell = Array.from(page?.querySelectorAll(CELLS) ?? []).find((one) => one.contains(start));
  if (cell) {
    yield* listAhead(cell);
    const { end } = readPositions(cell);
    const cells = paintPage(index + step)?.querySelectorAll(CELLS) ?? [];
    yield* listAhead([...cells].find((one) => readPositions(one).end === end));
  }
  while (page) {
    yield* listAhead(page);
    index += step;
    page = paintPage(index);
  }
}

export const listLines = (element: Element | null | undefined) => [
  ...(element?.querySelectorAll(".layout-line") ?? []),
];
