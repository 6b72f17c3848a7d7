import type { PagedView } from "./PagedView";
import { paintPagesAt } from "./revealSelection";

/** Brings what is painted with exactly that start to the middle of the view. */
export function scrollToPosition(paged: PagedView, pos: number): void {
  paintPagesAt(paged, pos);
  paged.pagesContainer
    ?.querySelector(`[data-pm-start="${pos}"]`)
    ?.scrollIntoView({ behavior: "smooth", block: "center" });
}
