import type { SourceHolder, SourceNode, SourceStretch } from "../../model/source";
import { joinFragments } from "./joinFragments";
import { leavesIn } from "./leavesIn";
import { tagsAround } from "./partText";

/** A block to write, and where what it was made of stands in the file. */
export type BlockXml = Readonly<{ xml: string; place?: SourceStretch | undefined }>;

/**
 * What an element of `source` holds when `blocks` take the place of the records that were read from it. A
 * block with a place stands there, as long as it has not moved among the others.
 */
export function placeBlocks(
  source: string,
  element: SourceHolder,
  blocks: readonly BlockXml[],
): readonly string[] {
  const leaves = leavesIn(source, element, (node: SourceNode) => {
    if (node.type !== "wrapper") return undefined;
    const [startTag, endTag] = tagsAround(node, source);
    return { ...node, wrapper: { startTag, properties: "", endTag, owner: node } };
  });
  const byPlace = new Map<SourceStretch | undefined, (typeof leaves)[number]>(
    leaves.flatMap((leaf) => (leaf.node ? [[leaf.node, leaf]] : [])),
  );
  const inOrder = findInOrder(blocks, (block) => byPlace.get(block.place)?.start);
  const fragments = blocks.map((block) => {
    const leaf = inOrder.has(block) ? byPlace.get(block.place) : undefined;
    return { ...leaf, xml: block.xml, wrapIn: leaf?.wrappers };
  });
  const replaced = new Set<SourceStretch | undefined>(blocks.map(({ place }) => place));
  const records = leaves.filter(({ node }) => isRecord(node));
  return joinFragments(fragments, {
    leaves: leaves.filter(({ node }) => !isRecord(node) && !(node && replaced.has(node))),
    knownOwners: new Set(records.flatMap(({ wrappers }) => wrappers.map(({ owner }) => owner))),
  });
}

const isRecord = (node: SourceNode | undefined) =>
  node?.type === "paragraph" || node?.type === "table";

/** The most items that can keep their places when each must stand behind the one before. */
function findInOrder<Item>(
  items: readonly Item[],
  startOf: (item: Item) => number | undefined,
): ReadonlySet<Item> {
  type Chain = Readonly<{ item: Item; start: number; before: Chain | undefined }>;
  // chains[n] is the chain of n + 1 items that ends earliest in the file.
  const chains: Chain[] = [];
  for (const item of items) {
    const start = startOf(item);
    if (start === undefined) continue;
    const length = chains.findLastIndex((chain) => chain.start < start) + 1;
    // Of several items with one place the first has it.
    if (chains[length]?.start !== start) {
      chains[length] = { item, start, before: chains[length - 1] };
    }
  }
  const inOrder = new Set<Item>();
  for (let chain = chains.at(-1); chain; chain = chain.before) inOrder.add(chain.item);
  return inOrder;
}
