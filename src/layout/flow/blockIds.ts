let lastNestedId = 0;

/** The id of a block inside a table. It may equal that of a top-level block. */
export const nextBlockId = () => `block-${++lastNestedId}`;

/** The id of the block that a top-level node of the editing document becomes. */
export const topLevelBlockId = (nodeIndex: number) => `block-${nodeIndex}`;

/** The index of the top-level node from which the block with that id comes. Only for such blocks. */
export const nodeIndexFromBlockId = (id: string) => Number.parseInt(id.slice("block-".length), 10);
