import type { TextRange } from "../text/textChange";
import type { Box, PaintedLine } from "./PaintedLine";
import type { PaintedText } from "./PaintedTextReader";
import type { PlacedRange } from "./RangeIndex";

export interface RangeBox<Range> extends Box {
  range: Range;
  line: PaintedLine;
}

/** One box for all that a range covers of a line. `ranges` are in text order. */
export function listBoxes<Range extends TextRange>(
  { runs, measure }: PaintedText,
  ranges: readonly PlacedRange<Range>[],
): RangeBox<Range>[] {
  const boxes: RangeBox<Range>[] = [];
  let first = 0;
  let posBefore = 0;
  for (const run of runs) {
    // Text that stands beside the column is painted after it.
    if (run.from < posBefore) first = 0;
    posBefore = run.from;
    while ((ranges[first]?.to ?? Number.MAX_SAFE_INTEGER) <= run.from) first++;
    for (let next = first; next < ranges.length; next++) {
      const place = ranges[next];
      if (!place || place.from >= run.to) break;
      if (place.to <= run.from) continue;
      const { line } = run;
      const { range } = place;
      const box = { ...run.getBox(place, measure), range, line };
      const last = boxes.at(-1);
      if (last?.range === range && last.line === line) boxes[boxes.length - 1] = join(last, box);
      else boxes.push(box);
    }
  }
  return boxes;
}

/** The text of a line can stand in several formats. */
function join<Range>(a: RangeBox<Range>, b: RangeBox<Range>): RangeBox<Range> {
  const x = Math.min(a.x, b.x);
  const y = Math.min(a.y, b.y);
  const width = Math.max(a.x + a.width, b.x + b.width) - x;
  const height = Math.max(a.y + a.height, b.y + b.height) - y;
  return { ...a, x, y, width, height };
}
