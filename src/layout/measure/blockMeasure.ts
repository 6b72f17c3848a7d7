/** What measuring says of a `FlowBlock`, by the block's kind. All lengths are CSS pixels. */
export type BlockMeasure = ParagraphMeasure | TableMeasure | ImageMeasure | BreakMeasure;

/** A line covers all runs from `fromRun` to `toRun`; only its first and last text run are cut. */
export interface MeasuredLine {
  fromRun: number;
  fromChar: number;
  toRun: number;
  /** Exclusive. */
  toChar: number;
  width: number;
  ascent: number;
  descent: number;
  lineHeight: number;
  /**
   * The part of the line's height that lies above its text, beside a wide floating object. Below 0 for
   * text that stands beside the line before it, on the other side of an object.
   */
  spaceAbove?: number;
  /** The part of the line's height that lies below its text and may hang over the foot of a page. */
  spaceBelow?: number;
  /** How far floating objects push the line in. */
  leftOffset?: number;
  rightOffset?: number;
}

export interface ParagraphMeasure {
  kind: "paragraph";
  lines: readonly MeasuredLine[];
  totalHeight: number;
  /** It goes to the next page even where the one before has room for it. */
  startsPage?: boolean;
}

export interface TableMeasure {
  kind: "table";
  rows: readonly TableRowMeasure[];
  columnWidths: readonly number[];
  totalWidth: number;
  totalHeight: number;
}

export interface TableRowMeasure {
  cells: readonly TableCellMeasure[];
  height: number;
}

export interface TableCellMeasure {
  blocks: readonly BlockMeasure[];
  /** Where the text of each block begins, below the top of the cell's content. */
  blockTops: readonly number[];
  contentHeight: number;
  width: number;
  /** With the space around the content. */
  height: number;
  colSpan?: number;
  rowSpan?: number;
}

export interface ImageMeasure {
  kind: "image";
  width: number;
  height: number;
}

export interface BreakMeasure {
  kind: "pageBreak" | "columnBreak" | "sectionBreak";
}

/** The height of the lines from `from` up to `to`. */
export function getLinesHeight(
  lines: readonly MeasuredLine[],
  from = 0,
  to = lines.length,
): number {
  let height = 0;
  for (let index = from; index < to; index++) height += lines[index]?.lineHeight ?? 0;
  return height;
}
