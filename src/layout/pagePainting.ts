/*
 * Turns one laid-out page into DOM elements: a page box that holds a content area, a header box
 * and a footer box. `buildPageRenderArgs` picks what belongs to the page, and `renderPage` hands
 * the result as one shared `PageArea` to the painters of the three parts. Fragments carry page
 * coordinates, but the content area begins at the margins, so these are subtracted on the way.
 * Blocks and measures are found by the fragment's block id. `applyPageStyles` also serves alone,
 * for page shells that are still empty.
 */
import { resolveFontFamily } from "../editor/schema/fontMapping";
import { borderToStyle } from "../editor/schema/formattingToCss";
import type { LayoutPage, PageFragment, PageMargins } from "./documentLayout";
import {
  extractFloatingImagesFromParagraph,
  renderFloatingImagesLayers,
} from "./floatingImagePainting";
import { renderFootnoteArea } from "./footnotePainting";
import { renderFragment } from "./fragmentPlaceholder";
import { renderHeaderFooterContent } from "./headerFooterPainting";
import { renderImageFragment } from "./imagePainting";
import {
  type BlockLookup,
  createPaintedElement,
  type FootnoteRenderItem,
  PAGE_CLASS_NAMES,
  type RenderContext,
  type RenderPagesOptions,
  setAttributes,
} from "./paintedPage";
import { renderParagraphFragment } from "./paragraphPainting";
import { renderTableFragment } from "./tablePainting";
import { DEFAULT_FONT_FAMILY, DEFAULT_FONT_SIZE, ptToPx } from "./textMetrics";

/** Pixels from the page's edge to the header or footer. */
const DEFAULT_MARGIN_BOX_DISTANCE = 48;
/** Pixels that a header or footer has however narrow the margin is. */
const MIN_MARGIN_BOX_ROOM = 48;

export interface PageRenderOptions extends RenderPagesOptions {
  /** The notes of this page. */
  footnoteArea?: readonly FootnoteRenderItem[];
}

/**
 * Notes are looked up by `page.number`, not by the page's place in the list. The options are
 * copied, so adding the notes leaves the caller's object as it was.
 */
export function buildPageRenderArgs(
  page: LayoutPage,
  totalPages: number,
  options: RenderPagesOptions,
): { context: RenderContext; pageOptions: PageRenderOptions } {
  const { footnotesByPage, footnoteNumbers } = options;
  const footnotes = footnotesByPage?.get(page.number);
  return {
    context: { pageNumber: page.number, totalPages, section: "body", footnoteNumbers },
    pageOptions: footnotes?.length ? { ...options, footnoteArea: footnotes } : { ...options },
  };
}

/** The header and footer boxes are there even when they are empty. */
export function renderPage(
  page: LayoutPage,
  context: RenderContext,
  options: PageRenderOptions = {},
): HTMLDivElement {
  const { document = globalThis.document, pageClassName = PAGE_CLASS_NAMES.page } = options;
  const { size, margins } = page;
  const element = createPaintedElement(document, "div", pageClassName);
  setAttributes(element, { "data-page-number": page.number });
  applyPageStyles(element, size.w, size.h, options);

  // A page 816 wide with margins of 96 on both sides leaves 624.
  const contentWidth = size.w - margins.left - margins.right;
  const area = { page, context: { ...context, contentWidth }, contentWidth, options, document };
  // `repaintPage` pairs the old and new children by index, so the order and number of these three
  // must stay the same from one painting to the next.
  element.append(
    renderContent(area),
    renderMarginBox("header", area),
    renderMarginBox("footer", area),
  );
  return element;
}

/**
 * `populatePageShell` moves only the children of a painted page into its shell, so the shell's own
 * look comes from here.
 */
export function applyPageStyles(
  element: HTMLElement,
  width: number,
  height: number,
  { pageBackground = "#ffffff", showBorders, showShadow, pageBorders, theme }: RenderPagesOptions,
): void {
  // Properties are assigned in this order. The single sides stand behind the `border` shorthand,
  // which would reset them if it came later.
  Object.assign(element.style, {
    position: "relative",
    width: `${width}px`,
    height: `${height}px`,
    backgroundColor: pageBackground,
    overflow: "hidden",
    // The font and size in which text that names none is measured.
    fontFamily: resolveFontFamily(DEFAULT_FONT_FAMILY).cssFallback,
    fontSize: `${ptToPx(DEFAULT_FONT_SIZE)}px`,
    // As measured: only some runs are kerned.
    fontKerning: "none",
    color: "#000000",
    border: showBorders ? "1px solid #ccc" : "",
    boxShadow: showShadow ? "0 2px 8px rgba(0, 0, 0, 0.15)" : "",
    ...borderToStyle(pageBorders?.top, "Top", theme),
    ...borderToStyle(pageBorders?.bottom, "Bottom", theme),
    ...borderToStyle(pageBorders?.left, "Left", theme),
    ...borderToStyle(pageBorders?.right, "Right", theme),
  });
}

/** What the painters of a page's parts have in common. */
interface PageArea {
  page: LayoutPage;
  /**
   * Already holds `contentWidth`. Its section is that of the body, and the margin boxes replace it
   * in a copy.
   */
  context: RenderContext;
  contentWidth: number;
  options: PageRenderOptions;
  document: Document;
}

/**
 * Appends the layers of floating pictures first, then the fragments in page order, and the notes
 * last.
 */
function renderContent(area: PageArea): HTMLDivElement {
  const { page, contentWidth, options, document } = area;
  const { size, margins, fragments, footnoteReservedHeight = 0 } = page;
  const content = createPaintedElement(document, "div", PAGE_CLASS_NAMES.content);
  applyContentAreaStyles(content, page);

  const images = findFloatingImages(area);
  content.append(...renderFloatingImagesLayers(images, document));
  for (const [index, fragment] of fragments.entries()) {
    const painted = renderPageFragment(fragment, index, area);
    // Comes after the painter, so this place and size win over the same styles set there.
    applyFragmentStyles(painted, fragment, margins);
    content.append(painted);
  }
  if (options.footnoteArea?.length) {
    const footnotes = renderFootnoteArea(options.footnoteArea, contentWidth, document);
    // Counted from the top of the content area, hence without the top margin too. With a height of
    // 1056, margins of 96 and 100 reserved, the notes begin at 764 and the reserved space ends at
    // 864, where the bottom margin starts.
    const top = size.h - margins.bottom - margins.top - footnoteReservedHeight;
    Object.assign(footnotes.style, {
      position: "absolute",
      top: `${top}px`,
      left: "0",
      right: "0",
    });
    content.append(footnotes);
  }
  return content;
}

/**
 * The four offsets alone give the area its size, and being positioned makes it the origin for the
 * fragments within.
 */
export function applyContentAreaStyles(element: HTMLElement, { margins }: LayoutPage): void {
  Object.assign(element.style, {
    position: "absolute",
    top: `${margins.top}px`,
    left: `${margins.left}px`,
    right: `${margins.right}px`,
    bottom: `${margins.bottom}px`,
    overflow: "visible",
    // Keeps pictures behind the text before the page's background, and the text before the boxes of
    // header and footer: where the margins are narrow, those lie over its first and last line.
    isolation: "isolate",
    zIndex: "1",
  });
}

/**
 * A fragment at y 196 on a page with a top margin of 96 gets a top of 100px. One that begins
 * inside the margin gets a negative offset.
 */
export function applyFragmentStyles(
  element: HTMLElement,
  fragment: PageFragment,
  margins: Pick<PageMargins, "left" | "top">,
): void {
  Object.assign(element.style, {
    position: "absolute",
    left: `${fragment.x - margins.left}px`,
    top: `${fragment.y - margins.top}px`,
    width: `${fragment.width}px`,
    height: `${fragment.height}px`,
  });
}

/** Those that belong to the lines on this page. */
const findFloatingImages = ({ page, contentWidth, options }: PageArea) =>
  page.fragments.flatMap((fragment) => {
    const { block, measure } = options.blockLookup?.get(fragment.blockId) ?? {};
    if (fragment.kind !== "paragraph" || block?.kind !== "paragraph") return [];
    const lines = measure?.kind === "paragraph" ? measure.lines : [];
    // Without a measured line this is undefined, and the slice below then begins at the first run.
    const firstRun = lines[fragment.fromLine]?.fromRun;
    const lastRun = lines[fragment.toLine - 1]?.toRun ?? block.runs.length;
    const shown = { ...block, runs: block.runs.slice(firstRun, lastRun + 1) };
    const fragmentY = fragment.y - page.margins.top;
    return extractFloatingImagesFromParagraph(shown, fragmentY, contentWidth);
  });

/**
 * Undefined also when there is no such fragment, so callers may pass the neighbour of the first or
 * last one on a page.
 */
function findParagraph(fragment: PageFragment | undefined, blockLookup?: BlockLookup) {
  const block = fragment?.kind === "paragraph" && blockLookup?.get(fragment.blockId)?.block;
  return block && block.kind === "paragraph" ? block : undefined;
}

/** A placeholder where the block or its measure is not known or of another kind. */
function renderPageFragment(fragment: PageFragment, index: number, area: PageArea): HTMLElement {
  const { page, context, options, document } = area;
  const { block, measure } = options.blockLookup?.get(fragment.blockId) ?? {};

  if (
    fragment.kind === "paragraph" &&
    block?.kind === "paragraph" &&
    measure?.kind === "paragraph"
  ) {
    // Neighbours count only on the same page, so the last fragment has no `spaceToNext`. With y
    // 100, height 40 and the next at 150 it is 10.
    const next = page.fragments[index + 1];
    return renderParagraphFragment(fragment, block, measure, context, {
      document,
      prevBorders: findParagraph(page.fragments[index - 1], options.blockLookup)?.attrs?.borders,
      nextBorders: findParagraph(next, options.blockLookup)?.attrs?.borders,
      spaceToNext: next && next.y - fragment.y - fragment.height,
    });
  }
  if (fragment.kind === "table" && block?.kind === "table" && measure?.kind === "table") {
    return renderTableFragment(fragment, block, measure, context, { document });
  }
  // Unlike paragraphs and tables, a picture needs no measure.
  if (fragment.kind === "image" && block?.kind === "image") {
    return renderImageFragment(fragment, block, { document });
  }
  return renderFragment(fragment, { document });
}

/** The header or footer, whole when the margin has grown for it and cut to the margin otherwise. */
function renderMarginBox(section: "header" | "footer", area: PageArea): HTMLDivElement {
  const { page, contentWidth, options, document } = area;
  const { margins } = page;
  const isHeader = section === "header";
  const content = isHeader ? options.headerContent : options.footerContent;
  // A distance of 0 counts as given; only a missing one falls through to the margins and then to
  // the default.
  const distance =
    (isHeader ? options.headerDistance : options.footerDistance) ??
    margins[section] ??
    DEFAULT_MARGIN_BOX_DISTANCE;
  // A top margin of 144 with a distance of 48 leaves 96. A margin of 60 would leave 12, which is
  // raised to 48.
  const room = Math.max((isHeader ? margins.top : margins.bottom) - distance, MIN_MARGIN_BOX_ROOM);

  // The footer hangs on the bottom edge, so it grows upwards, while the header grows downwards.
  const box = createPaintedElement(document, "div", PAGE_CLASS_NAMES[section], {
    position: "absolute",
    [isHeader ? "top" : "bottom"]: `${distance}px`,
    left: `${margins.left}px`,
    right: `${margins.right}px`,
    width: `${contentWidth}px`,
    minHeight: "24px",
  });
  // Content 60 high in a room of 48 gets no limit and shows whole; at 40 the box is held to 48.
  if (!content || content.height <= room) {
    box.style.maxHeight = `${room}px`;
    box.style.overflow = "hidden";
  }
  if (content?.blocks.length) {
    // A copy, because the fragments of the body are painted with the same context object.
    const context = { ...area.context, section };
    box.append(renderHeaderFooterContent(content, context, { document }));
  }
  return box;
}
