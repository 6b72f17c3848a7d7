import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import type { PlacedNode } from "./blockFamilies";
import type { BlockOrigin } from "./blockOrigins";
import type { Conversion } from "./conversion";
import type { StyleResolver } from "./styleResolver";

export type PlacedBlock = Readonly<{ index: number; block: BlockContent }>;

/** What edited nodes became, under the first of them. Places count from there. */
type Result = Readonly<{
  resolver: StyleResolver | undefined;
  nodes: readonly PlacedNode[];
  blocks: readonly PlacedBlock[];
}>;

const results = new WeakMap<Node, Result>();

/**
 * Converts edited nodes, or gives back what they became the last time: otherwise every pause in
 * typing would convert all of the day's writing again. `origins` are the blocks they came of.
 */
export function convertOnce(
  placed: readonly PlacedNode[],
  origins: readonly BlockOrigin[],
  { resolver, isRepeatedId }: Conversion,
  convert: () => readonly PlacedBlock[],
): readonly PlacedBlock[] {
  const [first] = placed;
  if (!first) return [];
  // A pasted paragraph loses its id when it is pasted once more.
  const isCopy = origins.length === 0 && isRepeatedId(first.node.attrs.paraId ?? null);
  const known = isCopy ? undefined : results.get(first.node);
  if (known?.resolver === resolver && known && isSameFamily(known.nodes, placed)) {
    return move(known.blocks, first.index);
  }
  const blocks = convert();
  const shown = [...placed.map(({ node }) => node), ...origins.flatMap(({ nodes }) => nodes)];
  if (!shown.some(dependsOnOthers)) {
    const nodes = placed.map(({ node, index }) => ({ node, index: index - first.index }));
    results.set(first.node, { resolver, nodes, blocks: move(blocks, -first.index) });
  }
  return blocks;
}

const move = (blocks: readonly PlacedBlock[], by: number) =>
  blocks.map(({ index, block }) => ({ index: index + by, block }));

const isSameFamily = (known: readonly PlacedNode[], placed: readonly PlacedNode[]) =>
  known.length === placed.length &&
  known.every(({ node, index }, place) => {
    const other = placed[place];
    return node === other?.node && index === other.index - (placed[0]?.index ?? 0);
  });

/** Comments, moves and the numbers of new lists are a matter of the whole document. */
const dependsOnOthers = (node: Node): boolean =>
  [comment, insertion, deletion].some((type) => type.isInSet(node.marks)) ||
  (node.type === schema.nodes.paragraph && isInNewList(node)) ||
  node.children.some(dependsOnOthers);

const { comment, insertion, deletion } = schema.marks;

function isInNewList(paragraph: Node): boolean {
  const { listMarker, listIsBullet } = paragraphAttrs(paragraph);
  return listMarker === null && listIsBullet !== null;
}
