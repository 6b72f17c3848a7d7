import { sum } from "../../model/sum";
import type { FlowBlock } from "../flow/flowBlock";
import { getSpacingAfter, getSpacingBefore, withSharedSpacing } from "../flow/paragraphSpacing";
import { type BlockMeasure, getLinesHeight } from "../measure/blockMeasure";
import { countLinesOfStart } from "./layoutParagraph";
import { countHeadings } from "./layoutTable";
import { type FootnoteHeights, getNoteHeights } from "./noteHeights";

/** Neighbouring paragraphs that each want to stand on one page with the next. */
export interface KeepNextChain {
  startIndex: number;
  endIndex: number;
  memberIndices: number[];
  /** The block behind the chain, which has to start on its page; -1 when there is none. */
  anchorIndex: number;
}

/** The chain that begins with this block, if one does. */
export function findChain(
  blocks: readonly FlowBlock[],
  startIndex: number,
): KeepNextChain | undefined {
  if (!keepsNext(blocks[startIndex]) || isMidChain(blocks, startIndex)) return undefined;
  const memberIndices = [startIndex];
  let next = startIndex + 1;
  while (keepsNext(blocks[next])) memberIndices.push(next++);
  const anchorIndex = canAnchor(blocks[next]) ? next : -1;
  return { startIndex, endIndex: next - 1, memberIndices, anchorIndex };
}

/** Whether the block is in a chain that begins before it. */
export const isMidChain = (blocks: readonly FlowBlock[], index: number) =>
  keepsNext(blocks[index]) && keepsNext(blocks[index - 1]);

export const keepsNext = (block: FlowBlock | undefined) =>
  block?.kind === "paragraph" && block.attrs?.keepNext === true;

const canAnchor = (block: FlowBlock | undefined) =>
  block !== undefined &&
  block.kind !== "sectionBreak" &&
  block.kind !== "pageBreak" &&
  block.kind !== "columnBreak";

/** The room for the whole chain and the beginning of what follows it, without the space above it. */
export function calculateChainHeight(
  { memberIndices, startIndex, anchorIndex }: KeepNextChain,
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
): number {
  let height = 0;
  let spaceAbove = 0;
  for (const index of memberIndices) {
    const block = withSharedSpacing(blocks, index);
    const measure = measures[index];
    if (!block || measure?.kind !== "paragraph") continue;
    if (index > startIndex) height += Math.max(spaceAbove, getSpacingBefore(block));
    height += getLinesHeight(measure.lines);
    spaceAbove = getSpacingAfter(block);
  }
  const anchor = withSharedSpacing(blocks, anchorIndex);
  if (!anchor) return height;
  const space = Math.max(spaceAbove, getSpacingBefore(anchor));
  return height + space + getAnchorHeight(anchor, measures[anchorIndex]);
}

/** How high the notes are to which that text refers. */
export function calculateChainNotes(
  { memberIndices, anchorIndex }: KeepNextChain,
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
  footnoteHeights: FootnoteHeights | undefined,
): number {
  const indices = anchorIndex < 0 ? memberIndices : [...memberIndices, anchorIndex];
  const heights = indices.flatMap((index) => {
    const block = blocks[index];
    const measure = measures[index];
    if (!block || measure?.kind !== "paragraph") return [];
    const isAnchor = index === anchorIndex;
    const end = isAnchor ? countLinesOfStart(block, measure.lines) : measure.lines.length;
    return getNoteHeights(block, measure, footnoteHeights)?.slice(0, end) ?? [];
  });
  return sum(heights);
}

function getAnchorHeight(block: FlowBlock, measure: BlockMeasure | undefined): number {
  switch (measure?.kind) {
    case "paragraph": {
      const count = countLinesOfStart(block, measure.lines);
      return getLinesHeight(measure.lines, 0, count) - (measure.lines[count - 1]?.spaceBelow ?? 0);
    }
    case "table": {
      const headingCount = block.kind === "table" ? countHeadings(block) : 0;
      return sum(measure.rows.slice(0, headingCount + 1).map((row) => row.height));
    }
    case "image":
      return measure.height;
    default:
      return 0;
  }
}
