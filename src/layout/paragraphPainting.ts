/*
 * Turns the lines of a paragraph that stand on one page into a `div` with one child for each line.
 * Indents are split in two: the box that borders and shading need takes its share as margins of
 * the `div`, and each line gets what remains as margins of its own. The very first line also
 * carries the list marker. `renderLines` serves places without a fragment of their own: it makes
 * one up from a range of lines and goes the same way.
 */
import { resolveFontFamily } from "../editor/schema/fontMapping";
import type { ParagraphMeasure } from "./blockMeasure";
import type { ParagraphFragment } from "./documentLayout";
import type { FlowParagraphAttrs, ParagraphBlock } from "./flowBlock";
import { getLineIndents, type LineIndents } from "./lineIndents";
import { renderLine } from "./linePainting";
import {
  applyFragmentAttributes,
  createPaintedElement,
  PARAGRAPH_CLASS_NAMES,
  type RenderContext,
  setAttributes,
} from "./paintedPage";
import { applyParagraphBorders, type BorderNeighbours } from "./paragraphBorders";
import { ptToPx } from "./textMetrics";

export interface ParagraphRenderOptions extends BorderNeighbours {
  document?: Document;
}

/** Those lines of a paragraph that stand on one page, without the space before and behind them. */
export function renderParagraphFragment(
  fragment: ParagraphFragment,
  block: ParagraphBlock,
  measure: ParagraphMeasure,
  context: RenderContext,
  { document = globalThis.document, ...neighbours }: ParagraphRenderOptions = {},
): HTMLDivElement {
  const { attrs = {} } = block;
  const element = createPaintedElement(document, "div", PARAGRAPH_CLASS_NAMES.fragment, {
    position: "relative",
  });
  applyFragmentAttributes(element, fragment);
  setAttributes(element, { "data-style-id": attrs.styleId });

  const { style } = element;
  const { alignment, shading, defaultFontFamily } = attrs;
  // A justified paragraph is merely left-aligned in CSS; `renderLine` gets the real `alignment`,
  // along with the width to fill and whether the line is the last.
  if (alignment) style.textAlign = alignment === "justify" ? "left" : alignment;
  if (shading) style.backgroundColor = shading;
  if (defaultFontFamily) style.fontFamily = resolveFontFamily(defaultFontFamily).cssFallback;

  const indents = getLineIndents(attrs);
  const box = getBox(attrs, indents);
  if (box.left !== 0) style.marginLeft = `${box.left}px`;
  if (box.left + box.right !== 0) style.maxWidth = `${fragment.width - box.left - box.right}px`;
  if (attrs.borders) applyParagraphBorders(element, attrs.borders, neighbours, box);

  const paragraphEndsWithLineBreak = block.runs.at(-1)?.kind === "lineBreak";
  for (let index = fragment.fromLine; index < fragment.toLine; index++) {
    const line = measure.lines[index];
    if (!line) break;
    // A later part of the paragraph has no first line, so it gets neither the first indent nor the
    // marker.
    const isFirstLine = index === 0 && !fragment.continuesFromPrev;
    const { leftOffset = 0, rightOffset = 0 } = line;
    const left = leftOffset + (isFirstLine ? indents.first : indents.following);
    const right = rightOffset + indents.right;
    const markerWidth = isFirstLine ? indents.markerWidth : 0;

    // The marker takes up room within `availableWidth`, and the first indent is counted to the
    // text behind it. With `first` 18, a marker of 18 and `following` 36, `firstLineIndentPx` is
    // 0: the text lines up with the lines below.
    const painted = renderLine(block, line, alignment, document, {
      availableWidth: fragment.width - left - right,
      isLastLine: index === measure.lines.length - 1,
      paragraphEndsWithLineBreak,
      tabStops: attrs.tabs,
      leftIndentPx: indents.following,
      firstLineIndentPx: isFirstLine ? indents.first + markerWidth - indents.following : 0,
      context,
    });
    // Margins can be below 0: then the line begins outside its column.
    if (left !== box.left) painted.style.marginLeft = `${left - box.left}px`;
    // The box already holds its part of the indent on the `div`, so only the difference goes on
    // the line; the full indent would count twice.
    if (right !== box.right) painted.style.marginRight = `${right - box.right}px`;
    if (markerWidth > 0) painted.prepend(renderListMarker(attrs, markerWidth, document));
    element.append(painted);
  }
  return element;
}

/** How far borders and shading stand from the edges of the column: as far as the text. */
function getBox(
  { borders, shading }: FlowParagraphAttrs,
  { first, following, right }: LineIndents,
): { left: number; right: number } {
  // The smaller indent is taken so that a first line hanging out to the left stays inside the box.
  // With `first` 18 and `following` 36 the box starts at 18, and later lines get a margin of 18.
  // Without borders or shading the box is the full column.
  return borders || shading ? { left: Math.min(first, following), right } : { left: 0, right: 0 };
}

/** `width` reaches to where the text begins. */
function renderListMarker(
  { listMarker = "", defaultFontSize }: FlowParagraphAttrs,
  width: number,
  document: Document,
): HTMLSpanElement {
  // The fixed width makes the text begin at the same place however short the marker is. Both
  // alignments are set because they would otherwise be inherited from the line.
  const marker = createPaintedElement(document, "span", "layout-list-marker", {
    display: "inline-block",
    width: `${width}px`,
    textAlign: "left",
    textAlignLast: "left",
    boxSizing: "border-box",
  });
  if (defaultFontSize) marker.style.fontSize = `${ptToPx(defaultFontSize)}px`;
  marker.textContent = listMarker;
  return marker;
}

/** Lines of a paragraph in a cell, a header or a footer. */
export function renderLines(
  block: ParagraphBlock,
  measure: ParagraphMeasure,
  { from, to }: { from: number; to: number },
  width: number,
  context: RenderContext,
  document: Document,
): HTMLDivElement {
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
  if (from > 0) fragment.continuesFromPrev = true;
  if (to < measure.lines.length) fragment.continuesOnNext = true;
  // No neighbours are passed, so borders are drawn as for a paragraph standing alone.
  return renderParagraphFragment(fragment, block, measure, context, { document });
}
