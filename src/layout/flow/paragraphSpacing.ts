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
 * The block at `index` without the space that contextual spacing takes from it: a copy, since the
 * next layout starts from the blocks as they are. A block that loses nothing is returned itself.
 */
export function withContextualSpacing(
  blocks: readonly FlowBlock[],
  index: number,
): FlowBlock | undefined {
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
