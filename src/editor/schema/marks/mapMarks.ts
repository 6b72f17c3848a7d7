import { Fragment, type Mark, type Node, Slice } from "prosemirror-model";

/** Gives other marks to the text, the pictures and the like in a slice. */
export function mapMarks(
  { content, openStart, openEnd }: Slice,
  change: (leaf: Node) => readonly Mark[],
): Slice {
  const mapAll = (siblings: readonly Node[]) => Fragment.from(siblings.map(map));
  const map = (node: Node): Node => {
    if (!node.isLeaf) return node.copy(mapAll(node.children));
    return node.isInline ? node.mark(change(node)) : node;
  };
  return new Slice(mapAll(content.content), openStart, openEnd);
}
