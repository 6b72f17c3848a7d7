import { ensurePageRendered } from "../../../layout/paint/renderPages";
import { findPositionOnLineAtClientX } from "./clickToPositionDom";
import { getPageIndex } from "./coordinates";

const TABLE = ".layout-table";
const CELL = ".layout-table-cell";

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
 * are painted; cells beside the column, and lines on which it would not get ahead in the text, are passed
 * over.
 */
export function* walkLines(
  pagesContainer: HTMLElement,
  start: LinePlace,
  { step, clientX }: Walk,
): Generator<LinePlace> {
  for (const line of findLinesAhead(pagesContainer, start.line, step)) {
    if (!isInColumn(line, clientX)) continue;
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
  while (page) {
    yield* listAhead(page);
    index += step;
    page = paintPage(index);
  }
}

/** Whether the cell of a line, if it has one, is that of its row at `clientX`. */
function isInColumn(line: Element, clientX: number): boolean {
  const cell = line.parentElement?.closest(CELL);
  const table = cell?.closest(TABLE)?.getBoundingClientRect();
  if (!cell || !table) return true;
  const { left, right } = cell.getBoundingClientRect();
  // Beside the table, its outer cells are meant.
  const x = Math.min(Math.max(clientX, table.left + 1), table.right - 1);
  return left <= x && x < right && isInColumn(cell, clientX);
}

export const listLines = (element: Element | null | undefined) => [
  ...(element?.querySelectorAll(".layout-line") ?? []),
];
