import type { Node } from "prosemirror-model";
import type { BlockContent } from "../../../model/document";
import type { TextFormatting } from "../../../model/formatting";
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
  readonly inherited?: TextFormatting;
  /** The blocks of the same list, in order, and the place of this one among them. */
  readonly siblings: BlockOrigin[];
  readonly index: number;
  /** The last walk over the nodes that gave the block back; none may do so twice. */
  givenBackIn?: object;
}

export type ConvertedBlock = Pick<BlockOrigin, "block" | "nodes" | "inherited">;

const blockOrigins = new WeakMap<object, BlockOrigin>();

/**
 * Takes all blocks of one list and returns their nodes. The rest of a text whose beginning is being
 * edited already goes into the same list: that of `beginning`.
 */
export function rememberBlocks(converted: readonly ConvertedBlock[], beginning?: Node): Node[] {
  const siblings = beginning?.children.map(originOf).find(Boolean)?.siblings ?? [];
  byParaId.delete(siblings);
  for (const { block, nodes, inherited } of converted) {
    const origin: BlockOrigin = { block, nodes, inherited, siblings, index: siblings.length };
    siblings.push(origin);
    for (const node of nodes) remember(blockOrigins, node, origin);
  }
  return converted.flatMap(({ nodes }) => nodes);
}

/** The block that a node was made from, also when the author has changed the node since. */
export const originOf = (node: Node): BlockOrigin | undefined => recall(blockOrigins, node);

const untouchedDocs = new WeakMap<Node, readonly BlockContent[]>();

/** Ties a whole document to its blocks; of these there may be none, while a document has a node. */
export function rememberDocument(doc: Node, blocks: readonly BlockContent[]): Node {
  untouchedDocs.set(doc, blocks);
  return doc;
}

/** The blocks of a document in which nothing was changed yet. */
export const blocksOfUntouched = (doc: Node) => untouchedDocs.get(doc);

const byParaId = new WeakMap<readonly BlockOrigin[], ReadonlyMap<string, BlockOrigin>>();

/** The paragraph with an id, which tells where a pasted one was cut or copied. */
export function findByParaId(
  siblings: readonly BlockOrigin[],
  id: string | null | undefined,
): BlockOrigin | undefined {
  if (!id) return undefined;
  let origins = byParaId.get(siblings);
  if (!origins) {
    const entries = siblings.flatMap((origin): [string, BlockOrigin][] => {
      const { block } = origin;
      return block.type === "paragraph" && block.paraId ? [[block.paraId, origin]] : [];
    });
    origins = new Map(entries);
    byParaId.set(siblings, origins);
  }
  return origins.get(id);
}

type TablePart = TableRow | TableCell;
type PartOrigin<Part extends TablePart> = Readonly<{ part: Part; node: Node }>;

const rowOrigins = new WeakMap<object, PartOrigin<TableRow>>();
const cellOrigins = new WeakMap<object, PartOrigin<TableCell>>();

export function rememberRow(node: Node, part: TableRow): Node {
  remember(rowOrigins, node, { part, node });
  return node;
}
export const rowOriginOf = (node: Node) => recall(rowOrigins, node);

export function rememberCell(node: Node, part: TableCell): Node {
  remember(cellOrigins, node, { part, node });
  return node;
}
export const cellOriginOf = (node: Node) => recall(cellOrigins, node);

function remember<Origin>(origins: WeakMap<object, Origin>, node: Node, origin: Origin) {
  origins.set(lastingIdentity(node), origin);
  const trace = lastingTrace(node);
  if (trace) origins.set(trace, origin);
}

const recall = <Origin>(origins: WeakMap<object, Origin>, node: Node): Origin | undefined =>
  origins.get(lastingIdentity(node)) ?? origins.get(lastingTrace(node) ?? node);

/** An edit of the content makes a new node with the same attributes. */
const lastingIdentity = (node: Node): object => (node.isAtom ? node : node.attrs);

/** What a change of attributes leaves in place. */
const lastingTrace = (node: Node): object | null =>
  node.attrs._origin ?? node.attrs._originalFormatting ?? node.firstChild;
