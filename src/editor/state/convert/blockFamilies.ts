import type { Node } from "prosemirror-model";
import type { Paragraph } from "../../../model/paragraph";
import { type BlockOrigin, findByParaId, originOf } from "./blockOrigins";

/** A node and its place among its siblings. */
export type PlacedNode = Readonly<{ node: Node; index: number }>;

export type ParagraphOrigin = BlockOrigin & Readonly<{ block: Paragraph }>;

/** The nodes that came of one block, in order. */
export type BlockFamily = Readonly<{
  origin: BlockOrigin;
  nodes: readonly PlacedNode[];
  /** The block itself stands elsewhere. */
  isCopy: boolean;
}>;

/**
 * Finds out which blocks the edited nodes came of. `isUntouched` tells the blocks that other nodes
 * stand for. A pasted paragraph is known by its id: it was cut, or it is a copy.
 */
export function findFamilies(
  edited: readonly PlacedNode[],
  siblings: readonly BlockOrigin[],
  isUntouched: (origin: BlockOrigin) => boolean,
): Readonly<{ families: readonly BlockFamily[]; newNodes: readonly PlacedNode[] }> {
  const members = new Map<BlockOrigin, PlacedNode[]>();
  const copies: BlockFamily[] = [];
  const newNodes: PlacedNode[] = [];
  const unknown: PlacedNode[] = [];
  for (const placed of edited) {
    const origin = originOf(placed.node);
    if (!origin) unknown.push(placed);
    else if (isUntouched(origin)) copies.push({ origin, nodes: [placed], isCopy: true });
    else members.set(origin, [...(members.get(origin) ?? []), placed]);
  }
  for (const placed of unknown) {
    const origin = findByParaId(siblings, placed.node.attrs.paraId);
    if (!origin) newNodes.push(placed);
    else if (isUntouched(origin) || members.has(origin)) {
      copies.push({ origin, nodes: [placed], isCopy: true });
    } else members.set(origin, [placed]);
  }
  const families = [...members].map(([origin, nodes]) => ({ origin, nodes, isCopy: false }));
  return { families: [...families, ...copies], newNodes };
}

/** Whether the nodes are those that the block was shown with, all of them and in place. */
export const isComplete = ({ origin, nodes }: BlockFamily) =>
  nodes.length === origin.nodes.length &&
  nodes.every(
    ({ node, index }, place) =>
      node === origin.nodes[place] && index === (nodes[0]?.index ?? 0) + place,
  );

const MAX_JOINED = 8;
const MAX_SAMPLE = 8;

/**
 * The paragraphs behind a family that are gone while some of their text stands in it: those that
 * the author joined to it, or the last one that a long deletion has cut.
 */
export function findJoined(
  { origin, nodes }: BlockFamily,
  isPresent: (origin: BlockOrigin) => boolean,
): ParagraphOrigin[] {
  const gone: BlockOrigin[] = [];
  for (let index = origin.index + 1; ; index++) {
    const next = origin.siblings[index];
    if (!next || isPresent(next)) break;
    gone.push(next);
  }
  if (gone.length === 0) return [];
  const text = nodes.map(({ node }) => node.textContent).join("\n");
  return [...gone.slice(0, MAX_JOINED), ...gone.slice(MAX_JOINED).slice(-1)]
    .filter(isParagraphOrigin)
    .filter((other) => {
      const own = other.nodes.map((node) => node.textContent).join("");
      const length = Math.min(MAX_SAMPLE, Math.ceil(own.length / 2));
      const samples = [own.slice(0, length), own.slice(own.length - length)];
      return own !== "" && samples.some((sample) => text.includes(sample));
    });
}

export const isParagraphOrigin = (origin: BlockOrigin): origin is ParagraphOrigin =>
  origin.block.type === "paragraph";
