import { PAGE_CLASS_NAMES } from "../../layout/paint/paintedPage";
import {
  createDefaultPagewrightConfig,
  type PagewrightConfig,
  type PagewrightPageChrome,
  type PagewrightTextMetrics,
} from "./pagewrightRecords";

/** The element of the editing view, null while there is none. */
type Root = HTMLElement | null;

/** The configuration with the size and margins that the painted pages have now. */
export const applyRenderedPagewrightPageChrome = (
  config: PagewrightConfig,
  root: Root,
): PagewrightConfig => {
  const chrome = collectRenderedPagewrightPageChrome(root);
  return chrome ? { ...config, ...chrome } : config;
};

/** The usual text on the pages that are painted now. */
export const createRenderedPagewrightConfig = (root: Root): PagewrightConfig =>
  applyRenderedPagewrightPageChrome(createDefaultPagewrightConfig(), root);

/** What stays of a configuration between two layouts: the page is measured anew each time. */
export const stripRenderedPageChromeFromPagewrightConfig = ({
  charWidthPx,
  lineHeightPx,
  paragraphSpacingPx,
}: PagewrightTextMetrics): PagewrightConfig => ({
  ...createDefaultPagewrightConfig(),
  charWidthPx,
  lineHeightPx,
  paragraphSpacingPx,
});

const PAGE = "[data-page-number]";
const CONTENT = `.${PAGE_CLASS_NAMES.content}`;

/** The first painted page as it stands on the screen; null while there is none. */
export function collectRenderedPagewrightPageChrome(root: Root): PagewrightPageChrome | null {
  if (!root) return null;
  const page = root.closest(PAGE) ?? findPage(root) ?? findPage(root.ownerDocument);
  const pageBox = page && visibleBox(page);
  if (!pageBox) return null;
  const size = { pageWidthPx: pageBox.width, pageHeightPx: pageBox.height };

  const content = page.querySelector(CONTENT);
  const contentBox = content && visibleBox(content);
  if (contentBox) {
    const margins = {
      top: Math.max(0, contentBox.top - pageBox.top),
      right: Math.max(0, pageBox.right - contentBox.right),
      bottom: Math.max(0, pageBox.bottom - contentBox.bottom),
      left: Math.max(0, contentBox.left - pageBox.left),
    };
    return { ...size, margins };
  }

  const style = getComputedStyle(page);
  const top = parseCssPixels(style.paddingTop);
  const right = parseCssPixels(style.paddingRight);
  const bottom = parseCssPixels(style.paddingBottom);
  const left = parseCssPixels(style.paddingLeft);
  if (top === null || right === null || bottom === null || left === null) return null;
  return { ...size, margins: { top, right, bottom, left } };
}

/** Pages far from the view are empty and show no margins, so one with content is preferred. */
const findPage = (place: ParentNode) =>
  place.querySelector(`${PAGE}:has(${CONTENT})`) ?? place.querySelector(PAGE);

function visibleBox(element: Element): DOMRect | null {
  const box = element.getBoundingClientRect();
  return [box.width, box.height].every((side) => Number.isFinite(side) && side > 0) ? box : null;
}

function parseCssPixels(length: string): number | null {
  const pixels = Number.parseFloat(length);
  return Number.isFinite(pixels) && pixels >= 0 ? pixels : null;
}
