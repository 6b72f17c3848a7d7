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
  /** How far floating objects push the line in. */
  leftOffset?: number;
  rightOffset?: number;
}

export interface ParagraphMeasure {
  kind: "paragraph";
  lines: readonly MeasuredLine[];
  totalHeight: number;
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
  width: number;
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
