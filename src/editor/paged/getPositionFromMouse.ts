import { clickToPositionDom } from "./clickToPositionDom";
import { getPageScale } from "./coordinates";
import { findNearestPage } from "./findNearestPage";
import { clickToPosition } from "./layoutGeometry";
import type { PagedView } from "./PagedView";

/**
 * The position in the text under a point of the window. Left and right of a page its nearest text is
 * meant; above, below and between the pages it is null.
 */
export function getPositionFromMouse(view: PagedView, x: number, y: number): number | null {
  const { pagesContainer, pipeline } = view;
  if (!pagesContainer) return null;
  const index = findNearestPage(pagesContainer, y);
  const page = pagesContainer.children[index];
  const laidOut = pipeline.layout?.pages[index];
  if (!page || !laidOut) return null;
  const { left, top, bottom } = page.getBoundingClientRect();
  if (y < top || y > bottom) return null;
  const scale = getPageScale(pagesContainer);
  const point = { x: (x - left) / scale, y: (y - top) / scale };
  return clickToPositionDom(page, x, y) ?? clickToPosition(pipeline, laidOut, point);
}
