import { findDifference } from "../flow/findDifference";
import type { FlowParagraphAttrs, FlowRun } from "../flow/flowBlock";
import type { MeasuredLine } from "./blockMeasure";

/** How a paragraph was measured last. */
interface KnownLines {
  readonly runs: readonly FlowRun[];
  readonly width: number;
  readonly lines: readonly MeasuredLine[];
}

/** A paragraph of fewer runs is measured as quickly as it is compared. */
const MANY_RUNS = 50;

// By its attributes: that record stays the same while only the text of the paragraph changes.
let knownLines = new WeakMap<FlowParagraphAttrs, KnownLines>();

export function forgetLines(): void {
  knownLines = new WeakMap();
}

/**
 * The lines of a paragraph in a column of `width` pixels. A whole book can stand in one paragraph, so
 * only those are measured again that a change can have moved: `measure` gives the lines one by one,
 * from that which begins with the run `from`.
 */
export function renewLines(
  attrs: FlowParagraphAttrs,
  runs: readonly FlowRun[],
  width: number,
  measure: (from: number) => Iterable<MeasuredLine>,
): readonly MeasuredLine[] {
  if (runs.length < MANY_RUNS) return [...measure(0)];
  const known = knownLines.get(attrs);
  const lines = known?.width === width ? replaceLines(runs, known, measure) : [...measure(0)];
  knownLines.set(attrs, { runs, width, lines });
  return lines;
}

function replaceLines(
  runs: readonly FlowRun[],
  known: KnownLines,
  measure: (from: number) => Iterable<MeasuredLine>,
): readonly MeasuredLine[] {
  const { start, end } = findDifference(runs, known.runs);
  const shift = runs.length - known.runs.length;
  const first = findFirstChanged(known, start);
  const lines = known.lines.slice(0, first);
  let next = first;
  for (const line of measure(known.lines[first]?.fromRun ?? 0)) {
    // Behind the change, all goes on as before from the first line that begins where one did.
    const place = line.fromRun - shift;
    while ((known.lines[next]?.fromRun ?? place) < place) next++;
    const before = known.lines[next];
    if (line.fromRun > end && before?.fromRun === place && startsWithRun(before, line)) {
      return [...lines, ...moveLines(known.lines.slice(next), shift)];
    }
    lines.push(line);
  }
  return lines;
}

const startsWithRun = (...lines: readonly MeasuredLine[]) =>
  lines.every(({ fromChar }) => fromChar === 0);

/**
 * The first line that may end elsewhere when the runs from `changed` on are others. That depends on the
 * rest of a word, or on what stands behind a tab: on two full lines at most.
 */
function findFirstChanged({ lines, width }: KnownLines, changed: number): number {
  let first = lines.findLastIndex(
    ({ fromRun, fromChar }) => fromRun < changed || (fromRun === changed && fromChar === 0),
  );
  for (let distance = 0; first > 0; distance += lines[first]?.width ?? 0) {
    if (distance > 2 * width && lines[first]?.fromChar === 0) break;
    first--;
  }
  return Math.max(0, first);
}

const moveLines = (lines: readonly MeasuredLine[], shift: number) =>
  shift === 0
    ? lines
    : lines.map((line) => ({
        ...line,
        fromRun: line.fromRun + shift,
        toRun: line.toRun + shift,
      }));
