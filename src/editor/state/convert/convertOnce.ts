import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import type { BlockEdit } from "./blockEdits";
import type { Conversion } from "./conversion";

/** A block and the place of the node that it stands for. */
export type PlacedBlock<Block extends BlockContent = BlockContent> = Readonly<{
  index: number;
  block: Block;
}>;

/** What an edit was converted from, and what became of it. `start` is the place of its first node. */
type Result = Readonly<{
  key: readonly unknown[];
  start: number;
  blocks: readonly PlacedBlock[];
}>;

const results = new WeakMap<Node, Result>();

/**
 * Converts edited nodes, or gives back what they became the last time: otherwise every pause in
 * typing would convert all of the day's writing again.
 */
export function convertOnce(
  edit: BlockEdit,
  { resolver, isRepeatedId, textFormatOfCell }: Conversion,
  convert: () => readonly PlacedBlock[],
): readonly PlacedBlock[] {
  const { origins, isCopy, nodes } = edit;
  const [placed] = nodes;
  if (!placed) return [];
  const { node: first, index: start } = placed;
  // A pasted paragraph loses its id when it is pasted once more.
  const isRepeated = origins.length === 0 && isRepeatedId(first.attrs.paraId ?? null);
  const key = [
    resolver,
    isCopy,
    isRepeated,
    origins.length === 0 && JSON.stringify(textFormatOfCell?.()),
    ...origins,
    ...nodes.flatMap(({ node, index }) => [node, index - start]),
  ];
  const known = results.get(first);
  if (known?.key.length === key.length && known.key.every((one, place) => one === key[place])) {
    const shift = start - known.start;
    return known.blocks.map(({ index, block }) => ({ index: index + shift, block }));
  }
  const blocks = convert();
  if (canBeKept(edit)) results.set(first, { key, start, blocks });
  return blocks;
}

export const canBeKept = ({ nodes, origins }: BlockEdit): boolean =>
  !nodes.some(({ node }) => dependsOnOthers(node)) &&
  !origins.some((origin) => origin.nodes.some(dependsOnOthers));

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
