import { findRuns, findText, getTextBox, readPositions } from "./paintedRuns";

/** The position on a painted page that is nearest to a point of the window. */
export function clickToPositionDom(page: Element, x: number, y: number): number | null {
  // Beside a header, a footer or a note the text is meant, and within a table cell that of the cell.
  const content = page.querySelector(".layout-page-content");
  const cells = [...(content?.querySelectorAll(".layout-table-cell") ?? [])];
  const cell = cells.findLast((one) => {
    const { left, right, top, bottom } = one.getBoundingClientRect();
    return getDistance(x, left, right) === 0 && getDistance(y, top, bottom) === 0;
  });
  const lines = (cell ?? content)?.querySelectorAll(".layout-line") ?? [];
  const atHeight = findNearest([...lines], ({ top, bottom }) => getDistance(y, top, bottom));
  const [line] = findNearest(atHeight, ({ left, right }) => getDistance(x, left, right));
  return line ? findPositionOnLineAtClientX(line, x) : null;
}

export function findPositionOnLineAtClientX(line: Element, x: number): number | null {
  const [run] = findNearest(findRuns(line), ({ left, right }) => getDistance(x, left, right));
  if (run) return findPositionInSpan(run, x);
  // The line of an empty paragraph, or the last one behind a line break.
  const paragraph = line.closest(".layout-paragraph[data-pm-end]");
  return paragraph && readPositions(paragraph).end - 1;
}

/** All that are equally near. */
function findNearest(elements: readonly Element[], measure: (box: DOMRect) => number): Element[] {
  const distances = elements.map((element) => measure(element.getBoundingClientRect()));
  const least = Math.min(...distances);
  return elements.filter((_, index) => distances[index] === least);
}

const getDistance = (value: number, from: number, to: number) =>
  Math.max(from - value, value - to, 0);

/** The edge between two characters that is nearest to `x`. */
function findPositionInSpan(run: Element, x: number): number {
  const { start, end } = readPositions(run);
  if (run.matches("br")) return start;
  const text = findText(run);
  if (!text) {
    const pieces = run.closest(".layout-paragraph")?.querySelectorAll(`[data-pm-start="${start}"]`);
    // On other lines there are only the places before it and behind it.
    if (pieces && pieces.length > 1) return run === pieces[0] ? start : end;
    const { left, right } = run.getBoundingClientRect();
    return x < (left + right) / 2 ? start : end;
  }
  let nearest = text.length;
  let least = Number.POSITIVE_INFINITY;
  // All of them, since the edges are not in order where Hebrew or Arabic stands among other words.
  for (const offset of [...listCharacters(text.data), text.length]) {
    const distance = Math.abs(x - getTextBox(text, offset).left);
    if (distance > least) continue;
    nearest = offset;
    least = distance;
  }
  return start + nearest;
}

const segmenter = new Intl.Segmenter();

/** Where they begin: an accent or a picture sign is part of one, however many code units it has. */
const listCharacters = (text: string) => Array.from(segmenter.segment(text), ({ index }) => index);
