import { Fragment, type Node, Slice } from "prosemirror-model";

/** A slice with other nodes in place of its own. Each is changed after those that stand in it. */
export function mapNodes(
  { content, openStart, openEnd }: Slice,
  change: (node: Node) => Node,
): Slice {
  const mapAll = (siblings: readonly Node[]): Fragment =>
    Fragment.from(siblings.map((node) => change(node.copy(mapAll(node.children)))));
  return new Slice(mapAll(content.content), openStart, openEnd);
}
