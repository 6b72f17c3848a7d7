import { resolveFontFamily } from "../editor/schema/fontMapping";
import type { ParagraphMeasure } from "./blockMeasure";
import type { ParagraphFragment } from "./documentLayout";
import type { FlowParagraphAttrs, ParagraphBlock } from "./flowBlock";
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

/** Pixels, for a list paragraph without a hanging indent. */
const DEFAULT_MARKER_WIDTH = 24;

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
  if (alignment) style.textAlign = alignment === "justify" ? "left" : alignment;
  if (shading) style.backgroundColor = shading;
  if (defaultFontFamily) style.fontFamily = resolveFontFamily(defaultFontFamily).cssFallback;
  if (attrs.borders) applyParagraphBorders(element, attrs.borders, neighbours);

  const indents = indentLines(attrs, fragment.width);
  const paragraphEndsWithLineBreak = block.runs.at(-1)?.kind === "lineBreak";
  for (let index = fragment.fromLine; index < fragment.toLine; index++) {
    const line = measure.lines[index];
    if (!line) break;
    const isFirstLine = index === 0 && !fragment.continuesFromPrev;
    const { paddingLeft, textIndent, width } = isFirstLine ? indents.first : indents.following;
    const { leftOffset = 0, rightOffset = 0 } = line;

    const painted = renderLine(block, line, alignment, document, {
      availableWidth: width - leftOffset - rightOffset,
      isLastLine: index === measure.lines.length - 1,
      paragraphEndsWithLineBreak,
      tabStops: attrs.tabs,
      leftIndentPx: indents.left,
      firstLineIndentPx: textIndent,
      context,
    });
    if (leftOffset > 0) painted.style.marginLeft = `${leftOffset}px`;
    if (rightOffset > 0) painted.style.marginRight = `${rightOffset}px`;
    if (paddingLeft > 0) painted.style.paddingLeft = `${paddingLeft}px`;
    if (indents.right > 0) painted.style.paddingRight = `${indents.right}px`;
    if (textIndent !== 0) painted.style.textIndent = `${textIndent}px`;
    if (isFirstLine && attrs.listMarker) painted.prepend(renderListMarker(attrs, document));
    element.append(painted);
  }
  return element;
}

/**
 * Pixels. `width` is that of a line's text from its padding to the right indent; the browser takes
 * the text indent from it.
 */
function indentLines({ indent = {}, listMarker }: FlowParagraphAttrs, fragmentWidth: number) {
  const left = Math.max(0, indent.left ?? 0);
  const right = Math.max(0, indent.right ?? 0);
  const firstLine = Math.max(0, indent.firstLine ?? 0);
  const hanging = indent.hanging ?? 0;
  const width = fragmentWidth - left - right;

  const following = { paddingLeft: left || hanging, textIndent: 0, width };
  // A marker fills the hanging indent; without a left indent the lines below are moved instead.
  const startsAtOutdent = listMarker || (hanging > 0 && left === 0);
  const first = startsAtOutdent
    ? { paddingLeft: Math.max(0, left - hanging), textIndent: 0, width: width + hanging }
    : { paddingLeft: left, textIndent: hanging > 0 ? -hanging : firstLine, width };
  return { left, right, first, following };
}

/** Fills the hanging indent, so that the text behind it starts where the lines below start. */
function renderListMarker(
  { listMarker = "", indent, defaultFontSize }: FlowParagraphAttrs,
  document: Document,
): HTMLSpanElement {
  const marker = createPaintedElement(document, "span", "layout-list-marker", {
    display: "inline-block",
    minWidth: `${indent?.hanging ?? DEFAULT_MARKER_WIDTH}px`,
    textAlign: "left",
    textAlignLast: "left",
    boxSizing: "border-box",
  });
  if (defaultFontSize) marker.style.fontSize = `${ptToPx(defaultFontSize)}px`;
  marker.textContent = listMarker;
  return marker;
}

/** A whole paragraph in the flow of a cell, a header or a footer. */
export function renderWholeParagraph(
  block: ParagraphBlock,
  measure: ParagraphMeasure,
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
    fromLine: 0,
    toLine: measure.lines.length,
  };
  return renderParagraphFragment(fragment, block, measure, context, { document, spaceToNext: 0 });
}
