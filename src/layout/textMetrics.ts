import { resolveFontFamily } from "../editor/schema/fontMapping";
import { PIXELS_PER_INCH } from "../model/units";
import { FontWidths } from "./FontWidths";

/** Points. */
export const DEFAULT_FONT_SIZE = 11;
export const DEFAULT_FONT_FAMILY = "Calibri";
/** Shares of the font size, for when the canvas cannot tell. */
export const DEFAULT_ASCENT_RATIO = 0.8;
export const DEFAULT_DESCENT_RATIO = 0.2;

export interface RunFontStyle {
  /** The document's font name, not a CSS stack. */
  fontFamily?: string;
  /** Points. */
  fontSize?: number;
  bold?: boolean;
  italic?: boolean;
  /** Pixels added after every character but the last. */
  letterSpacing?: number;
}

/** Pixels, but for `singleLineRatio`: the height of a single line as a multiple of the font size. */
export interface FontMetrics {
  ascent: number;
  descent: number;
  singleLineRatio: number;
}

interface MeasuredFont {
  readonly css: string;
  readonly widths: FontWidths;
  metrics?: FontMetrics;
}

let canvasContext: CanvasRenderingContext2D | null = null;
let canvasFont = "";
const measuredFonts = new Map<string, MeasuredFont>();
let latest: { style: RunFontStyle; font: MeasuredFont } | null = null;

export const ptToPx = (pt: number) => (pt * PIXELS_PER_INCH) / 72;

/** The width in pixels of a text, or of its part from `from` to `to`. */
export function measureTextWidth(
  text: string,
  style: RunFontStyle,
  from = 0,
  to = text.length,
): number {
  const width = measuredFont(style).widths.getWidth(text, from, to);
  return style.letterSpacing && to > from ? width + style.letterSpacing * (to - from - 1) : width;
}

/**
 * How much closer (below 0) or further apart the characters on both sides of `index` stand than by
 * their own widths. With it, words that are measured one by one add up to their line as painted.
 */
export const measureKerning = (text: string, index: number, style: RunFontStyle) =>
  measuredFont(style).widths.getKerning(text, index);

/**
 * The width of each character by itself, one for every UTF-16 code unit: a surrogate pair has its
 * width at the first half. Their sum can differ from the width of the text as a whole.
 */
export function measureRun(text: string, style: RunFontStyle) {
  const { widths } = measuredFont(style);
  const charWidths: number[] = [];
  let width = 0;
  for (const char of text) {
    const isLast = charWidths.length + char.length === text.length;
    const spacing = isLast ? 0 : (style.letterSpacing ?? 0);
    const charWidth = widths.getWidth(char, 0, char.length) + spacing;
    charWidths.push(charWidth);
    if (char.length > 1) charWidths.push(0);
    width += charWidth;
  }
  return { width, charWidths };
}

/** The index of the character boundary nearest to `x`. */
export function findCharacterAtX(x: number, charWidths: readonly number[]): number {
  if (x <= 0) return 0;
  let left = 0;
  for (const [index, width] of charWidths.entries()) {
    if (x <= left + width / 2) return index;
    left += width;
  }
  return charWidths.length;
}

/** Never fails: without a canvas the metrics are shares of the font size. */
export function getFontMetrics(style: RunFontStyle): FontMetrics {
  const font = measuredFont(style);
  font.metrics ??= readFontMetrics(style, font);
  return font.metrics;
}

function readFontMetrics(style: RunFontStyle, { css }: MeasuredFont): FontMetrics {
  const px = ptToPx(style.fontSize ?? DEFAULT_FONT_SIZE);
  const { singleLineRatio } = resolveFontFamily(style.fontFamily ?? DEFAULT_FONT_FAMILY);
  let ascent = px * DEFAULT_ASCENT_RATIO;
  let descent = px * DEFAULT_DESCENT_RATIO;
  try {
    const box = measureOnCanvas("Hg", css);
    ascent = box.fontBoundingBoxAscent ?? ascent;
    descent = box.fontBoundingBoxDescent ?? descent;
  } catch {
    // No canvas: the shares stay.
  }
  return { ascent, descent, singleLineRatio };
}

/** The CSS font of a style, with the families that may stand in for the document's own. */
export function buildFontString(style: RunFontStyle): string {
  const size = `${ptToPx(style.fontSize ?? DEFAULT_FONT_SIZE)}px`;
  const { cssFallback } = resolveFontFamily(style.fontFamily ?? DEFAULT_FONT_FAMILY);
  return `${style.italic ? "italic " : ""}${style.bold ? "bold " : ""}${size} ${cssFallback}`;
}

/** The page's one measuring canvas, made on first use. */
export function getCanvasContext(): CanvasRenderingContext2D {
  if (canvasContext) return canvasContext;
  if (typeof document === "undefined") {
    throw new Error("Canvas not available. Ensure this runs in a DOM environment.");
  }
  canvasContext = document.createElement("canvas").getContext("2d");
  if (!canvasContext) throw new Error("Failed to get 2D context from canvas");
  // A canvas leaves out the kerning at spaces by default; the painted text has it.
  canvasContext.fontKerning = "normal";
  return canvasContext;
}

/** To be called when fonts have arrived: forgets the canvas and all that was measured on it. */
export function resetCanvasContext(): void {
  canvasContext = null;
  canvasFont = "";
  measuredFonts.clear();
  latest = null;
}

function measuredFont(style: RunFontStyle): MeasuredFont {
  // The words of a run come one after another with the same style record.
  if (latest?.style === style) return latest.font;
  const css = buildFontString(style);
  let font = measuredFonts.get(css);
  if (!font) {
    font = { css, widths: new FontWidths((text) => measureOnCanvas(text, css).width) };
    measuredFonts.set(css, font);
  }
  latest = { style, font };
  return font;
}

function measureOnCanvas(text: string, font: string): TextMetrics {
  const context = getCanvasContext();
  if (canvasFont !== font) {
    context.font = font;
    canvasFont = font;
  }
  return context.measureText(text);
}
