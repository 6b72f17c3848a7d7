import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import type { BlockFamily } from "./blockFamilies";
import type { Conversion } from "./conversion";

/** A block, and how far the node that it stands for is behind the first one of its family. */
export type FamilyBlock = Readonly<{ offset: number; block: BlockContent }>;

/** What made up a family, and what became of it. */
type Result = Readonly<{ key: readonly unknown[]; blocks: readonly FamilyBlock[] }>;

const results = new WeakMap<Node, Result>();

/**
 * Converts edited nodes, or gives back what they became the last time: otherwise every pause in
 * typing would convert all of the day's writing again.
 */
export function convertOnce(
  { origins, isCopy, nodes }: BlockFamily,
  { resolver, isRepeatedId }: Conversion,
  convert: () => readonly FamilyBlock[],
): readonly FamilyBlock[] {
  const [{ node: first } = { node: undefined }] = nodes;
  if (!first) return [];
  // A pasted paragraph loses its id when it is pasted once more.
  const isRepeated = origins.length === 0 && isRepeatedId(first.attrs.paraId ?? null);
  const key = [
    resolver,
    isCopy,
    isRepeated,
    ...origins,
    ...nodes.flatMap(({ node, offset }) => [node, offset]),
  ];
  const known = results.get(first);
  if (known?.key.length === key.length && known.key.every((one, place) => one === key[place])) {
    return known.blocks;
  }
  const blocks = convert();
  const shown = [...nodes.map(({ node }) => node), ...origins.flatMap((origin) => origin.nodes)];
  if (!shown.some(dependsOnOthers)) results.set(first, { key, blocks });
  return blocks;
}

/** Comments, moves and the numbers of new lists are a matter of the whole document. */
const dependsOnOthers = (node: Node): boolean =>
  node.marks.some(({ type }) => type === comment || type === insertion || type === deletion) ||
  (node.type === schema.nodes.paragraph && isInNewList(node)) ||
  node.children.some(dependsOnOthers);

const { comment, insertion, deletion } = schema.marks;

function isInNewList(paragraph: Node): boolean {
  const { listMarker, listIsBullet } = paragraphAttrs(paragraph);
  return listMarker === null && listIsBullet !== null;
}
