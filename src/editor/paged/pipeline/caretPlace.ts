import { findCaretRun } from "../geometry/findCaretRun";
import { findLineElementAtPosition } from "../geometry/findLineElementAtPosition";
import type { PagedView } from "./PagedView";

/**
 * To be called before the caret goes to `pos` because the author pointed there: where a line is
 * wrapped, it then stands on the line nearest to `clientY`.
 */
export function chooseCaretLine(paged: PagedView, pos: number, clientY: number): void {
  const { pagesContainer } = paged;
  if (!pagesContainer) return;
  const getDistance = (isAtLineStart: boolean) => {
    const box = findCaretRun(pagesContainer, pos, isAtLineStart)?.getBoundingClientRect();
    return box ? Math.abs(clientY - (box.top + box.bottom) / 2) : 0;
  };
  paged.caretPlace = { pos, isAtLineStart: getDistance(true) < getDistance(false) };
}

/** The same for a caret that a key moves to `pos` on a painted line. */
export function putCaretOnLine(paged: PagedView, pos: number, line: Element): void {
  const { pagesContainer } = paged;
  const isAtLineStart =
    pagesContainer !== null && findLineElementAtPosition(pagesContainer, pos) !== line;
  paged.caretPlace = { pos, isAtLineStart };
}

/** A caret that comes from behind, with the left arrow for instance, stays on its line. */
export function followCaret(paged: PagedView, pos: number): void {
  const before = paged.caretPlace.pos;
  if (pos !== before) paged.caretPlace = { pos, isAtLineStart: pos < before };
}

/** The painted run beside which the selection begins or ends. */
export function findRunAtCaret({ pagesContainer, caretPlace }: PagedView, pos: number) {
  // Selected text begins where its first letter is: on the lower line.
  const isAtLineStart = pos !== caretPlace.pos || caretPlace.isAtLineStart;
  return pagesContainer && findCaretRun(pagesContainer, pos, isAtLineStart);
}
