import type { CSSProperties } from "react";
import type { DocumentLayout, LayoutPage } from "../../../layout/paginate/documentLayout";
import { getPageSize } from "../../../layout/paginate/pageGeometry";
import { remember } from "../../../model/remember";
import { sum } from "../../../model/sum";
import type { PagedEditorProps } from "./PagedEditorProps";
import { DEFAULT_PAGE_GAP } from "./PagedView";

const DEFAULT_PAGE_HEIGHT = 1056;
/** Pixels above the first page and below the last, taken together. */
const OUTER_SPACE = 48;
/** Pixels by which the pages make way for the sidebar. */
export const SIDEBAR_SHIFT = 120;

/** The place and scale of the page column. */
export function getViewportStyle(
  {
    sectionProperties,
    commentsSidebarOpen,
    zoom = 1,
    pageGap = DEFAULT_PAGE_GAP,
  }: PagedEditorProps,
  layout: DocumentLayout | null,
): CSSProperties {
  const pages = layout
    ? measurePages(layout.pages)
    : { count: 1, width: getPageSize(sectionProperties).w, height: DEFAULT_PAGE_HEIGHT };
  const width = pages.width + 2 * pageGap;
  const height = pages.height + (pages.count - 1) * pageGap + OUTER_SPACE;
  const transforms = [
    commentsSidebarOpen && `translateX(-${SIDEBAR_SHIFT}px)`,
    zoom !== 1 && `scale(${zoom})`,
  ];
  return {
    width,
    minHeight: height,
    transform: transforms.filter(Boolean).join(" "),
    // A scaled element still takes the room it had: this is what it needs more or less.
    marginInline: `max(50% - ${width / 2}px, ${((zoom - 1) * width) / 2}px)`,
    marginBottom: (zoom - 1) * height,
  };
}

/** Side by side and one below the other. A letter that moves nothing leaves the layout as it is. */
const measurePages = remember((pages: readonly LayoutPage[]) => ({
  count: pages.length,
  width: pages.reduce((widest, { size }) => Math.max(widest, size.w), 0),
  height: sum(pages.map(({ size }) => size.h)),
}));
