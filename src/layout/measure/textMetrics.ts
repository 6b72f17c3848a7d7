import { resolveFontFamily } from "../../editor/schema/marks/fontMapping";
import { sum } from "../../model/sum";
import { ptToPx } from "../../model/units";
import { DEFAULT_FONT_SIZE } from "../flow/flowBlock";
import { FontWidths } from "./FontWidths";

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
  /** Whether letters such as A and V move closer together; only where the document asks for it. */
  isKerned?: boolean;
  caps?: "all" | "small";
  superscript?: boolean;
  subscript?: boolean;
}

/** The size of raised and lowered letters as a share of the font size, as in print. */
export const RAISED_SHARE = 0.58;

/** Pixels, but for `singleLineRatio`: the height of a single line as a multiple of the font size. */
export interface FontMetrics {
  ascent: number;
  descent: number;
  singleLineRatio: number;
  /** The same, in the parts that print rounds one by one. */
  lineParts: readonly number[];
  /** How wide its letters are here over how wide they are in print. */
  drawnShare: number;
}

interface MeasuredFont {
  readonly widths: FontWidths;
  metrics?: FontMetrics;
}

let canvasContext: CanvasRenderingContext2D | null = null;
/** The letters for which the canvas is set up, as `describeLetters` names them. */
let canvasLetters = "";
/** By their letters. */
const measuredFonts = new Map<string, MeasuredFont>();
let fontsByStyle = new WeakMap<RunFontStyle, MeasuredFont>();
/** By a style's CSS font in the size of the probe. */
const lineParts = new Map<string, readonly number[]>();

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
export function measureGap(text: string, index: number, style: RunFontStyle): number {
  const { letterSpacing = 0, isKerned } = style;
  return isKerned
    ? letterSpacing + measuredFont(style).widths.getKerning(text, index)
    : letterSpacing;
}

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
  font.metrics ??= readFontMetrics(style);
  return font.metrics;
}

function readFontMetrics(style: RunFontStyle): FontMetrics {
  const px = ptToPx(style.fontSize ?? DEFAULT_FONT_SIZE);
  let ascent = px * DEFAULT_ASCENT_RATIO;
  let descent = px * DEFAULT_DESCENT_RATIO;
  let drawnShare = 1;
  try {
    const box = measureOnCanvas("Hg", style, describeLetters(style));
    ascent = box.fontBoundingBoxAscent ?? ascent;
    descent = box.fontBoundingBoxDescent ?? descent;
    const large = { ...style, fontSize: (style.fontSize ?? DEFAULT_FONT_SIZE) * WHOLE_PIXELS };
    const { width } = measureOnCanvas("Hg", large, describeLetters(large));
    drawnShare = Math.min(1, (box.width / width) * WHOLE_PIXELS);
  } catch {
    // No canvas: the shares stay.
  }
  const lineParts = getLineParts(style);
  return { ascent, descent, singleLineRatio: sum(lineParts), lineParts, drawnShare };
}

/**
 * Some browsers draw letters in sizes of whole 64ths of a pixel, those of 11 points a little too small.
 * This many times as large, every size of the file format is whole pixels.
 */
const WHOLE_PIXELS = 3;

/** Points. Large, because browsers round the height of a line to whole pixels. */
const PROBE_SIZE = 750;

/**
 * What the font has above and below the base of a line, and between lines. It is the font that the
 * browser really uses, which may stand in for another.
 */
function getLineParts(style: RunFontStyle): readonly number[] {
  const probe = { ...style, fontSize: PROBE_SIZE };
  const css = buildFontString(probe);
  const parts = lineParts.get(css) ?? measureLineParts(probe, css);
  lineParts.set(css, parts);
  if (parts.length > 0) return parts;
  return [resolveFontFamily(style.fontFamily ?? DEFAULT_FONT_FAMILY).singleLineRatio];
}

/** None where there is no page to measure on. */
function measureLineParts(probe: RunFontStyle, css: string): number[] {
  const height = measureLine(css);
  if (height === 0) return [];
  const box = measureOnCanvas("x", probe, describeLetters(probe));
  const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = box;
  return [above, below, height - above - below].map((part) => part / ptToPx(PROBE_SIZE));
}

/** 0 where there is no page to measure on. */
function measureLine(css: string): number {
  if (typeof document === "undefined" || !document.body) return 0;
  const probe = document.createElement("div");
  probe.style.font = css;
  Object.assign(probe.style, { position: "absolute", visibility: "hidden", contain: "layout" });
  probe.textContent = "x";
  document.body.append(probe);
  const height = probe.offsetHeight;
  probe.remove();
  return height;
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
  return canvasContext;
}

/** Whether something was measured that may look different once this font is there. */
export const isFontInUse = (family: string): boolean =>
  [...measuredFonts.keys()].some((letters) => letters.includes(family));

/** To be called when fonts have arrived: forgets the canvas and all that was measured on it. */
export function resetCanvasContext(): void {
  canvasContext = null;
  canvasLetters = "";
  measuredFonts.clear();
  fontsByStyle = new WeakMap();
  lineParts.clear();
}

function measuredFont(style: RunFontStyle): MeasuredFont {
  // All words of a run come with the same style record.
  const known = fontsByStyle.get(style);
  if (known) return known;
  const letters = describeLetters(style);
  let font = measuredFonts.get(letters);
  if (!font) {
    // In the size in which it is drawn, which the browser rounds.
    const { fontSize = DEFAULT_FONT_SIZE } = style;
    const drawn = isRaised(style) ? { ...style, fontSize: fontSize * RAISED_SHARE } : style;
    const drawnLetters = describeLetters(drawn);
    const measure = (text: string) => measureOnCanvas(text, drawn, drawnLetters).width;
    font = { widths: new FontWidths(measure) };
    measuredFonts.set(letters, font);
  }
  fontsByStyle.set(style, font);
  return font;
}

/** A text that changes with everything on which the widths of single letters depend. */
const describeLetters = (style: RunFontStyle) =>
  `${buildFontString(style)} ${style.caps} ${style.isKerned} ${Boolean(style.letterSpacing)} ${isRaised(style)}`;

const isRaised = ({ superscript, subscript }: RunFontStyle) => Boolean(superscript || subscript);

function measureOnCanvas(text: string, style: RunFontStyle, letters: string): TextMetrics {
  const context = getCanvasContext();
  if (canvasLetters !== letters) {
    canvasLetters = letters;
    context.font = buildFontString(style);
    context.fontKerning = style.isKerned ? "normal" : "none";
    context.fontVariantCaps = style.caps === "small" ? "small-caps" : "normal";
    // Letters that stand apart never join, however little it is; the space itself is added later.
    context.letterSpacing = style.letterSpacing ? "0.001px" : "0px";
  }
  return context.measureText(style.caps === "all" ? text.toUpperCase() : text);
}
