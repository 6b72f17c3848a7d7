import type { BlockMeasure } from "./blockMeasure";
import type { FlowBlock } from "./flowBlock";
import { getHeightOfStart } from "./layoutParagraph";
import { getSpacingAfter, getSpacingBefore, withContextualSpacing } from "./paragraphSpacing";

/** Neighbouring paragraphs that each want to stand on one page with the next. */
export interface KeepNextChain {
  startIndex: number;
  endIndex: number;
  memberIndices: number[];
  /** The block behind the chain, which has to start on its page; -1 when there is none. */
  anchorIndex: number;
}

/** The chains by their start index. */
export function computeKeepNextChains(blocks: readonly FlowBlock[]): Map<number, KeepNextChain> {
  const chains = new Map<number, KeepNextChain>();
  for (let startIndex = 0; startIndex < blocks.length; startIndex++) {
    if (!keepsNext(blocks[startIndex])) continue;
    const memberIndices = [startIndex];
    let next = startIndex + 1;
    while (keepsNext(blocks[next])) memberIndices.push(next++);
    const anchorIndex = canAnchor(blocks[next]) ? next : -1;
    chains.set(startIndex, { startIndex, endIndex: next - 1, memberIndices, anchorIndex });
    startIndex = next;
  }
  return chains;
}

const keepsNext = (block: FlowBlock | undefined) =>
  block?.kind === "paragraph" && block.attrs?.keepNext === true;

const canAnchor = (block: FlowBlock | undefined) =>
  block !== undefined &&
  block.kind !== "sectionBreak" &&
  block.kind !== "pageBreak" &&
  block.kind !== "columnBreak";

/** All members but the first of every chain. */
export function getMidChainIndices(chains: ReadonlyMap<number, KeepNextChain>): Set<number> {
  const indices = new Set<number>();
  for (const { memberIndices } of chains.values()) {
    for (const index of memberIndices.slice(1)) indices.add(index);
  }
  return indices;
}

/** The room for the whole chain and the beginning of what follows it, without the space above it. */
export function calculateChainHeight(
  { memberIndices, startIndex, anchorIndex }: KeepNextChain,
  blocks: readonly FlowBlock[],
  measures: readonly BlockMeasure[],
): number {
  let height = 0;
  let spaceAbove = 0;
  for (const index of memberIndices) {
    const block = withContextualSpacing(blocks, index);
    const measure = measures[index];
    if (!block || measure?.kind !== "paragraph") continue;
    if (index > startIndex) height += Math.max(spaceAbove, getSpacingBefore(block));
    for (const line of measure.lines) height += line.lineHeight;
    spaceAbove = getSpacingAfter(block);
  }
  const anchor = withContextualSpacing(blocks, anchorIndex);
  if (!anchor) return height;
  const space = Math.max(spaceAbove, getSpacingBefore(anchor));
  return height + space + getAnchorHeight(anchor, measures[anchorIndex]);
}

function getAnchorHeight(block: FlowBlock, measure: BlockMeasure | undefined): number {
  switch (measure?.kind) {
    case "paragraph":
      return getHeightOfStart(block, measure.lines);
    case "table":
      return measure.rows[0]?.height ?? 0;
    case "image":
      return measure.height;
    default:
      return 0;
  }
}
