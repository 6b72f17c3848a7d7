import type { FlowBlock, ParagraphBlock } from "./flowBlock";

export const getSpacingBefore = (block: FlowBlock) => spacingOf(block)?.before ?? 0;
export const getSpacingAfter = (block: FlowBlock) => spacingOf(block)?.after ?? 0;

const spacingOf = (block: FlowBlock) =>
  block.kind === "paragraph" ? block.attrs?.spacing : undefined;

/** Takes the space that paragraphs do not want beside their own style, in the blocks themselves. */
export function applyContextualSpacing(blocks: readonly FlowBlock[]): void {
  blocks.forEach((block, index) => {
    const spaced = withContextualSpacing(blocks, index);
    if (block.kind === "paragraph" && spaced?.kind === "paragraph") block.attrs = spaced.attrs;
  });
}

/**
 * The block at `index` with the space that its neighbours make of its own: a copy, since the next
 * layout starts from the blocks as they are. A block that keeps its own is returned itself.
 */
export function withSharedSpacing(
  blocks: readonly FlowBlock[],
  index: number,
): FlowBlock | undefined {
  const block = withContextualSpacing(blocks, index);
  if (block?.kind !== "paragraph" || !block.attrs?.spacing?.isAdded) return block;
  const { spacing, pageBreakBefore } = block.attrs;
  const above = pageBreakBefore ? undefined : withContextualSpacing(blocks, index - 1);
  const spaceAbove = above ? getSpacingAfter(above) : 0;
  if (spaceAbove === 0) return block;
  const before = spaceAbove + (spacing.before ?? 0);
  return { ...block, attrs: { ...block.attrs, spacing: { ...spacing, before } } };
}

/** Without the space that paragraphs do not want beside their own style. */
function withContextualSpacing(blocks: readonly FlowBlock[], index: number): FlowBlock | undefined {
  const block = blocks[index];
  if (block?.kind !== "paragraph" || !block.attrs?.contextualSpacing) return block;
  const { spacing } = block.attrs;
  const joinsAbove = isOfSameStyle(block, blocks[index - 1]);
  const joinsBelow = isOfSameStyle(block, blocks[index + 1]);
  if (!spacing || !(joinsAbove || joinsBelow)) return block;
  const before = joinsAbove ? 0 : spacing.before;
  const after = joinsBelow ? 0 : spacing.after;
  return { ...block, attrs: { ...block.attrs, spacing: { ...spacing, before, after } } };
}

const isOfSameStyle = ({ attrs }: ParagraphBlock, neighbour: FlowBlock | undefined) =>
  neighbour?.kind === "paragraph" && neighbour.attrs?.styleId === attrs?.styleId;
