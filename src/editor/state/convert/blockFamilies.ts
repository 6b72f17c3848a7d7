import type { Node } from "prosemirror-model";
import { type BlockOrigin, type FoundBlocks, originOf, originsOf } from "./blockOrigins";
import { once } from "./once";

/** The nodes that came of one block, in order; a new node is alone. */
export type BlockFamily = Readonly<{
  /** The block, and those that were joined to it; none for a new node. */
  origins: readonly BlockOrigin[];
  /** The block itself stands elsewhere. */
  isCopy: boolean;
  /** The place of the first node among its siblings. */
  index: number;
  nodes: readonly FamilyNode[];
}>;

/** `offset` counts from the first node of its family. */
export type FamilyNode = Readonly<{ node: Node; offset: number }>;

type EditedNode = Readonly<{ node: Node; index: number }>;

/**
 * Finds out which blocks the edited nodes came of. `present` are the blocks that other nodes stand for;
 * those of the families join them.
 */
export function findFamilies(
  edited: readonly EditedNode[],
  siblings: readonly BlockOrigin[],
  present: FoundBlocks,
): readonly BlockFamily[] {
  const members = new Map<BlockOrigin, EditedNode[]>();
  const others: EditedNode[] = [];
  for (const one of edited) {
    const origin = originOf(one.node);
    if (!origin || present.has(origin)) others.push(one);
    else members.set(origin, [...(members.get(origin) ?? []), one]);
  }
  const families: BlockFamily[] = [];
  const byId = once(
    () => new Map(siblings.map((one) => ["paraId" in one.block && one.block.paraId, one])),
  );
  for (const one of others) {
    // What was pasted is known by its id: it was cut, or it is a copy.
    const { paraId } = one.node.attrs;
    const origin = originOf(one.node) ?? (paraId ? byId().get(paraId) : undefined);
    const isCopy = origin !== undefined && (present.has(origin) || members.has(origin));
    if (origin && !isCopy) members.set(origin, [one]);
    else families.push({ origins: origin ? [origin] : [], isCopy, ...inPlace([one]) });
  }
  for (const origin of members.keys()) present.add(origin);
  for (const [origin, nodes] of members) {
    const sources = new Set(nodes.flatMap(({ node }) => originsOf(node)));
    const joined = [...sources].filter((source) => !present.has(source));
    families.push({ origins: [origin, ...joined], isCopy: false, ...inPlace(nodes) });
  }
  return families;
}

function inPlace(nodes: readonly EditedNode[]): Pick<BlockFamily, "index" | "nodes"> {
  const start = nodes[0]?.index ?? 0;
  return { index: start, nodes: nodes.map(({ node, index }) => ({ node, offset: index - start })) };
}
