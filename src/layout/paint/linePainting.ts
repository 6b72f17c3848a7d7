import { ptToPx } from "../../model/units";
import { isBlockImageRun, isPlacedImageRun } from "../flow/floatingZones";
import type {
  FlowParagraphAttrs,
  FlowRun,
  ParagraphBlock,
  TabFlowRun,
  TextFlowRun,
} from "../flow/flowBlock";
import { DEFAULT_FONT_SIZE } from "../flow/flowBlock";
import { hasLetterPositions } from "../flow/flowPieces";
import type { RenderContext } from "../flow/renderContext";
import type { MeasuredLine } from "../measure/blockMeasure";
import { getRunWidth, placeTab, type TabPlacingOptions } from "../measure/tabPlacing";
import { measureTextWidth } from "../measure/textMetrics";
import { createPaintedElement, PARAGRAPH_CLASS_NAMES, setAttributes } from "./paintedPage";
import {
  renderFieldRun,
  renderImageRun,
  renderLineBreakRun,
  renderTabRun,
  renderTextRun,
} from "./runPainting";

/** How high the background behind a font's letters is, as a multiple of the font size. */
const CONTENT_HEIGHT_RATIO = 1.2;

export interface LineRenderOptions extends TabPlacingOptions {
  /** The width of a justified line in pixels. */
  availableWidth: number;
  isLastLine: boolean;
  paragraphEndsWithLineBreak: boolean;
  /** How far from the left indent the line starts: negative for a hanging indent. */
  firstLineIndentPx: number;
}

/** Runs for every line of a page on every key press: text is measured only where a tab follows. */
export function renderLine(
  block: ParagraphBlock,
  line: MeasuredLine,
  alignment: FlowParagraphAttrs["alignment"],
  document: Document,
  options: LineRenderOptions,
): HTMLDivElement {
  const element = createPaintedElement(document, "div", PARAGRAPH_CLASS_NAMES.line);
  const { lineHeight, spaceAbove = 0 } = line;
  element.style.height = `${lineHeight - spaceAbove}px`;
  element.style.lineHeight = `${getTextHeight(line)}px`;
  if (spaceAbove > 0) element.style.paddingTop = `${spaceAbove}px`;
  if (spaceAbove < 0) element.style.marginTop = `${spaceAbove}px`;

  const { context } = options;
  const runs = getRunsOnLine(block, line, context);
  if (runs.length === 0) {
    element.append(renderEmptyRun(document));
    return element;
  }

  applyLineStyles(element.style, runs, alignment, options);
  const lastTab = runs.findLastIndex((run) => run.kind === "tab");
  let x = options.leftIndentPx + options.firstLineIndentPx;
  for (const [index, run] of runs.entries()) {
    if (run.kind === "tab") {
      const tab = placeTab(runs, index, x, options);
      element.append(renderTabRun(run, document, tab));
      x += tab.width;
    } else {
      const painted = renderRun(run, line, document, context);
      if (painted) {
        setAttributes(painted, { "data-revision-id": run.changeRevisionId });
        element.append(painted);
      }
      if (index < lastTab) x += getRunWidth(run, context);
    }
  }
  if (alignment && alignment !== "left") hangTrailingSpaces(element, runs.at(-1));
  return element;
}

/** Of the part of the line in which the text stands. */
const getTextHeight = ({ lineHeight, spaceAbove = 0, spaceBelow = 0 }: MeasuredLine) =>
  lineHeight - spaceAbove - spaceBelow;

function applyLineStyles(
  style: CSSStyleDeclaration,
  runs: readonly FlowRun[],
  alignment: FlowParagraphAttrs["alignment"],
  { availableWidth, isLastLine, paragraphEndsWithLineBreak }: LineRenderOptions,
): void {
  style.whiteSpace = "pre";
  style.overflow = runs.some((run) => run.kind === "text" && run.highlight) ? "clip" : "visible";
  // A picture between the lines keeps its distances inside its own line.
  if (runs.some((run) => run.kind === "image" && isBlockImageRun(run))) style.display = "flow-root";
  const fontSize = getRaisedFontSize(runs);
  if (fontSize) style.fontSize = `${ptToPx(fontSize)}px`;
  if (alignment === "justify" && (!isLastLine || paragraphEndsWithLineBreak)) {
    style.textAlign = style.textAlignLast = "justify";
    style.width = `${availableWidth}px`;
  }
}

/**
 * Raised and lowered text is a share of its line's size, so a line that holds some takes the size of
 * that text: in a heading it is larger than in the text below.
 */
function getRaisedFontSize(runs: readonly FlowRun[]): number | undefined {
  const texts = runs.filter((run) => run.kind === "text");
  const raised = texts.find((run) => run.superscript || run.subscript);
  return raised && texts.every((run) => run.fontSize) ? raised.fontSize : undefined;
}

/** The runs that a line covers, as they are painted. */
export const getRunsOnLine = (block: ParagraphBlock, line: MeasuredLine, context: RenderContext) =>
  sliceRunsForLine(block, line).map((run) => numberReference(run, context));

/** Where the painted text of a line begins; the pictures that the page paints do not count. */
export const getTextStart = (runs: readonly FlowRun[]) =>
  runs.find((run) => !(run.kind === "image" && isPlacedImageRun(run)))?.pmStart;

/** The runs that a line covers, the first and the last text cut to what stands on it. */
export function sliceRunsForLine(block: ParagraphBlock, line: MeasuredLine): FlowRun[] {
  return block.runs.slice(line.fromRun, line.toRun + 1).map((run, index) => {
    if (run.kind !== "text") return run;
    const from = index === 0 ? line.fromChar : 0;
    const to = line.fromRun + index === line.toRun ? line.toChar : run.text.length;
    if (from === 0 && to >= run.text.length) return run;
    const { pmStart } = run;
    const text = run.text.slice(from, to);
    if (pmStart === undefined || !hasLetterPositions(run)) return { ...run, text };
    return { ...run, text, pmStart: pmStart + from, pmEnd: pmStart + to };
  });
}

/** A footnote's reference holds the note's id; what it shows is the note's number. */
function numberReference(run: FlowRun, { footnoteNumbers }: RenderContext): FlowRun {
  if (run.kind !== "text" || run.footnoteRefId === undefined) return run;
  const number = footnoteNumbers?.get(run.footnoteRefId);
  return number === undefined ? run : { ...run, text: String(number) };
}

/** What a caret in a line without text stands at. */
function renderEmptyRun(document: Document): HTMLSpanElement {
  const className = `${PARAGRAPH_CLASS_NAMES.run} layout-empty-run`;
  const span = createPaintedElement(document, "span", className);
  span.textContent = "\u00a0";
  return span;
}

/** Nothing for a picture that the page paints. */
function renderRun(
  run: Exclude<FlowRun, TabFlowRun>,
  line: MeasuredLine,
  document: Document,
  context: RenderContext,
): HTMLElement | null {
  switch (run.kind) {
    case "text":
      return renderLineText(run, line, document);
    case "field":
      return renderFieldRun(run, document, context);
    case "image":
      return isPlacedImageRun(run) ? null : renderImageRun(run, document);
    case "lineBreak":
      return renderLineBreakRun(run, document);
  }
}

/** Text whose highlight is as high as the text of its line. */
function renderLineText(run: TextFlowRun, line: MeasuredLine, document: Document): HTMLElement {
  const span = renderTextRun(run, document);
  const contentHeight = ptToPx(run.fontSize ?? DEFAULT_FONT_SIZE) * CONTENT_HEIGHT_RATIO;
  const gap = getTextHeight(line) - contentHeight;
  if (run.highlight && gap > 0) {
    span.style.paddingTop = span.style.paddingBottom = `${gap / 2}px`;
  }
  return span;
}

/** As in print, the spaces at a line's end reach over the margin and do not push the text inwards. */
function hangTrailingSpaces(line: HTMLElement, lastRun: FlowRun | undefined): void {
  if (lastRun?.kind !== "text" || !(line.lastChild instanceof HTMLElement)) return;
  const spaces = / *$/.exec(lastRun.text)?.[0] ?? "";
  if (spaces) line.lastChild.style.marginRight = `${-measureTextWidth(spaces, lastRun)}px`;
}
