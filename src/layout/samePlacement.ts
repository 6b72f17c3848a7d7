/*
 * Compares two lists of measured blocks, from the front and from the back, to find how much of the
 * page layout still holds after a change. Two blocks match when the block, its measure and its
 * note references would lead to the same placement, even if the text differs. Identical objects
 * are accepted at once, so the comparison in depth is left for blocks that were made anew. Tables
 * are followed down through rows and cells, and inner tables by recursion.
 */
import type { BlockMeasure, MeasuredLine, TableCellMeasure, TableRowMeasure } from "./blockMeasure";
import type { FlowBlock, FlowParagraphAttrs, FlowTableRow } from "./flowBlock";
import { findNoteReferences } from "./noteHeights";

export interface MeasuredBlocks {
  blocks: readonly FlowBlock[];
  measures: readonly BlockMeasure[];
}

/**
 * How many blocks from the start and how many from the end the paginator would treat as before.
 * Where neighbours are alike, the two stretches overlap.
 */
export function countSamePlacements(now: MeasuredBlocks, before: MeasuredBlocks) {
  const count = Math.min(now.blocks.length, before.blocks.length);
  // Counted from the back, equal blocks differ in index by this much: with 5 blocks now and 4
  // before, the last ones are 4 and 4 - 1 = 3.
  const shift = now.blocks.length - before.blocks.length;
  let fromStart = 0;
  while (fromStart < count && isPlacedAlike(now, fromStart, before, fromStart)) fromStart++;
  // Nothing moved, so the walk from the back would only repeat the work.
  if (fromStart === count && shift === 0) return { fromStart, fromEnd: count };
  let fromEnd = 0;
  let index = now.blocks.length - 1;
  // The limit is `count` alone, not what `fromStart` left over. Going from two like blocks to
  // three gives 2 and 2, more than the three there are, so the counts must not simply be added up.
  while (fromEnd < count && isPlacedAlike(now, index, before, index - shift)) {
    fromEnd++;
    index--;
  }
  return { fromStart, fromEnd };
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
  // The cheap test for identity stands first in each pair. Equal room is not enough: the note
  // references must agree as well, so moving one to another line breaks the match.
  return (
    (a === b || wantSamePlace(a, b)) &&
    (measureA === measureB || takeSameRoom(measureA, measureB)) &&
    isSameRecord(findNoteReferences(a, measureA), findNoteReferences(b, measureB))
  );
}

/** Compares all that pagination reads of a block: neither its text nor its position. */
function wantSamePlace(a: FlowBlock, b: FlowBlock): boolean {
  if (a.kind === "paragraph" && b.kind === "paragraph") {
    // Missing `attrs` count as empty ones, equal to attributes that leave all the compared fields
    // unset.
    return a.attrs === b.attrs || haveSameSpacing(a.attrs ?? {}, b.attrs ?? {});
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

/**
 * A missing row `b` gives false, because its `cells.length` is then undefined. Spans count since a
 * cell across rows ties them together.
 */
const isSplitAlike = (a: FlowTableRow, b: FlowTableRow | undefined) =>
  a.cantSplit === b?.cantSplit &&
  a.isRepeated === b?.isRepeated &&
  a.heightRule === b?.heightRule &&
  a.cells.length === b?.cells.length &&
  a.cells.every((cell, index) => cell.rowSpan === b.cells[index]?.rowSpan);

/**
 * `styleId` matters because contextual spacing drops the space between paragraphs of the same
 * style. Whatever is not listed here, such as alignment, does not break a match.
 */
const haveSameSpacing = (a: FlowParagraphAttrs, b: FlowParagraphAttrs) =>
  a.spacing?.before === b.spacing?.before &&
  a.spacing?.after === b.spacing?.after &&
  a.pageBreakBefore === b.pageBreakBefore &&
  a.keepNext === b.keepNext &&
  a.keepLines === b.keepLines &&
  a.widowControl === b.widowControl &&
  a.contextualSpacing === b.contextualSpacing &&
  isSameRecord(a.borders, b.borders) &&
  a.styleId === b.styleId;

/** For small, flat records that one converter makes. */
const isSameRecord = (a: object | undefined, b: object | undefined) =>
  a === b || JSON.stringify(a) === JSON.stringify(b);

/**
 * Only sizes are compared, not what fills them: two paragraphs with lines of 20 and 20 are alike
 * whatever they say, but 20 and 20 differ from a single line of 40.
 */
function takeSameRoom(a: BlockMeasure, b: BlockMeasure): boolean {
  if (a.kind === "paragraph" && b.kind === "paragraph") {
    return (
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

/**
 * Equal cell heights can hide blocks that moved inside, and that would shift the places where the
 * row can be cut; hence the tops are compared too.
 */
const isSameCell = (a: TableCellMeasure, b: TableCellMeasure | undefined) =>
  a.height === b?.height &&
  a.blocks.length === b.blocks.length &&
  a.blockTops.every((top, index) => top === b.blockTops[index]) &&
  a.blocks.every((block, index) => {
    const other = b.blocks[index];
    // Calls back into `takeSameRoom`, which is how inner tables are reached.
    return block === other || (other !== undefined && takeSameRoom(block, other));
  });

const isAsHigh = (a: MeasuredLine, b: MeasuredLine | undefined) =>
  a.lineHeight === b?.lineHeight && a.spaceBelow === b.spaceBelow;
