import { clickToPositionDom } from "../geometry/clickToPositionDom";
import { getPageScale } from "../geometry/coordinates";
import { findNearestPage } from "../geometry/findNearestPage";
import { clickToPosition } from "../geometry/layoutGeometry";
import type { PagedView } from "../pipeline/PagedView";

/** The position in the text that is nearest to a point of the window; null where none is painted. */
export function getPositionFromMouse(paged: PagedView, x: number, y: number): number | null {
  const { pagesContainer, pipeline } = paged;
  if (!pagesContainer) return null;
  const index = findNearestPage(pagesContainer, y);
  const page = pagesContainer.children[index];
  const laidOut = pipeline.layout?.pages[index];
  if (!page || !laidOut) return null;
  const { left, top } = page.getBoundingClientRect();
  const scale = getPageScale(pagesContainer);
  const point = { x: (x - left) / scale, y: (y - top) / scale };
  return clickToPositionDom(page, x, y) ?? clickToPosition(pipeline, laidOut, point);
}
