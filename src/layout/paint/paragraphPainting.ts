/*
 * Turns measured lines of a paragraph into DOM. Each line becomes a `PagePart`: a list of what its
 * look depends on, and a function that paints it when no line already shown has the same list.
 * `renderParagraphFragment` dresses an empty element, and `paintWhole` decides whether that one or
 * `stale` is returned; `renderLines` goes the same way with a fragment made up for it. Whatever
 * the painting of a line comes to depend on must also go into its `source`, or an outdated line
 * stays on the page.
 */
import { resolveFontFamily } from "../../editor/schema/marks/fontMapping";
import { ptToPx } from "../../model/units";
import { isBlockImageRun } from "../flow/floatingZones";
import type { FlowParagraphAttrs, FlowRun, ParagraphBlock } from "../flow/flowBlock";
import { moveText } from "../flow/movePositions";
import { applyParagraphBorders, type BorderNeighbours } from "../flow/paragraphBorders";
import type { RenderContext } from "../flow/renderContext";
import type { MeasuredLine, ParagraphMeasure } from "../measure/blockMeasure";
import { getLineIndents, getMarkerFont, type LineIndents } from "../measure/lineIndents";
import type { ParagraphFragment } from "../paginate/documentLayout";
import { getRunsOnLine, getTextStart, renderLine } from "./linePainting";
import {
  applyFragmentAttributes,
  createPaintedElement,
  PARAGRAPH_CLASS_NAMES,
  setAttributes,
} from "./paintedPage";
import { type PagePart, paintWhole } from "./paintParts";

export interface ParagraphRenderOptions extends BorderNeighbours {
  document?: Document;
  /** A painted fragment that is not needed any more: its lines are used again where they look alike. */
  stale?: HTMLElement;
  /** Puts it to its place on a page. */
  place?: (element: HTMLElement) => void;
}

/** Those lines of a paragraph that stand on one page, without the space before and behind them. */
export function renderParagraphFragment(
  fragment: ParagraphFragment,
  block: ParagraphBlock,
  measure: ParagraphMeasure,
  context: RenderContext,
  { document = globalThis.document, stale, place, ...neighbours }: ParagraphRenderOptions = {},
): HTMLElement {
  const { attrs = {} } = block;
  const element = createPaintedElement(document, "div", PARAGRAPH_CLASS_NAMES.fragment, {
    position: "relative",
  });
  // Like all that is set on this element, it comes before `paintWhole`: if `stale` takes its
  // place, this element is dropped, and what is written to it later is lost.
  place?.(element);
  applyFragmentAttributes(element, fragment);
  setAttributes(element, { "data-style-id": attrs.styleId });

  const { style } = element;
  const { alignment, shading, defaultFontFamily } = attrs;
  // The true alignment goes to `renderLine`, line by line.
  if (alignment) style.textAlign = alignment === "justify" ? "left" : alignment;
  if (shading) style.backgroundColor = shading;
  if (defaultFontFamily) style.fontFamily = resolveFontFamily(defaultFontFamily).cssFallback;

  const indents = getLineIndents(attrs);
  const box = getBox(attrs, indents);
  if (box.left !== 0) style.marginLeft = `${box.left}px`;
  // A width of 200 with 20 on the left and 10 on the right gives 170px. Sides of -10 and 10 cancel
  // out and need no limit.
  if (box.left + box.right !== 0) style.maxWidth = `${fragment.width - box.left - box.right}px`;
  if (attrs.borders) applyParagraphBorders(element, attrs.borders, neighbours, box);

  const paragraph = { block, measure, width: fragment.width, indents, box, context, document };
  const { fromLine, toLine } = fragment;
  // Searched in the whole paragraph, not in the fragment: on a later page no line matches, so
  // first indent and marker are not repeated. Pictures ahead of the text are passed over.
  const firstLine = measure.lines.find((line) => !isPictureLine(block, line));
  const lines = measure.lines
    .slice(fromLine, toLine)
    .map((line) => createLine(paragraph, line, line === firstLine));
  return paintWhole(element, lines, stale);
}

/** Whether the line holds nothing but a picture that stands between the lines of text. */
function isPictureLine({ runs }: ParagraphBlock, { toRun }: MeasuredLine): boolean {
  // `toRun` is the last run of the line, not the one behind it.
  const last = runs[toRun];
  return last?.kind === "image" && isBlockImageRun(last);
}

interface PaintedParagraph {
  block: ParagraphBlock;
  measure: ParagraphMeasure;
  /** Of the column. */
  width: number;
  indents: LineIndents;
  box: { left: number; right: number };
  context: RenderContext;
  document: Document;
}

/** Most lines only move when a letter is typed: those are not painted again. */
function createLine(
  { block, measure, width, indents, box, context, document }: PaintedParagraph,
  line: MeasuredLine,
  isFirstLine: boolean,
): PagePart {
  const { attrs = {}, runs } = block;
  const { alignment } = attrs;
  const { leftOffset = 0, rightOffset = 0, lineHeight, spaceAbove, spaceBelow } = line;
  const left = leftOffset + (isFirstLine ? indents.first : indents.following);
  const right = rightOffset + indents.right;
  const markerWidth = isFirstLine ? indents.markerWidth : 0;
  // The last of the paragraph, not of the page: the line before a page break does not count, and
  // does not carry the revision of the paragraph's end.
  const isLastLine = line === measure.lines.at(-1);
  const endRevisionId = isLastLine ? attrs.endRevisionId : undefined;
  // All these values go into `source`, `tabStops` by identity. In a list with a first indent of
  // 18, a marker of 18 and a following indent of 36, `firstLineIndentPx` is 18 + 18 - 36 = 0: the
  // text begins where the following lines do.
  const place = {
    availableWidth: width - left - right,
    isLastLine,
    paragraphEndsWithLineBreak: runs.at(-1)?.kind === "lineBreak",
    tabStops: attrs.tabs,
    tabInterval: attrs.tabInterval,
    leftIndentPx: indents.following,
    columnWidth: width,
    firstLineIndentPx: isFirstLine ? indents.first + markerWidth - indents.following : 0,
  };
  const painted = getRunsOnLine(block, line, context);
  // Positions are compared relative to this. A run from 105 to 110 in a line that begins at 100
  // counts as 5 and 10, and still does when a letter typed further up shifts them all by one.
  const start = getTextStart(painted);
  return {
    source: [
      ...painted.flatMap((run) => describeRun(run, start)),
      ...Object.values(place),
      lineHeight,
      spaceAbove,
      spaceBelow,
      left,
      right,
      box.left,
      box.right,
      alignment,
      markerWidth,
      attrs.listMarker,
      endRevisionId,
      ...(markerWidth > 0 ? Object.values(getMarkerFont(attrs)) : []),
      context.pageNumber,
      context.totalPages,
    ],
    // The margin that the fragment has already is taken off: in a box that begins at 18, a line at
    // 36 gets 18px and a line at 18 gets none.
    paint() {
      const element = renderLine(block, line, alignment, document, { ...place, context });
      // Margins can be below 0: then the line begins outside its column.
      if (left !== box.left) element.style.marginLeft = `${left - box.left}px`;
      if (right !== box.right) element.style.marginRight = `${right - box.right}px`;
      setAttributes(element, { "data-revision-id": endRevisionId });
      if (markerWidth > 0) element.prepend(renderListMarker(attrs, markerWidth, document));
      return element;
    },
    // Called for kept lines too: they look the same, but their positions may have moved.
    update: (element) => moveText(element, start),
  };
}

/** How it looks, and where it stands in a line that begins at `lineStart`. */
const describeRun = ({ pmStart = 0, pmEnd = 0, ...look }: FlowRun, lineStart = 0): unknown[] => [
  pmStart - lineStart,
  pmEnd - lineStart,
  ...Object.entries(look).flat(),
];

/** How far borders and shading stand from the edges of the column: as far as the text. */
function getBox(
  { borders, shading }: FlowParagraphAttrs,
  { first, following, right }: LineIndents,
): { left: number; right: number } {
  // The outer one of the two indents, so that a hanging first line stays within the border: 18 and
  // 36 give 18.
  return borders || shading ? { left: Math.min(first, following), right } : { left: 0, right: 0 };
}

/** `width` reaches to where the text begins. */
function renderListMarker(
  attrs: FlowParagraphAttrs,
  width: number,
  document: Document,
): HTMLSpanElement {
  const { fontSize, bold, italic } = getMarkerFont(attrs);
  // `width` has no effect on a plain inline element. Both alignments are inherited, so they are
  // set here against those of the line.
  const marker = createPaintedElement(document, "span", "layout-list-marker", {
    display: "inline-block",
    width: `${width}px`,
    textAlign: "left",
    textAlignLast: "left",
    boxSizing: "border-box",
  });
  if (fontSize) marker.style.fontSize = `${ptToPx(fontSize)}px`;
  if (bold) marker.style.fontWeight = "bold";
  if (italic) marker.style.fontStyle = "italic";
  marker.textContent = attrs.listMarker ?? "";
  return marker;
}

/** Lines of a paragraph in a cell, a header or a footer. */
export function renderLines(
  block: ParagraphBlock,
  measure: ParagraphMeasure,
  { from, to }: { from: number; to: number },
  width: number,
  context: RenderContext,
  options: Pick<ParagraphRenderOptions, "document" | "stale">,
): HTMLElement {
  // `renderParagraphFragment` does not read `x`, `y` or `height`. The positions are those of the
  // whole block, even if only some of its lines are shown.
  const fragment: ParagraphFragment = {
    kind: "paragraph",
    blockId: block.id,
    x: 0,
    y: 0,
    width,
    height: measure.totalHeight,
    pmStart: block.pmStart,
    pmEnd: block.pmEnd,
    fromLine: from,
    toLine: to,
  };
  // `to` is the line behind the last. Of five lines, 2 to 5 continue from before but not onwards.
  if (from > 0) fragment.continuesFromPrev = true;
  if (to < measure.lines.length) fragment.continuesOnNext = true;
  return renderParagraphFragment(fragment, block, measure, context, options);
}
