import { BETWEEN_LINES_PX } from "../../editor/schema/nodes/distancesFromText";
import { remember } from "../../model/remember";
import { type FloatingArea, isBlockImageRun, isPlacedImageRun } from "../flow/floatingZones";
import type {
  FieldFlowRun,
  FlowParagraphAttrs,
  FlowRun,
  ImageFlowRun,
  ParagraphBlock,
  TabFlowRun,
  TextFlowRun,
} from "../flow/flowBlock";
import { DEFAULT_FONT_SIZE } from "../flow/flowBlock";
import type { RenderContext } from "../flow/renderContext";
import type { TabResult } from "../flow/tabStops";
import { getLinesHeight, type ParagraphMeasure } from "./blockMeasure";
import { renewLines } from "./knownLines";
import { LineBuilder } from "./LineBuilder";
import { getLineIndents, getParagraphFont, type LineIndents } from "./lineIndents";
import { calculateEmptyParagraphMetrics } from "./lineTypography";
import { placeTab } from "./tabPlacing";
import {
  DEFAULT_FONT_FAMILY,
  getFontMetrics,
  measureGap,
  measureRun,
  measureTextWidth,
  type RunFontStyle,
} from "./textMetrics";
import { findWordBreaks } from "./wordBreaks";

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

  const indents = getLineIndents(attrs);
  const { first, markerWidth, following, right } = indents;
  const bodyWidth = Math.max(1, maxWidth - following - right);
  const drawnShare = getDrawnShare(block);
  function* measureLines(from: number) {
    const isStart = from === 0;
    const builder = new LineBuilder({
      firstRun: from,
      firstLineWidth: isStart ? Math.max(1, maxWidth - first - markerWidth - right) : bodyWidth,
      bodyWidth,
      firstLineStart: isStart ? first + markerWidth : following,
      bodyStart: following,
      spacing: attrs.spacing,
      font: getParagraphFont(attrs),
      drawnShare,
      ...options,
    });
    const isMidWord = endsInWord(runs, from - 1);
    const filling = { builder, runs, attrs, indents, columnWidth: maxWidth, isMidWord };
    let given = 0;
    for (let index = from; index < runs.length; index++) {
      addRun(filling, runs[index]!, index);
      while (given < builder.lines.length) yield builder.lines[given++]!;
    }
    yield* builder.finish().slice(given);
  }
  const lines = options.floatingZones?.length
    ? [...measureLines(0)]
    : renewLines(attrs, runs, maxWidth * drawnShare, measureLines);

  const { before = 0, after = 0 } = attrs.spacing ?? {};
  return { kind: "paragraph", lines, totalHeight: before + getLinesHeight(lines) + after };
}

/** How wide the letters of a paragraph are here over how wide they are in print. */
export function getDrawnShare({ runs, attrs = {} }: ParagraphBlock): number {
  const text = runs.find((run) => run.kind === "text");
  return getFontMetrics(text ? runToFontStyle(text) : getParagraphFont(attrs)).drawnShare;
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

/** A paragraph and the lines that it fills. */
interface Filling {
  builder: LineBuilder;
  runs: readonly FlowRun[];
  attrs: FlowParagraphAttrs;
  indents: LineIndents;
  columnWidth: number;
  /** The last run was a text that ends in the midst of a word. */
  isMidWord: boolean;
}

function addRun(filling: Filling, run: FlowRun, index: number): void {
  const { builder, isMidWord } = filling;
  filling.isMidWord = false;
  switch (run.kind) {
    case "text":
      addText(filling, run, index, isMidWord);
      break;
    case "tab":
      addTab(filling, run, index);
      break;
    case "field":
      addField(filling, run, index);
      break;
    case "image":
      addImage(builder, run, index);
      break;
    case "lineBreak":
      builder.add(0, index, 0);
      builder.breakLine(index + 1, 0);
      break;
  }
}

function addTab(filling: Filling, run: TabFlowRun, index: number): void {
  const { builder } = filling;
  // One without a size of its own is as high as the text of its line.
  const style = run.fontSize === undefined ? undefined : runToFontStyle(run);
  if (style) builder.recordFont(style);
  const reachStop = () => {
    const { width, ownStop } = findTab(filling, run, index);
    builder.reachTo(ownStop === undefined ? 0 : ownStop - builder.start);
    return width;
  };
  builder.makeRoom(reachStop(), index, 0, style);
  // On a line of its own it may be another width.
  builder.add(reachStop(), index, 1);
}

/** For the page numbers behind a tab, before there are pages. */
const ANY_PAGE: RenderContext = { pageNumber: "1", totalPages: 1, section: "body" };

/** As it is where it stands now. */
function findTab(filling: Filling, run: TabFlowRun, index: number): TabResult {
  if (run.width !== undefined) return { width: run.width, alignment: "default" };
  const { builder, runs, attrs, indents, columnWidth } = filling;
  const { tabs: tabStops, tabInterval } = attrs;
  const place = { tabStops, tabInterval, leftIndentPx: indents.following, columnWidth };
  const options = { ...place, context: ANY_PAGE };
  return placeTab(runs, index, builder.start + builder.width, options);
}

function addField(filling: Filling, run: FieldFlowRun, index: number): void {
  const { builder } = filling;
  const style = runToFontStyle(run);
  const width = measureField(run);
  builder.recordFont(style);
  builder.makeRoom(width + measureRestOfWord(filling, index), index, 0, style);
  builder.add(width, index, 1);
}

const measureField = (run: FieldFlowRun) =>
  measureTextWidth(run.fallback || "1", runToFontStyle(run));

function addImage(builder: LineBuilder, run: ImageFlowRun, index: number): void {
  if (isPlacedImageRun(run)) {
    builder.add(0, index, 1); // lines beside it are narrowed by its zone
    return;
  }
  if (isBlockImageRun(run)) {
    const { distTop, distBottom } = run;
    if (builder.width > 0) builder.breakLine(index, 0);
    builder.makeRoomForPicture({ width: run.width - ROUNDED_PX, height: run.height });
    builder.add(0, index, 1);
    builder.fillWith(run.height + (distTop ?? BETWEEN_LINES_PX) + (distBottom ?? BETWEEN_LINES_PX));
    builder.startLine(index + 1, 0);
    return;
  }
  builder.reachTo(0);
  builder.makeRoom(run.width - ROUNDED_PX, index, 0);
  builder.makeRoomForPicture({ width: run.width - ROUNDED_PX, height: run.height });
  builder.add(run.width, index, 1);
  builder.growTo(run.height);
}

/** Pictures are as wide as whole pixels: by so much they can be too wide for their place. */
const ROUNDED_PX = 0.5;

/** Runs for every word of the book, so nothing is created for a word. */
function addText(filling: Filling, run: TextFlowRun, index: number, isMidWord: boolean): void {
  const { builder, runs } = filling;
  const { text } = run;
  const style = runToFontStyle(run);
  builder.recordFont(style);
  if (text === "") builder.add(0, index, 0);

  const wordEnds = findWordBreaks(text, getTextBehind(runs, index));
  let rest = 0;
  if (text !== "" && wordEnds.at(-1) !== text.length) {
    // A word that goes on here has found its room already, with all of its rest.
    if (!isMidWord || wordEnds.length > 0) rest = measureRestOfWord(filling, index);
    wordEnds.push(text.length);
    filling.isMidWord = true;
  }
  let from = 0;
  for (const to of wordEnds) {
    const gap = from > 0 && builder.width > 0 ? measureGap(text, from, style) : 0;
    const width = gap + measureTextWidth(text, style, from, to);
    let wanted = to < text.length ? width : width + rest;
    // The space behind a word may reach over the margin.
    if (text.charCodeAt(to - 1) === SPACE && !builder.hasRoom(wanted)) {
      wanted = gap + measureTextWidth(text, style, from, to - 1);
    }
    const goesOn = isMidWord && from === 0;
    if (builder.isWiderThanLine(wanted) || (goesOn && !builder.hasRoom(wanted))) {
      // A word that is longer than a whole line begins on a line of its own.
      if (!goesOn) builder.makeRoom(Number.POSITIVE_INFINITY, index, from, style);
      addCharacters(builder, text.slice(from, to), index, from, style);
    } else {
      builder.makeRoom(wanted, index, from, style);
      builder.add(builder.width > 0 ? width : width - gap, index, to);
    }
    from = to;
  }
}

const SPACE = 0x20;

function endsInWord(runs: readonly FlowRun[], index: number): boolean {
  const run = runs[index];
  if (run?.kind !== "text" || run.text === "") return false;
  return findWordBreaks(run.text, getTextBehind(runs, index)).at(-1) !== run.text.length;
}

function getTextBehind(runs: readonly FlowRun[], index: number): string | undefined {
  const next = runs[index + 1];
  return next?.kind === "text" ? next.text : undefined;
}

/**
 * The width of what follows a run and belongs to its last word, such as a full stop in plain type. Of
 * more than a line only the beginning counts: a word can go on for thousands of runs.
 */
function measureRestOfWord({ runs, columnWidth }: Filling, index: number): number {
  let width = 0;
  for (let next = index + 1; width <= columnWidth; next++) {
    const run = runs[next];
    if (run?.kind === "field") {
      width += measureField(run);
      continue;
    }
    if (run?.kind !== "text") return width;
    const [end] = findWordBreaks(run.text, getTextBehind(runs, next));
    const style = runToFontStyle(run);
    if (end === undefined) {
      width += measureTextWidth(run.text, style);
      continue;
    }
    const isSpaced = run.text.charCodeAt(end - 1) === SPACE;
    return width + measureTextWidth(run.text, style, 0, isSpaced ? end - 1 : end);
  }
  return width;
}

/** Cuts a word wherever a line ends. */
function addCharacters(
  builder: LineBuilder,
  word: string,
  index: number,
  from: number,
  style: RunFontStyle,
): void {
  measureRun(word, style).charWidths.forEach((width, offset) => {
    // The space behind the word stays with it: alone on the next line it would look like a gap.
    if (word[offset] !== " ") builder.makeRoom(width, index, from + offset, style);
    builder.add(width, index, from + offset + 1);
  });
}

/** With the defaults for what the run does not say. Each run of a long word asks for many others'. */
export const runToFontStyle = remember(
  (run: TextFlowRun | TabFlowRun | FieldFlowRun): RunFontStyle => ({
    fontFamily: run.fontFamily ?? DEFAULT_FONT_FAMILY,
    fontSize: run.fontSize ?? DEFAULT_FONT_SIZE,
    bold: run.bold,
    italic: run.italic,
    letterSpacing: run.letterSpacing,
    isKerned: run.isKerned,
    caps: run.caps,
    superscript: run.superscript,
    subscript: run.subscript,
  }),
);
