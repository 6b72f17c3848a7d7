import { findCaretRun } from "./findCaretRun";

/**
 * The painted line that shows a position: where a line is wrapped, the upper one. Null when its page
 * is not painted.
 */
export const findLineElementAtPosition = (pagesContainer: HTMLElement, pos: number) =>
  findCaretRun(pagesContainer, pos)?.closest(".layout-line") ?? null;
