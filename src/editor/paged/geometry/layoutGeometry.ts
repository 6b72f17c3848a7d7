import { isFloatingImageRun } from "../../../layout/flow/floatingZones";
import type { FlowBlock, FlowRun } from "../../../layout/flow/flowBlock";
import { hasLetterPositions } from "../../../layout/flow/flowPieces";
import type { BlockMeasure } from "../../../layout/measure/blockMeasure";
import {
  findCharacterAtX,
  measureRun,
  measureTextWidth,
} from "../../../layout/measure/textMetrics";
import type { DocumentLayout, LayoutPage } from "../../../layout/paginate/documentLayout";
import { getTextRange } from "../../../layout/paginate/textOnPages";
import { createBlockLookup } from "../../../layout/paint/blockLookup";
import type { CaretPosition, SelectionRect } from "./coordinates";
import { type PlacedLine, placeLines } from "./placeLines";

/**
 * A document as it was laid out last, with one measure for each block. It tells where things stand
 * also on pages that are not painted, though less exactly than painted ones show it. Lengths are
 * pixels as at a zoom of 1.
 */
export interface LaidOutText {
  readonly layout: DocumentLayout | null;
  readonly blocks: readonly FlowBlock[];
  readonly measures: readonly BlockMeasure[];
}

/** Fragments whose tops differ by no more stand side by side. */
const SAME_HEIGHT = 0.5;
const MIN_CARET_HEIGHT = 4;
/** Of a tab without a width of its own. */
const DEFAULT_TAB_WIDTH = 48;

/** The position at a point of a page, measured from its corner. Null where nothing stands. */
export function clickToPosition(
  { blocks, measures }: LaidOutText,
  page: LayoutPage,
  { x, y }: { x: number; y: number },
): number | null {
  const fragment = hitTestFragment(page, x, y);
  if (!fragment) return null;
  if (fragment.kind === "image") return fragment.pmStart ?? null;
  const lines = placeLines(fragment, createBlockLookup(blocks, measures));
  // Beside the text of a table, what stands left of the point or above is meant.
  const line = lines.findLast((one) => one.left <= x && one.y <= y) ?? lines[0];
  return line ? findPositionInLine(line, x) : null;
}

function hitTestFragment({ fragments }: LayoutPage, x: number, y: number) {
  return fragments
    .toSorted((a, b) => (Math.abs(a.y - b.y) <= SAME_HEIGHT ? a.x - b.x : a.y - b.y))
    .find((one) => one.x <= x && x <= one.x + one.width && one.y <= y && y <= one.y + one.height);
}

function findPositionInLine({ runs, start, end, ...line }: PlacedLine, x: number): number {
  let left = line.x;
  if (x <= left) return start;
  for (const run of runs) {
    const { pmStart = start, pmEnd = end } = run;
    const width = getWidth(run);
    if (x <= left + width) {
      if (run.kind === "text" && hasLetterPositions(run)) {
        return pmStart + findCharacterAtX(x - left, measureRun(run.text, run).charWidths);
      }
      return x - left < width / 2 ? pmStart : pmEnd;
    }
    left += width;
  }
  return end;
}

/** The caret at a position, measured from the first page's corner. Null in tables. */
export function getCaretPosition(text: LaidOutText, pos: number): CaretPosition | null {
  const blockLookup = createBlockLookup(text.blocks, text.measures);
  for (const { fragment, pageTop, pageIndex } of findFragments(text, pos, pos)) {
    const { pmStart, kind, x, y, width, height } = fragment;
    if (kind === "image") {
      return { x: pos === pmStart ? x : x + width, y: y + pageTop, height, pageIndex };
    }
    const line =
      kind === "paragraph" && placeLines(fragment, blockLookup).find((one) => pos <= one.end);
    if (!line) continue;
    const { ascent, descent, lineHeight } = line.line;
    const caretHeight = Math.max(ascent + descent, MIN_CARET_HEIGHT);
    return {
      x: getX(line, pos),
      y: pageTop + line.y + lineHeight - caretHeight,
      height: caretHeight,
      pageIndex,
    };
  }
  return null;
}

/** The boxes of a range of the text on some pages, measured like `getCaretPosition`. */
export function selectionToRects(
  text: LaidOutText,
  from: number,
  to: number,
  isWanted: (pageIndex: number) => boolean = () => true,
): SelectionRect[] {
  if (from === to) return [];
  const blockLookup = createBlockLookup(text.blocks, text.measures);
  return findFragments(text, from, to).flatMap(({ fragment, pageTop, pageIndex }) => {
    if (!isWanted(pageIndex)) return [];
    const { kind, x, y, width, height } = fragment;
    if (kind === "image") return { x, y: y + pageTop, width, height, pageIndex };
    return placeLines(fragment, blockLookup)
      .filter((line) => line.end > from && line.start < to)
      .map((line) => {
        const left = getX(line, Math.max(from, line.start));
        const right = getX(line, Math.min(to, line.end));
        return {
          x: left,
          y: pageTop + line.y,
          width: Math.max(1, right - left),
          height: line.line.lineHeight,
          pageIndex,
        };
      });
  });
}

/** What the pages hold of a range, and how far below the first page's top their own tops are. */
function findFragments({ layout }: LaidOutText, from: number, to: number) {
  let nextTop = 0;
  return (layout?.pages ?? []).flatMap(({ fragments, size }, pageIndex) => {
    const pageTop = nextTop;
    nextTop += size.h + (layout?.pageGap ?? 0);
    return fragments
      .filter((fragment) => {
        const { start, end } = getTextRange(fragment);
        return start <= to && from <= end;
      })
      .map((fragment) => ({ fragment, pageTop, pageIndex }));
  });
}

function getX({ runs, x }: PlacedLine, pos: number): number {
  let left = x;
  for (const run of runs) {
    const { pmStart = 0, pmEnd = 0 } = run;
    if (pos >= pmEnd) left += getWidth(run);
    else if (run.kind === "text" && pos > pmStart) {
      left += measureTextWidth(run.text, run, 0, pos - pmStart);
    }
  }
  return left;
}

function getWidth(run: FlowRun): number {
  switch (run.kind) {
    case "text":
      return measureTextWidth(run.text, run);
    case "tab":
      return run.width ?? DEFAULT_TAB_WIDTH;
    case "image":
      return isFloatingImageRun(run) ? 0 : run.width;
    case "field":
    case "lineBreak":
      return 0;
  }
}
