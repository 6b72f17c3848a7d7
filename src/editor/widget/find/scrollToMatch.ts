import type { OpenDocument } from "../OpenDocument";
import { findPaintedLine } from "../page/findPaintedLine";

/** Farther away than so many window heights, the author would only see pages rush by. */
const MAX_SMOOTH_WINDOWS = 2;

/** Brings the line with the letter at `pos` to the middle of the view. */
export function scrollToMatch(openDocument: OpenDocument, pos: number): void {
  const line = findPaintedLine(openDocument, pos);
  if (!line) return;
  const distance = Math.abs(line.getBoundingClientRect().top - window.innerHeight / 2);
  const isNear = distance < MAX_SMOOTH_WINDOWS * window.innerHeight;
  line.scrollIntoView({ behavior: isNear ? "smooth" : "instant", block: "center" });
}
