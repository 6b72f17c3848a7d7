import { resolveFontFamily } from "../../editor/schema/marks/fontMapping";
import { mapUnderlineStyle } from "../../editor/schema/marks/formattingToCss";
import { BETWEEN_LINES_PX } from "../../editor/schema/nodes/distancesFromText";
import { showPicture } from "../../model/showPicture";
import { ptToPx } from "../../model/units";
import { isBlockImageRun } from "../flow/floatingZones";
import type {
  FieldFlowRun,
  FlowRun,
  FlowRunFormatting,
  ImageFlowRun,
  TabFlowRun,
  TextFlowRun,
} from "../flow/flowBlock";
import type { RenderContext } from "../flow/renderContext";
import { getFieldText } from "../flow/renderContext";
import { getLeaderChar, type TabResult } from "../flow/tabStops";
import { isOnItsSide } from "../flow/turnedPicture";
import { RAISED_SHARE } from "../measure/textMetrics";
import {
  applyPmPositions,
  createPaintedElement,
  PARAGRAPH_CLASS_NAMES,
  setAttributes,
} from "./paintedPage";

const DEFAULT_LINK_COLOR = "#0563c1";
const LINK_SCHEMES = /^(https?:\/\/|mailto:|tel:|ftp:\/\/)/i;

/** The text node inside holds exactly the run's text, so that offsets in it are positions. */
export function renderTextRun(run: TextFlowRun, document: Document): HTMLSpanElement {
  const { run: runClass, text: textClass } = PARAGRAPH_CLASS_NAMES;
  const span = createPaintedElement(document, "span", `${runClass} ${textClass}`);
  applyRunStyles(span, run);
  applyPmPositions(span, run.pmStart, run.pmEnd);
  span.append(run.hyperlink ? renderLink(run, run.hyperlink, document) : run.text);
  return span;
}

function renderLink(
  run: TextFlowRun,
  { href, tooltip }: NonNullable<TextFlowRun["hyperlink"]>,
  document: Document,
): HTMLAnchorElement {
  const link = createPaintedElement(document, "a", "", {
    color: run.color ?? DEFAULT_LINK_COLOR,
    textDecoration: "underline",
  });
  link.textContent = run.text;
  if (tooltip) link.title = tooltip;
  if (href.startsWith("#")) link.setAttribute("href", href);
  // Links come from files: whatever else they name, such as a script, stays text.
  if (LINK_SCHEMES.test(href)) {
    setAttributes(link, { href, target: "_blank", rel: "noopener noreferrer" });
  }
  return link;
}

/** Later looks win over earlier ones: tracked changes over comments, comments over highlights. */
export function applyRunStyles(element: HTMLElement, run: TextFlowRun): void {
  const { style } = element;
  const decorations: string[] = [];

  if (run.fontFamily) style.fontFamily = resolveFontFamily(run.fontFamily).cssFallback;
  if (run.fontSize) style.fontSize = `${ptToPx(run.fontSize)}px`;
  if (run.bold) style.fontWeight = "bold";
  if (run.italic) style.fontStyle = "italic";
  if (run.color) style.color = run.color;
  if (run.letterSpacing) style.letterSpacing = `${run.letterSpacing}px`;
  if (run.isKerned) style.fontKerning = "normal";
  if (run.caps === "all") style.textTransform = "uppercase";
  if (run.caps === "small") style.fontVariantCaps = "small-caps";
  if (run.highlight) style.backgroundColor = run.highlight;
  if (run.underline) {
    decorations.push("underline");
    if (run.underline !== true) {
      style.textDecorationStyle = mapUnderlineStyle(run.underline.style);
      if (run.underline.color) style.textDecorationColor = run.underline.color;
    }
  }
  if (run.strike || run.isDeletion) decorations.push("line-through");

  if (run.commentIds?.length) {
    style.backgroundColor = "rgba(255, 212, 0, 0.25)";
    style.borderBottom = "2px solid rgba(255, 212, 0, 0.6)";
    setAttributes(element, { "data-comment-id": run.commentIds[0] });
  }
  showChange(element, run);

  if (decorations.length > 0) style.textDecorationLine = decorations.join(" ");
  if (run.superscript || run.subscript) {
    style.verticalAlign = run.subscript ? "sub" : "super";
    style.fontSize = `${RAISED_SHARE}em`;
    // Otherwise raised text would push its whole line down.
    style.lineHeight = "0";
  }
}

function showChange(element: HTMLElement, run: FlowRunFormatting): void {
  const { style } = element;
  if (run.isInsertion) {
    style.backgroundColor = "rgba(52, 168, 83, 0.08)";
    style.borderBottom = "2px dashed #2e7d32";
    style.paddingBottom = "1px";
    markChange(element, run, "docx-insertion");
  }
  if (run.isDeletion) {
    style.backgroundColor = "rgba(211, 47, 47, 0.08)";
    style.color = "#c62828";
    style.textDecorationColor = "#c62828";
    markChange(element, run, "docx-deletion");
  }
}

function markChange(element: HTMLElement, run: FlowRunFormatting, className: string): void {
  element.classList.add(className);
  setAttributes(element, {
    "data-change-author": run.changeAuthor,
    "data-change-date": run.changeDate,
    "data-revision-id": run.changeRevisionId,
  });
}

export function renderTabRun(
  run: TabFlowRun,
  document: Document,
  { width, leader }: Pick<TabResult, "width" | "leader">,
): HTMLSpanElement {
  const { run: runClass, tab: tabClass } = PARAGRAPH_CLASS_NAMES;
  const span = createPaintedElement(document, "span", `${runClass} ${tabClass}`, {
    display: "inline-block",
    width: `${width}px`,
    // As high as the text beside it, however far apart the lines are.
    lineHeight: "normal",
  });
  span.textContent = "\u00a0";
  showChange(span, run);
  applyPmPositions(span, run.pmStart, run.pmEnd);

  const leaderChar = getLeaderChar(leader);
  if (leaderChar) {
    const image = `<svg xmlns="http://www.w3.org/2000/svg" width="4" height="16"><text x="0" y="12" font-size="12" fill="black">${leaderChar}</text></svg>`;
    span.style.backgroundImage = `url("data:image/svg+xml,${encodeURIComponent(image)}")`;
    span.style.backgroundRepeat = "repeat-x";
    span.style.backgroundPosition = "bottom";
  }
  return span;
}

/** Not for floating pictures: those belong to the page. */
export const renderImageRun = (run: ImageFlowRun, document: Document) =>
  isBlockImageRun(run) ? renderBlockImage(run, document) : renderInlineImageRun(run, document);

export function renderInlineImageRun(run: ImageFlowRun, document: Document): HTMLImageElement {
  const image = renderPicture(run, document);
  image.className = `${PARAGRAPH_CLASS_NAMES.run} ${PARAGRAPH_CLASS_NAMES.image}`;
  // Only so does a picture that cannot be shown keep its size, and stand on the line.
  image.style.display = "inline-block";
  image.style.overflow = "hidden";
  image.style.verticalAlign = "baseline";
  applyPmPositions(image, run.pmStart, run.pmEnd);
  return image;
}

export function renderBlockImage(run: ImageFlowRun, document: Document): HTMLDivElement {
  const { align = "" } = run.position?.horizontal ?? {};
  const textAlign = align === "left" || align === "right" ? align : "center";
  const block = createPaintedElement(document, "div", "layout-block-image", {
    display: "block",
    textAlign,
    // The line around it can be justified.
    textAlignLast: textAlign,
    textIndent: "0",
    marginTop: `${run.distTop ?? BETWEEN_LINES_PX}px`,
    marginBottom: `${run.distBottom ?? BETWEEN_LINES_PX}px`,
  });
  block.append(renderPicture(run, document));
  applyPmPositions(block, run.pmStart, run.pmEnd);
  return block;
}

/** The bare picture in its size. One that lies on its side is turned in the middle of its room. */
export function renderPicture(
  picture: Pick<
    ImageFlowRun,
    "src" | "width" | "height" | "alt" | "transform" | "border" | "isDeletion"
  >,
  document: Document,
): HTMLImageElement {
  const image = document.createElement("img");
  const { src, width, height, alt, transform, border, isDeletion } = picture;
  if (isOnItsSide(transform)) {
    setAttributes(image, { width: height, height: width, alt });
    image.style.margin = `${(height - width) / 2}px ${(width - height) / 2}px`;
  } else {
    setAttributes(image, { width, height, alt });
  }
  showPicture(image, src);
  image.style.imageOrientation = "none"; // print takes no notice of how a camera was held
  if (transform) image.style.transform = transform;
  // Unlike a border it takes no room from the text.
  if (border) image.style.outline = border;
  // It can't be struck out as text is.
  if (isDeletion) image.style.opacity = "0.3";
  return image;
}

export function renderLineBreakRun(run: FlowRun, document: Document): HTMLBRElement {
  const { run: runClass, lineBreak: breakClass } = PARAGRAPH_CLASS_NAMES;
  const lineBreak = createPaintedElement(document, "br", `${runClass} ${breakClass}`);
  applyPmPositions(lineBreak, run.pmStart, run.pmEnd);
  return lineBreak;
}

/** The text can be longer than the one position that the field takes. */
export const renderFieldRun = (run: FieldFlowRun, document: Document, context: RenderContext) =>
  renderTextRun({ ...run, kind: "text", text: getFieldText(run, context) }, document);
