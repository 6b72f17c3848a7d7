import { findElementAt } from "../geometry/paintedRuns";
import type { PagedView } from "./PagedView";
import { paintPagesAt } from "./revealSelection";

/** Brings what is painted with exactly that start to the middle of the view. */
export function scrollToPosition(paged: PagedView, pos: number): void {
  paintPagesAt(paged, pos);
  if (!paged.pagesContainer) return;
  const element = findElementAt(paged.pagesContainer, pos);
  element?.scrollIntoView({ behavior: "smooth", block: "center" });
}
