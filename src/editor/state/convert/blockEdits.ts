import type { Node } from "prosemirror-model";
import { type BlockOrigin, type FoundBlocks, originOf, originsOf } from "./blockOrigins";
import { once } from "./once";

/** What has become of one block: the nodes that came of it, in order. A new node is alone. */
export type BlockEdit<Origin extends BlockOrigin = BlockOrigin> = Readonly<{
  /** The block, and those that were joined to it; none for a new node. */
  origins: readonly Origin[];
  /** The block itself stands elsewhere. */
  isCopy: boolean;
  nodes: readonly PlacedNode[];
}>;

/** A node and its place among its siblings. */
export type PlacedNode = Readonly<{ node: Node; index: number }>;

/**
 * Finds out which blocks the edited nodes came of. `present` are the blocks that other nodes stand for;
 * those of the edits join them.
 */
export function findEdits(
  edited: readonly PlacedNode[],
  siblings: readonly BlockOrigin[],
  present: FoundBlocks,
): readonly BlockEdit[] {
  const nodesOf = new Map<BlockOrigin, PlacedNode[]>();
  const others: PlacedNode[] = [];
  for (const one of edited) {
    const origin = originOf(one.node);
    if (!origin || present.has(origin)) others.push(one);
    else nodesOf.set(origin, [...(nodesOf.get(origin) ?? []), one]);
  }
  const edits: BlockEdit[] = [];
  const byId = once(
    () => new Map(siblings.map((one) => ["paraId" in one.block && one.block.paraId, one])),
  );
  for (const one of others) {
    // What was pasted is known by its id: it was cut, or it is a copy.
    const { paraId } = one.node.attrs;
    const origin = originOf(one.node) ?? (paraId ? byId().get(paraId) : undefined);
    const isCopy = origin !== undefined && (present.has(origin) || nodesOf.has(origin));
    if (origin && !isCopy) nodesOf.set(origin, [one]);
    else edits.push({ origins: origin ? [origin] : [], isCopy, nodes: [one] });
  }
  for (const origin of nodesOf.keys()) present.add(origin);
  for (const [origin, nodes] of nodesOf) {
    const sources = new Set(nodes.flatMap(({ node }) => originsOf(node)));
    const joined = [...sources].filter((source) => !present.has(source));
    edits.push({ origins: [origin, ...joined], isCopy: false, nodes });
  }
  return edits;
}
