import { findRuns, readPositions } from "../../editor/paged/geometry/paintedRuns";
import type { LayoutPage } from "../../layout/paginate/documentLayout";
import { getTextRange } from "../../layout/paginate/textOnPages";
import type { PagesContainer } from "../../layout/paint/renderPages";

/** The number of the page on which a position of the text stands, painted or not. */
export const getPageForPosition = (container: PagesContainer, pos: number): number | null =>
  createPageFinder(container)(pos);

/** The same for thousands of positions, between which nothing is laid out. */
export function createPageFinder(container: PagesContainer): (pos: number) => number | null {
  let reach = 0;
  const reaches = [...container.children].map((element) => {
    // There is none for a short document: all of it is painted.
    const page = container.__pageRenderState?.pageDataMap.get(element)?.page;
    reach = Math.max(reach, findEnd(element, page));
    return reach;
  });
  return (pos) => {
    let from = 0;
    let to = reaches.length;
    while (from < to) {
      const middle = (from + to) >> 1;
      if (reaches[middle]! > pos) to = middle;
      else from = middle + 1;
    }
    // Nothing is to be seen of hidden text: it counts to what follows it.
    return reaches.length > 0 ? Math.min(from, reaches.length - 1) + 1 : null;
  };
}

/** Where the text of a page ends. */
function findEnd(element: Element, page: LayoutPage | undefined): number {
  const last = page?.fragments.at(-1);
  const goesOn = last?.kind === "table" && last.continuesOnNext;
  if (!page || goesOn) {
    const painted = [...element.querySelectorAll(".layout-paragraph[data-pm-start]")]
      .flatMap(findRuns)
      .map((run) => readPositions(run).end);
    if (painted.length > 0) return Math.max(...painted);
  }
  return Math.max(0, ...(page?.fragments ?? []).map((fragment) => getTextRange(fragment).end));
}
