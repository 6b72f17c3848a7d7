import { getPageIndex } from "../../editor/paged/geometry/coordinates";
import { findCaretRun } from "../../editor/paged/geometry/findCaretRun";
import { getTextRange } from "../../layout/paginate/textOnPages";
import type { PagesContainer } from "../../layout/paint/renderPages";

/** The number of the page on which a position of the text stands, painted or not. */
export const getPageForPosition = (container: PagesContainer, pos: number): number | null =>
  createPageFinder(container)(pos);

/** The same for many positions in a row, between which nothing is laid out. */
export function createPageFinder(container: PagesContainer): (pos: number) => number | null {
  // There are none for a short document: all of it is painted.
  const shells = container.__pageRenderState?.pageDataMap.values() ?? [];
  const pages = [...shells].map(({ page }) => page);
  let reach = 0;
  const reaches = pages.map(({ fragments }) => {
    for (const fragment of fragments) reach = Math.max(reach, getTextRange(fragment).end);
    return reach;
  });
  return (pos) => {
    // Nothing is to be seen of hidden text: it counts to what follows it.
    const page = pages[reaches.findIndex((end) => end > pos)] ?? pages.at(-1);
    const last = page?.fragments.at(-1);
    const goesOn = last?.kind === "table" && last.continuesOnNext;
    const run = !page || goesOn ? findCaretRun(container, pos) : null;
    return run ? getPageIndex(run) + 1 : (page?.number ?? null);
  };
}
