/*
 * Builds the element of a page and brings an existing one up to date. A page is described as a
 * tree of parts: a content area with floating pictures, fragments and notes, and a box each for
 * header and footer. A part lists in its source the values its look depends on, paints an element,
 * and may update one that stays; paintParts works through these lists. Positions are kept out of
 * the source where they can simply be written again, so that text that merely moves need not be
 * painted anew. The options and the page's numbers reach the painters through one shared area.
 */
import { resolveFontFamily } from "../../editor/schema/marks/fontMapping";
import { borderToStyle } from "../../editor/schema/marks/formattingToCss";
import { remember } from "../../model/remember";
import { ptToPx } from "../../model/units";
import type { FlowBlock } from "../flow/flowBlock";
import { DEFAULT_FONT_SIZE } from "../flow/flowBlock";
import { moveText, showPiece } from "../flow/movePositions";
import type { BorderNeighbours } from "../flow/paragraphBorders";
import type { RenderContext } from "../flow/renderContext";
import { describeNumbers } from "../flow/renderContext";
import type { BlockMeasure, MeasuredLine } from "../measure/blockMeasure";
import { fitHeaderFooter } from "../measure/headerFooterContent";
import { DEFAULT_FONT_FAMILY } from "../measure/textMetrics";
import type { LayoutPage, PageFragment, PageMargins } from "../paginate/documentLayout";
import type { FootnoteRenderItem } from "../paginate/footnotes";
import { printNumber } from "../paginate/pageNumbers";
import { getTextBox } from "../paginate/pageSections";
import { extractFloatingImagesFromParagraph, listFloatingLayers } from "./floatingImagePainting";
import { renderFootnoteArea } from "./footnotePainting";
import { renderFragment } from "./fragmentPlaceholder";
import { renderHeaderFooterContent } from "./headerFooterPainting";
import { renderImageFragment } from "./imagePainting";
import { getTextStart, sliceRunsForLine } from "./linePainting";
import {
  applyPmPositions,
  type BlockLookup,
  createPaintedElement,
  PAGE_CLASS_NAMES,
  type RenderPagesOptions,
  setAttributes,
} from "./paintedPage";
import { type PagePart, paintParts } from "./paintParts";
import { type ParagraphRenderOptions, renderParagraphFragment } from "./paragraphPainting";
import { renderTableFragment } from "./tablePainting";

/** Pixels from the page's edge to the header or footer. */
const DEFAULT_MARGIN_BOX_DISTANCE = 48;

/**
 * buildPageRenderArgs picks the notes of one page out of footnotesByPage. A page without notes has
 * no footnoteArea, and then no part is made for them.
 */
export interface PageRenderOptions extends RenderPagesOptions {
  /** The notes of this page. */
  footnoteArea?: readonly FootnoteRenderItem[];
}

export function buildPageRenderArgs(
  page: LayoutPage,
  totalPages: number,
  options: RenderPagesOptions,
): { context: RenderContext; pageOptions: PageRenderOptions } {
  const { footnotesByPage, footnoteNumbers, numberedPages = [] } = options;
  // Notes are looked up by the page's place in the document, while fields show the number that
  // printNumber gives, which may be another one.
  const footnotes = footnotesByPage?.get(page.number);
  const pageNumber = printNumber(numberedPages, page.number);
  return {
    context: { pageNumber, totalPages, section: "body", footnoteNumbers },
    pageOptions: footnotes?.length ? { ...options, footnoteArea: footnotes } : { ...options },
  };
}

export function renderPage(
  page: LayoutPage,
  context: RenderContext,
  options: PageRenderOptions = {},
): HTMLDivElement {
  // Creating and filling are separate steps, so a page can be created once and filled again with
  // renderPageParts when its content changes.
  const element = createPage(page, options);
  renderPageParts(element, page, context, options);
  return element;
}

/** An empty page. */
export function createPage(
  { number, size }: LayoutPage,
  options: RenderPagesOptions,
): HTMLDivElement {
  const { document = globalThis.document, pageClassName = PAGE_CLASS_NAMES.page } = options;
  const element = createPaintedElement(document, "div", pageClassName);
  // The page's place in the document, not its printed number. updatePositionOf finds the page
  // around an element by this attribute.
  setAttributes(element, { "data-page-number": number });
  applyPageStyles(element, size.w, size.h, options);
  return element;
}

/**
 * Fills a page, or changes what it shows already. The header and footer boxes are there even when
 * they are empty.
 */
export function renderPageParts(
  element: Element,
  page: LayoutPage,
  context: RenderContext,
  options: PageRenderOptions,
): void {
  const { document = globalThis.document } = options;
  const { size, margins } = page;
  const contentWidth = size.w - margins.left - margins.right;
  // Shared by the painters of this one pass. The width of the text is added to the context too,
  // for painters that get the context alone.
  const area: PageArea = {
    page,
    context: { ...context, contentWidth },
    numbers: describeNumbers(context),
    contentWidth,
    options,
    document,
  };
  // The source names the margins but no fragments: a change of text keeps this box and goes on to
  // the parts within it.
  const content: PagePart = {
    source: [PAGE_CLASS_NAMES.content, margins.top, margins.left, margins.right, margins.bottom],
    paint() {
      // Left empty here. What stands in it comes from update, which therefore has to run for a new
      // box as well as for one that stays.
      const painted = createPaintedElement(document, "div", PAGE_CLASS_NAMES.content);
      applyContentAreaStyles(painted, page);
      return painted;
    },
    update: (painted) => paintParts(painted, listContent(area)),
  };
  // The content area comes first in the page, and readers may count on that order, as the tests
  // do. It also stands before the boxes in the tree, so its z-index is what lifts it over them.
  paintParts(element, [content, createMarginBox("header", area), createMarginBox("footer", area)]);
}

export function applyPageStyles(
  element: HTMLElement,
  width: number,
  height: number,
  { pageBackground = "#ffffff", showBorders, showShadow, pageBorders, theme }: RenderPagesOptions,
): void {
  // The styles are written in this order. The border for all sides must come before those of
  // single sides, as it would otherwise wipe them out.
  Object.assign(element.style, {
    position: "relative",
    width: `${width}px`,
    height: `${height}px`,
    backgroundColor: pageBackground,
    // Not "hidden": the browser would scroll it to a letter beyond its edge.
    overflow: "clip",
    // The font and size in which text that names none is measured.
    fontFamily: resolveFontFamily(DEFAULT_FONT_FAMILY).cssFallback,
    fontSize: `${ptToPx(DEFAULT_FONT_SIZE)}px`,
    // As measured: only some runs are kerned.
    fontKerning: "none",
    // Pictures of the pages stand in buttons, whose text is centred.
    textAlign: "left",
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
   * Made for the body; createMarginBox puts its own section into a copy.
   */
  context: RenderContext;
  /** What the context lets the page show. */
  numbers: string;
  contentWidth: number;
  options: PageRenderOptions;
  document: Document;
}

/**
 * Floating layers come before the text and notes after it. The index of a fragment goes along
 * because its borders depend on the fragments next to it on the page.
 */
function listContent(area: PageArea): PagePart[] {
  const { page, options, document } = area;
  return [
    ...listFloatingLayers(findFloatingImages(area), document),
    ...page.fragments.map((fragment, index) => createFragmentPart(fragment, index, area)),
    ...(options.footnoteArea?.length ? [createNotes(options.footnoteArea, area)] : []),
  ];
}

function createNotes(notes: readonly FootnoteRenderItem[], area: PageArea): PagePart {
  const { page, contentWidth, document } = area;
  const { size, margins, footnoteReservedHeight = 0 } = page;
  // Counted from the top of the content area, hence without both margins. On a page 600 high with
  // margins of 50 and 80 reserved, the notes start at 600 - 50 - 50 - 80 = 420. With nothing
  // reserved they start at the lower edge of the area.
  const top = size.h - margins.bottom - margins.top - footnoteReservedHeight;
  return {
    source: [contentWidth, top, ...describeNotes(notes)],
    paint() {
      const element = renderFootnoteArea(notes, contentWidth, document);
      Object.assign(element.style, {
        position: "absolute",
        top: `${top}px`,
        left: "0",
        right: "0",
      });
      return element;
    },
  };
}

/** All that the look of notes depends on. */
export const describeNotes = (notes: readonly FootnoteRenderItem[] = []) =>
  notes.flatMap(({ displayNumber, text, content }) => [displayNumber, text, content?.blocks]);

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

export function applyFragmentStyles(
  element: HTMLElement,
  fragment: PageFragment,
  margins: Pick<PageMargins, "left" | "top">,
): void {
  // A fragment's x and y count from the page's edge, but its element stands in the content area,
  // so the margins are taken off: y 50 with a top margin of 50 becomes 0.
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
    // The runs are cut to those of the lines shown here, the last one included, so that a
    // paragraph over two pages does not show a picture on both. Without a measure the cut takes
    // all runs.
    const firstRun = lines[fragment.fromLine]?.fromRun;
    const lastRun = lines[fragment.toLine - 1]?.toRun ?? block.runs.length;
    const shown = { ...block, runs: block.runs.slice(firstRun, lastRun + 1) };
    const fragmentY = fragment.y - page.margins.top;
    const text = getTextBox({ pageSize: page.size, margins: page.margins });
    return extractFloatingImagesFromParagraph(shown, fragmentY, contentWidth, text);
  });

function createFragmentPart(fragment: PageFragment, index: number, area: PageArea): PagePart {
  const { page, numbers, options } = area;
  const { block, measure } = options.blockLookup?.get(fragment.blockId) ?? {};
  const neighbours = findBorderNeighbours(page, index, options.blockLookup);
  // The first five are taken out so that look holds neither place nor positions: a fragment that
  // moves down keeps its source, and update writes the new place. The text bounds are set to
  // undefined below, which JSON leaves out, for the same reason.
  const { x, y, blockId, pmStart, pmEnd, ...look } = fragment;
  const part = findPartOfText(fragment, block, measure);
  const place = (element: HTMLElement) => applyFragmentStyles(element, fragment, page.margins);
  // The page's numbers belong to the source only of a block that can show them. When the page
  // count grows from 9 to 10, a plain paragraph thus keeps its source. Without a known block the
  // fragment itself stands in for it.
  return {
    source: [
      ...(part?.source ?? [block ?? fragment, measure]),
      JSON.stringify({ ...look, textStart: undefined, textEnd: undefined }),
      block && showsNumbers(block) ? numbers : "",
      neighbours?.prevBorders,
      neighbours?.nextBorders,
      neighbours?.spaceToNext,
    ],
    paint: (stale) =>
      renderPageFragment(fragment, block, measure, area, { ...neighbours, stale, place }),
    // The place is written whether or not the look has changed. The rest after the return concerns
    // part of a paragraph: its source leaves out the positions, so they are written again here,
    // and its text is moved to where its first line now starts.
    update(element) {
      place(element);
      showPiece(element, block ?? fragment);
      if (!part) return;
      applyPmPositions(element, pmStart, pmEnd);
      moveText(element, part.start);
    },
  };
}

/**
 * What a page shows of a paragraph that goes over several. A letter on one of them changes nothing on the
 * others, where the text only moves.
 */
function findPartOfText(
  fragment: PageFragment,
  block: FlowBlock | undefined,
  measure: BlockMeasure | undefined,
) {
  // Undefined also for a whole paragraph, whose source is then the block and its measure. Of five
  // lines, 0 to 5 is the whole and 0 to 3 a part.
  if (
    fragment.kind !== "paragraph" ||
    block?.kind !== "paragraph" ||
    measure?.kind !== "paragraph" ||
    (fragment.fromLine === 0 && fragment.toLine === measure.lines.length)
  ) {
    return undefined;
  }
  const lines = measure.lines.slice(fragment.fromLine, fragment.toLine);
  // toRun names the last run of a line, and slice stops before its end, hence the 1 added. A run
  // broken between two pages is listed on both.
  const runs = block.runs.slice(lines[0]?.fromRun, (lines.at(-1)?.toRun ?? 0) + 1);
  const getStart = (line: MeasuredLine) => getTextStart(sliceRunsForLine(block, line));
  // A line may have no start of its own, so the first that has one is taken. If none has, start is
  // undefined.
  const first = lines.find((line) => getStart(line) !== undefined);
  return { source: [block.attrs, ...lines, ...runs], start: first && getStart(first) };
}

/** Whether the block can show a page number, the page count or the number of a note. */
const showsNumbers = remember(
  (block: FlowBlock) =>
    block.kind === "table" ||
    (block.kind === "paragraph" &&
      block.runs.some(
        (run) => run.kind === "field" || (run.kind === "text" && run.footnoteRefId !== undefined),
      )),
);

/** Undefined for a paragraph without borders. */
function findBorderNeighbours(
  { fragments }: LayoutPage,
  index: number,
  blockLookup: BlockLookup | undefined,
): BorderNeighbours | undefined {
  const findBorders = (fragment: PageFragment | undefined) => {
    // False for a fragment of another kind and undefined for an unknown block; both end as no
    // borders.
    const block = fragment?.kind === "paragraph" && blockLookup?.get(fragment.blockId)?.block;
    return block && block.kind === "paragraph" ? block.attrs?.borders : undefined;
  };
  const fragment = fragments[index];
  const next = fragments[index + 1];
  // A paragraph without borders does not depend on its neighbours, so a change of theirs leaves
  // its source alone.
  if (!fragment || !findBorders(fragment)) return undefined;
  // Neighbours are sought on this page alone, so a box is closed at the page's end. The space is
  // what lies between the two: a fragment at 50 with a height of 20 and the next at 80 give 80 -
  // 50 - 20 = 10. It is undefined for the last one.
  return {
    prevBorders: findBorders(fragments[index - 1]),
    nextBorders: findBorders(next),
    spaceToNext: next && next.y - fragment.y - fragment.height,
  };
}

/** A placeholder where the block or its measure is not known or of another kind. */
function renderPageFragment(
  fragment: PageFragment,
  block: FlowBlock | undefined,
  measure: BlockMeasure | undefined,
  { context, document }: PageArea,
  options: ParagraphRenderOptions,
): HTMLElement {
  // All three kinds are compared, since the lookup goes by id and could hold something else; this
  // also narrows the types for the painter.
  if (
    fragment.kind === "paragraph" &&
    block?.kind === "paragraph" &&
    measure?.kind === "paragraph"
  ) {
    return renderParagraphFragment(fragment, block, measure, context, { document, ...options });
  }
  if (fragment.kind === "table" && block?.kind === "table" && measure?.kind === "table") {
    // Tables get neither the neighbours nor place, which are for paragraphs. Their place comes
    // from the part's update.
    return renderTableFragment(fragment, block, measure, context, {
      document,
      stale: options.stale,
    });
  }
  // No measure is asked for: the block and the fragment are enough to paint a picture.
  if (fragment.kind === "image" && block?.kind === "image") {
    return renderImageFragment(fragment, block, { document });
  }
  return renderFragment(fragment, { document });
}

/** The header or footer. What is placed freely in it, such as a logo, may stand outside. */
function createMarginBox(section: "header" | "footer", area: PageArea): PagePart {
  const { page, contentWidth, options, document, numbers } = area;
  const { margins } = page;
  const isHeader = section === "header";
  const running = isHeader ? options.headerContent : options.footerContent;
  // Fitted to the width of this page's text, as pages may differ in it. Without content the box is
  // painted empty.
  const content = running && fitHeaderFooter(running, contentWidth);
  const distance =
    (isHeader ? options.headerDistance : options.footerDistance) ??
    margins[section] ??
    DEFAULT_MARGIN_BOX_DISTANCE;
  // What the margin leaves beyond the distance: with a margin of 50 and a distance of 20, it is
  // 30. This is the height up to which the content does not reach into the text.
  const room = (isHeader ? margins.top : margins.bottom) - distance;
  const { left, right } = margins;
  return {
    source: [
      section,
      content?.blocks,
      content?.height,
      distance,
      room,
      left,
      right,
      contentWidth,
      numbers,
    ],
    paint() {
      const box = createPaintedElement(document, "div", PAGE_CLASS_NAMES[section], {
        position: "absolute",
        [isHeader ? "top" : "bottom"]: `${distance}px`,
        left: `${left}px`,
        right: `${right}px`,
        width: `${contentWidth}px`,
        minHeight: "24px",
        // What is lower than the box stands at its outer edge.
        ...(isHeader ? {} : { display: "grid", alignContent: "safe end" }),
      });
      // The margin has grown for it, unless it would have left no room for the text.
      if (content && content.height > room + 1) {
        // Reached when the content is more than one pixel higher than the room, so a fraction from
        // rounding cuts nothing off. With a room of 30, content of 31 is shown whole and content
        // of 32 is cut to 30.
        box.style.maxHeight = `${room}px`;
        box.style.overflow = "hidden";
      }
      if (content?.blocks.length) {
        const context = { ...area.context, section };
        // The corner of the content on the page, counted from the page's top. A footer stands on
        // its lower edge: on a page 600 high, with a distance of 20 and a content height of 18, it
        // starts at 562.
        const top = isHeader ? distance : page.size.h - distance - content.height;
        box.append(
          renderHeaderFooterContent(content, context, { document, corner: { left, top } }),
        );
      }
      return box;
    },
  };
}
