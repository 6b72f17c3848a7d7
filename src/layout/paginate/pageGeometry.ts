import type { SectionProperties } from "../../model/section";
import { twipsToPixels } from "../../model/units";
import type { PageMargins, PageSize } from "./documentLayout";

/** 8.5 by 11 inches. */
export const DEFAULT_PAGE_SIZE: PageSize = { w: 816, h: 1056 };
const DEFAULT_MARGIN_PX = 96;
const DEFAULT_HEADER_DISTANCE_PX = 48;
/** The least width and height of the text on a page: a few words, a few lines. */
const LEAST_TEXT_LENGTH_PX = 96;

export const getPageSize = (section?: SectionProperties | null): PageSize => ({
  w: getPageLength(section?.pageWidth, DEFAULT_PAGE_SIZE.w),
  h: getPageLength(section?.pageHeight, DEFAULT_PAGE_SIZE.h),
});

const getPageLength = (twips: number | undefined, fallback: number) =>
  twips ? Math.max(LEAST_TEXT_LENGTH_PX, toPixels(twips, fallback)) : fallback;

/** With the room for the binding, which lies beside the left margin. */
export function getMargins(section?: SectionProperties | null): PageMargins {
  const { w, h } = getPageSize(section);
  const [left, right] = leaveRoom(
    toPixels(section?.marginLeft, DEFAULT_MARGIN_PX) + toPixels(section?.gutter, 0),
    toPixels(section?.marginRight, DEFAULT_MARGIN_PX),
    w,
  );
  const [top, bottom] = leaveRoom(
    toPixels(section?.marginTop, DEFAULT_MARGIN_PX),
    toPixels(section?.marginBottom, DEFAULT_MARGIN_PX),
    h,
  );
  const header = toPixels(section?.headerDistance, DEFAULT_HEADER_DISTANCE_PX);
  const footer = toPixels(section?.footerDistance, DEFAULT_HEADER_DISTANCE_PX);
  return { top, right, bottom, left, header, footer };
}

/** Two margins that would leave nearly nothing of the page both shrink. */
function leaveRoom(first: number, second: number, length: number): [number, number] {
  const most = Math.max(0, length - LEAST_TEXT_LENGTH_PX);
  const share = Math.min(1, most / (first + second));
  return share < 1 ? [Math.floor(first * share), Math.floor(second * share)] : [first, second];
}

/**
 * Whole pixels. The file format marks a margin that does not give way to a high header with a minus
 * sign.
 */
const toPixels = (twips: number | undefined, fallback: number) =>
  twips === undefined ? fallback : Math.round(Math.abs(twipsToPixels(twips)));
