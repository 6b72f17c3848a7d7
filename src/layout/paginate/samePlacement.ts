import { formattingEquals } from "../../model/formattingEquals";
import { findDifference } from "../flow/findDifference";
import type { FlowBlock, FlowParagraphAttrs, FlowTableRow } from "../flow/flowBlock";
import type {
  BlockMeasure,
  MeasuredLine,
  TableCellMeasure,
  TableRowMeasure,
} from "../measure/blockMeasure";
import { findNoteReferences } from "./noteHeights";

export interface MeasuredBlocks {
  blocks: readonly FlowBlock[];
  measures: readonly BlockMeasure[];
}

/** From `start` to `end` the blocks or their measures are other records than before. */
export function findChangedRecords(now: MeasuredBlocks, before: MeasuredBlocks) {
  const text = findDifference(now.blocks, before.blocks);
  const lines = findDifference(now.measures, before.measures);
  return { start: Math.min(text.start, lines.start), end: Math.max(text.end, lines.end) };
}

/**
 * From `start` to `end` the paginator may place the blocks otherwise than before; null when it places
 * all alike. Only the changed records are compared.
 */
export function findOtherPlacements(
  now: MeasuredBlocks,
  before: MeasuredBlocks,
  changed: { start: number; end: number },
): { start: number; end: number } | null {
  const shift = now.blocks.length - before.blocks.length;
  let { start, end } = changed;
  const endOfBoth = Math.min(end, end - shift);
  while (start < endOfBoth && isPlacedAlike(now, start, before, start)) start++;
  if (start === end && shift === 0) return null;
  const leastEnd = start + Math.max(shift, 0);
  while (end > leastEnd && isPlacedAlike(now, end - 1, before, end - 1 - shift)) end--;
  return { start, end };
}

function isPlacedAlike(
  now: MeasuredBlocks,
  index: number,
  before: MeasuredBlocks,
  indexBefore: number,
): boolean {
  const a = now.blocks[index];
  const b = before.blocks[indexBefore];
  const measureA = now.measures[index];
  const measureB = before.measures[indexBefore];
  if (a === b && measureA === measureB) return true;
  if (!a || !b || !measureA || !measureB) return false;
  return (
    (a === b || wantSamePlace(a, b)) &&
    (measureA === measureB || takeSameRoom(measureA, measureB)) &&
    isSameRecord(findNoteReferences(a, measureA), findNoteReferences(b, measureB))
  );
}

/** Compares all that pagination reads of a block: neither its text nor its position. */
function wantSamePlace(a: FlowBlock, b: FlowBlock): boolean {
  if (a.kind === "paragraph" && b.kind === "paragraph") {
    return a.attrs === b.attrs || formattingEquals(placingOf(a.attrs), placingOf(b.attrs));
  }
  if (a.kind === "table" && b.kind === "table") {
    return (
      a.rows.length === b.rows.length &&
      a.justification === b.justification &&
      a.indent === b.indent &&
      a.rows.every((row, index) => isSplitAlike(row, b.rows[index])) &&
      isSameRecord(a.floating, b.floating)
    );
  }
  if (a.kind === "image" && b.kind === "image") return isSameRecord(a.anchor, b.anchor);
  if (a.kind === "sectionBreak" && b.kind === "sectionBreak") return a.type === b.type;
  return a.kind === b.kind;
}

const isSplitAlike = (a: FlowTableRow, b: FlowTableRow | undefined) =>
  a.cantSplit === b?.cantSplit &&
  a.isRepeated === b?.isRepeated &&
  a.heightRule === b?.heightRule &&
  a.cells.length === b?.cells.length &&
  a.cells.every((cell, index) => cell.rowSpan === b.cells[index]?.rowSpan);

/** Whatever is said of a paragraph may matter, but for the marker of a list: an item may renumber a whole book. */
const placingOf = ({ listMarker, ...attrs }: FlowParagraphAttrs = {}) => attrs;

/** For small, flat records that one converter makes. */
const isSameRecord = (a: object | undefined, b: object | undefined) =>
  a === b || JSON.stringify(a) === JSON.stringify(b);

function takeSameRoom(a: BlockMeasure, b: BlockMeasure): boolean {
  if (a.kind === "paragraph" && b.kind === "paragraph") {
    return (
      a.startsPage === b.startsPage &&
      a.lines.length === b.lines.length &&
      a.lines.every((line, index) => isAsHigh(line, b.lines[index]))
    );
  }
  if (a.kind === "table" && b.kind === "table") {
    return (
      a.totalWidth === b.totalWidth &&
      a.rows.length === b.rows.length &&
      a.rows.every((row, index) => isSameRow(row, b.rows[index]))
    );
  }
  if (a.kind === "image" && b.kind === "image") {
    return a.width === b.width && a.height === b.height;
  }
  return a.kind === b.kind;
}

/** A row can be cut between the lines of its cells. */
const isSameRow = (a: TableRowMeasure, b: TableRowMeasure | undefined) =>
  a.height === b?.height &&
  a.cells.length === b.cells.length &&
  a.cells.every((cell, index) => isSameCell(cell, b.cells[index]));

const isSameCell = (a: TableCellMeasure, b: TableCellMeasure | undefined) =>
  a === b ||
  (a.height === b?.height &&
    a.blocks.length === b.blocks.length &&
    a.blockTops.every((top, index) => top === b.blockTops[index]) &&
    a.blocks.every((block, index) => {
      const other = b.blocks[index];
      return block === other || (other !== undefined && takeSameRoom(block, other));
    }));

const isAsHigh = (a: MeasuredLine, b: MeasuredLine | undefined) =>
  a.lineHeight === b?.lineHeight && a.spaceBelow === b.spaceBelow;
