import { findDifference } from "../flow/findDifference";
import type { FlowParagraphAttrs, FlowRun } from "../flow/flowBlock";
import type { MeasuredLine } from "./blockMeasure";

/** How a paragraph was measured last. */
interface KnownLines {
  readonly runs: readonly FlowRun[];
  readonly width: number;
  readonly lines: readonly MeasuredLine[];
}

// By its attributes: that record stays the same while only the text of the paragraph changes.
let knownLines = new WeakMap<FlowParagraphAttrs, KnownLines>();

export function forgetLines(): void {
  knownLines = new WeakMap();
}

/**
 * The lines of a paragraph in a column of `width` pixels. A whole book can stand in one paragraph, so
 * only the runs around a change are measured again: from the line break before it to the one behind,
 * since the lines on one side of a break depend on nothing on the other.
 */
export function renewLines(
  attrs: FlowParagraphAttrs,
  runs: readonly FlowRun[],
  width: number,
  measure: (from: number, to: number) => readonly MeasuredLine[],
): readonly MeasuredLine[] {
  if (!runs.some(isLineBreak)) return measure(0, runs.length);
  const known = knownLines.get(attrs);
  const lines =
    known?.width === width ? replaceLines(runs, known, measure) : measure(0, runs.length);
  knownLines.set(attrs, { runs, width, lines });
  return lines;
}

const isLineBreak = (run: FlowRun | undefined) => run?.kind === "lineBreak";

function replaceLines(
  runs: readonly FlowRun[],
  known: KnownLines,
  measure: (from: number, to: number) => readonly MeasuredLine[],
): readonly MeasuredLine[] {
  const { start, end } = findDifference(runs, known.runs);
  let from = start;
  while (from > 0 && !isLineBreak(runs[from - 1])) from--;
  let to = end + 1;
  while (to < runs.length && !isLineBreak(runs[to - 1])) to++;
  const before = known.lines.filter(({ fromRun }) => fromRun < from);
  if (to >= runs.length) return [...before, ...measure(from, runs.length)];
  const shift = runs.length - known.runs.length;
  const behind = known.lines.filter(({ fromRun }) => fromRun + shift >= to);
  return [
    ...before,
    ...measure(from, to).slice(0, -1), // the last one is begun by the line break
    ...(shift === 0 ? behind : behind.map((line) => moveLine(line, shift))),
  ];
}

const moveLine = (line: MeasuredLine, shift: number): MeasuredLine => ({
  ...line,
  fromRun: line.fromRun + shift,
  toRun: line.toRun + shift,
});
