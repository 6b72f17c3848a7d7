import { readPositions } from "../../paged/geometry/paintedRuns";
import { listLines } from "../../paged/geometry/walkLines";
import { findScrollContainer, getVisibleRange } from "../../paged/pipeline/revealLine";
import type { OpenDocument } from "../OpenDocument";
import { findPaintedLine } from "./findPaintedLine";

/**
 * To be called before the whole text is laid out anew: the line with the caret, or else the first one in
 * view, will be where it was on the screen.
 */
export function keepWordsInView(openDocument: OpenDocument): void {
  const { painting, pagedEditor } = openDocument;
  const pages = painting.getSnapshot()?.pagesContainer;
  const scroller = pages && findScrollContainer(pages);
  if (!scroller) return;
  const view = getVisibleRange(scroller);
  const isInView = (line: Element) => {
    const { top, bottom } = line.getBoundingClientRect();
    return top >= view.top && bottom <= view.bottom;
  };
  const caretLine = pagedEditor?.findCaretRun()?.closest(".layout-line");
  const line = caretLine && isInView(caretLine) ? caretLine : listLines(pages).find(isInView);
  const first = line?.querySelector("[data-pm-start]");
  if (!line || !first) return;
  const { start } = readPositions(first);
  const { top } = line.getBoundingClientRect();
  const stop = painting.subscribe(() => {
    stop();
    const moved = findPaintedLine(openDocument, start);
    if (moved) scroller.scrollTop += moved.getBoundingClientRect().top - top;
  });
}
