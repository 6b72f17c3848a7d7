import type { ParagraphMeasure } from "./blockMeasure";
import { type FloatingArea, isFloatingImageRun } from "./floatingZones";
import type {
  FieldFlowRun,
  FlowParagraphAttrs,
  FlowRun,
  ImageFlowRun,
  ParagraphBlock,
  TabFlowRun,
  TextFlowRun,
} from "./flowBlock";
import { LineBuilder } from "./LineBuilder";
import { calculateEmptyParagraphMetrics } from "./lineTypography";
import { isBlockImageRun } from "./runPainting";
import {
  DEFAULT_FONT_FAMILY,
  DEFAULT_FONT_SIZE,
  measureKerning,
  measureRun,
  measureTextWidth,
  type RunFontStyle,
} from "./textMetrics";

/** Pixels. What stands behind a tab decides on the page how wide it is. */
const DEFAULT_TAB_WIDTH = 48;
/** Pixels above and below a picture that stands between the lines. */
const DEFAULT_BLOCK_IMAGE_DISTANCE = 6;

export interface ParagraphMeasureOptions {
  floatingZones?: readonly FloatingArea[];
  /** Pixels from the origin of the zones to the top of the paragraph. */
  paragraphYOffset?: number;
}

/** Breaks a paragraph into lines that fit into `maxWidth` pixels. */
export function measureParagraph(
  block: ParagraphBlock,
  maxWidth: number,
  options: ParagraphMeasureOptions = {},
): ParagraphMeasure {
  const { runs, attrs = {} } = block;
  const [firstRun] = runs;
  if (!firstRun) return measureEmptyParagraph(attrs);
  if (runs.length === 1 && firstRun.kind === "text" && !firstRun.text) {
    return measureEmptyParagraph(attrs, firstRun);
  }

  const { left = 0, right = 0, firstLine = 0, hanging = 0 } = attrs.indent ?? {};
  const bodyWidth = Math.max(1, maxWidth - left - right);
  const firstLineWidth = Math.max(1, bodyWidth - (firstLine - hanging));
  const builder = new LineBuilder({
    firstLineWidth,
    bodyWidth,
    spacing: attrs.spacing,
    ...options,
  });
  runs.forEach((run, index) => addRun(builder, run, index));
  const lines = builder.finish();

  let totalHeight = (attrs.spacing?.before ?? 0) + (attrs.spacing?.after ?? 0);
  for (const line of lines) totalHeight += line.lineHeight;
  return { kind: "paragraph", lines, totalHeight };
}

/** One line as high as the text that would be typed there; the space around it does not count. */
function measureEmptyParagraph(
  attrs: FlowParagraphAttrs,
  { fontSize, fontFamily }: Partial<TextFlowRun> = {},
): ParagraphMeasure {
  const typography = calculateEmptyParagraphMetrics(
    fontSize ?? attrs.defaultFontSize ?? DEFAULT_FONT_SIZE,
    attrs.spacing,
    fontFamily ?? attrs.defaultFontFamily,
  );
  const line = { fromRun: 0, fromChar: 0, toRun: 0, toChar: 0, width: 0, ...typography };
  return { kind: "paragraph", lines: [line], totalHeight: typography.lineHeight };
}

function addRun(builder: LineBuilder, run: FlowRun, index: number): void {
  switch (run.kind) {
    case "text":
      addText(builder, run, index);
      break;
    case "tab":
      addPiece(builder, run.width ?? DEFAULT_TAB_WIDTH, index, runToFontStyle(run));
      break;
    case "field": {
      const style = runToFontStyle(run);
      addPiece(builder, measureTextWidth(run.fallback || "1", style), index, style);
      break;
    }
    case "image":
      addImage(builder, run, index);
      break;
    case "lineBreak":
      builder.add(0, index, 0);
      builder.startLine(index + 1, 0);
      break;
  }
}

function addPiece(builder: LineBuilder, width: number, index: number, style?: RunFontStyle): void {
  if (style) builder.recordFont(style);
  builder.makeRoom(width, index, 0, style);
  builder.add(width, index, 1);
}

function addImage(builder: LineBuilder, run: ImageFlowRun, index: number): void {
  if (isFloatingImageRun(run) && run.position) {
    builder.add(0, index, 1); // the zone beside which the lines are narrowed is its room
    return;
  }
  if (isBlockImageRun(run)) {
    const { distTop, distBottom } = run;
    if (!builder.isEmpty) builder.startLine(index, 0);
    builder.add(0, index, 1);
    builder.growTo(
      run.height +
        (distTop ?? DEFAULT_BLOCK_IMAGE_DISTANCE) +
        (distBottom ?? DEFAULT_BLOCK_IMAGE_DISTANCE),
    );
    builder.startLine(index + 1, 0);
    return;
  }
  addPiece(builder, run.width, index);
  builder.growTo(run.height);
}

/** Runs for every word of the book, so nothing is created for a word. */
function addText(builder: LineBuilder, run: TextFlowRun, index: number): void {
  const { text } = run;
  const style = runToFontStyle(run);
  builder.recordFont(style);
  if (text === "") builder.add(0, index, 0);

  const wordEnds = findWordBreaks(text);
  if (text !== "" && wordEnds.at(-1) !== text.length) wordEnds.push(text.length);
  let from = 0;
  for (const to of wordEnds) {
    const width = measureTextWidth(text, style, from, to);
    if (builder.isWiderThanLine(width)) {
      addLongWord(builder, text.slice(from, to), index, from, style);
    } else {
      const kerning = from > 0 ? measureKerning(text, from, style) : 0;
      builder.makeRoom(width + kerning, index, from, style);
      builder.add(builder.isEmpty ? width : width + kerning, index, to);
    }
    from = to;
  }
}

/** Cuts a word that is longer than a whole line, from a line of its own on. */
function addLongWord(
  builder: LineBuilder,
  word: string,
  index: number,
  from: number,
  style: RunFontStyle,
): void {
  builder.makeRoom(Number.POSITIVE_INFINITY, index, from, style);
  measureRun(word, style).charWidths.forEach((width, offset) => {
    // The space behind the word stays with it: alone on the next line it would look like a gap.
    if (word[offset] !== " ") builder.makeRoom(width, index, from + offset, style);
    builder.add(width, index, from + offset + 1);
  });
}

/** The places behind every space, hyphen and tab character, where a line may end. */
export function findWordBreaks(text: string): number[] {
  const breaks: number[] = [];
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    if (code === SPACE || code === HYPHEN || code === TAB) breaks.push(index + 1);
  }
  return breaks;
}

const SPACE = 0x20;
const HYPHEN = 0x2d;
const TAB = 0x09;

/** With the defaults for what the run does not say. */
export function runToFontStyle(run: TextFlowRun | TabFlowRun | FieldFlowRun): RunFontStyle {
  return {
    fontFamily: run.fontFamily ?? DEFAULT_FONT_FAMILY,
    fontSize: run.fontSize ?? DEFAULT_FONT_SIZE,
    bold: run.bold,
    italic: run.italic,
    letterSpacing: run.kind === "field" ? undefined : run.letterSpacing,
  };
}
