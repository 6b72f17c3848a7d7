import type { SectionProperties } from "../../model/section";
import { twipsToPixels } from "../../model/units";
import type { PageMargins, PageSize } from "./documentLayout";
import { DEFAULT_PAGE_SIZE } from "./layoutDocument";

const DEFAULT_MARGIN_PX = 96;
const DEFAULT_HEADER_DISTANCE_PX = 48;

export const getPageSize = (section?: SectionProperties | null): PageSize => ({
  w: toPixels(section?.pageWidth, DEFAULT_PAGE_SIZE.w),
  h: toPixels(section?.pageHeight, DEFAULT_PAGE_SIZE.h),
});

export const getMargins = (section?: SectionProperties | null): PageMargins => ({
  top: toPixels(section?.marginTop, DEFAULT_MARGIN_PX),
  right: toPixels(section?.marginRight, DEFAULT_MARGIN_PX),
  bottom: toPixels(section?.marginBottom, DEFAULT_MARGIN_PX),
  left: toPixels(section?.marginLeft, DEFAULT_MARGIN_PX),
  header: toPixels(section?.headerDistance, DEFAULT_HEADER_DISTANCE_PX),
  footer: toPixels(section?.footerDistance, DEFAULT_HEADER_DISTANCE_PX),
});

/**
 * Whole pixels; a length of 0 counts as none. The file format marks a margin that does not give way
 * to a high header with a minus sign.
 */
const toPixels = (twips: number | undefined, fallback: number) =>
  twips ? Math.round(Math.abs(twipsToPixels(twips))) : fallback;
