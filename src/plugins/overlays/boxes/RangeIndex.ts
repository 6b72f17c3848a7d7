import { moveRange, type TextChange, type TextRange } from "../text/textChange";

/** Where a range stands now. */
export interface PlacedRange<Range> extends TextRange {
  range: Range;
}

/** Finds among thousands of ranges the few that touch a stretch of text. */
export class RangeIndex<Range extends TextRange> {
  private readonly ranges: readonly Range[];
  /** How far the ranges reach up to each one. Unlike their ends, these never go back. */
  private readonly reach: Uint32Array;

  constructor(ranges: readonly Range[]) {
    this.ranges = ranges.toSorted((a, b) => a.from - b.from);
    this.reach = new Uint32Array(ranges.length);
    let end = 0;
    for (const [index, { to }] of this.ranges.entries()) {
      end = Math.max(end, to);
      this.reach[index] = end;
    }
  }

  /** In the order of the text. `change` is what has happened to it since the ranges were found. */
  find({ from, to }: TextRange, change: TextChange | null): PlacedRange<Range>[] {
    const start = change ? toOldPosition(from, change, change.from) : from;
    const end = change ? toOldPosition(to, change, change.oldTo) : to;
    const found: PlacedRange<Range>[] = [];
    for (let index = this.findFirst(start); index < this.ranges.length; index++) {
      const range = this.ranges[index];
      if (!range || range.from > end) break;
      const place = change ? moveRange(range, change) : range;
      if (place && place.to > from && place.from < to) {
        found.push({ from: place.from, to: place.to, range });
      }
    }
    return found;
  }

  /** The first range that can reach to `pos`. */
  private findFirst(pos: number): number {
    let first = 0;
    let end = this.reach.length;
    while (first < end) {
      const middle = (first + end) >> 1;
      if ((this.reach[middle] ?? 0) < pos) first = middle + 1;
      else end = middle;
    }
    return first;
  }
}

/** `within` stands for what lies inside the change. */
function toOldPosition(pos: number, { from, oldTo, newTo }: TextChange, within: number): number {
  if (pos <= from) return pos;
  return pos >= newTo ? pos - newTo + oldTo : within;
}
