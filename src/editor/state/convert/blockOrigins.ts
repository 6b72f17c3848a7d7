import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import type { TextFormatting } from "../../../model/formatting";
import type { Paragraph } from "../../../model/paragraph";
import type { TableCell, TableRow } from "../../../model/table";

/**
 * Where nodes come from. Nodes never change, so one that is still there stands for a block that the
 * author did not touch.
 */
export interface BlockOrigin {
  readonly block: BlockContent;
  /** Several when the block held page breaks or text boxes. */
  readonly nodes: readonly Node[];
  /** What the runs of a paragraph took over from its style and table. */
  readonly inherited?: TextFormatting | undefined;
  /** The blocks of the same list, in order. */
  readonly siblings: BlockOrigin[];
  foundBy: FoundBlocks | undefined;
}

/** The blocks that a walk over the nodes has found. In a long book a set of them would take too long. */
export class FoundBlocks {
  add(origin: BlockOrigin): void {
    origin.foundBy = this;
  }

  has = (origin: BlockOrigin): boolean => origin.foundBy === this;
}

export type ParagraphOrigin = BlockOrigin & Readonly<{ block: Paragraph }>;

export const isParagraphOrigin = (origin: BlockOrigin): origin is ParagraphOrigin =>
  origin.block.type === "paragraph";

const blockOrigins = new WeakMap<object, BlockOrigin>();

export type ConvertedBlock = Pick<BlockOrigin, "block" | "nodes" | "inherited">;

/**
 * Takes all blocks of one list and returns their nodes. The rest of a text whose beginning is being
 * edited already goes into the same list: that of `beginning`.
 */
export function rememberBlocks(converted: readonly ConvertedBlock[], beginning?: Node): Node[] {
  const siblings = (beginning && siblingsIn(beginning)) ?? [];
  for (const { block, nodes, inherited } of converted) {
    const origin: BlockOrigin = { block, nodes, inherited, siblings, foundBy: undefined };
    siblings.push(origin);
    for (const node of nodes) remember(blockOrigins, node, origin);
  }
  return converted.flatMap(({ nodes }) => nodes);
}

/** The block that a node was made from, also when the author has changed the node since. */
export const originOf = (node: Node): BlockOrigin | undefined => recall(blockOrigins, node);

/** The blocks of a paragraph to which the author has joined others. */
export const originsOf = (node: Node): readonly BlockOrigin[] =>
  node.attrs._origins?.flatMap((key: object) => blockOrigins.get(key) ?? []) ?? [];

/**
 * The nodes of a text as it was read, also those that have followed its beginning since. Undefined for an empty
 * one.
 */
export const nodesAsRead = (text: Node): readonly Node[] | undefined =>
  siblingsIn(text)?.flatMap(({ nodes }) => nodes);

const siblingsIn = ({ children }: Node): BlockOrigin[] | undefined =>
  children.map(originOf).find(Boolean)?.siblings;

/** The blocks of documents in which nothing was changed yet: maybe none, while a document has a node. */
export const untouchedDocs = new WeakMap<Node, readonly BlockContent[]>();

type PartOrigin<Part extends TableRow | TableCell> = Readonly<{ part: Part; node: Node }>;

const rowOrigins = new WeakMap<object, PartOrigin<TableRow>>();
const cellOrigins = new WeakMap<object, PartOrigin<TableCell>>();

export const rememberRow = (node: Node, part: TableRow) =>
  remember(rowOrigins, node, { part, node });
export const rememberCell = (node: Node, part: TableCell) =>
  remember(cellOrigins, node, { part, node });
export const rowOriginOf = (node: Node) => recall(rowOrigins, node);
export const cellOriginOf = (node: Node) => recall(cellOrigins, node);

function remember<Origin>(origins: WeakMap<object, Origin>, node: Node, origin: Origin): Node {
  origins.set(node, origin).set(keyOf(node), origin);
  return node;
}

/** Most nodes are still the ones that were made: they are found at once. */
const recall = <Origin>(origins: WeakMap<object, Origin>, node: Node): Origin | undefined =>
  origins.get(node) ?? origins.get(keyOf(node));

const keyOf = (node: Node): object => node.attrs._origins?.[0] ?? node;
