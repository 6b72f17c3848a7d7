import { Fragment, type Node, Slice } from "prosemirror-model";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";

/** Changes attributes of the paragraphs in a slice; those for which `change` gives null stay. */
export function mapParagraphs(
  { content, openStart, openEnd }: Slice,
  change: (attrs: ParagraphAttrs) => Partial<ParagraphAttrs> | null,
): Slice {
  const mapAll = (siblings: readonly Node[]) => Fragment.from(siblings.map(map));
  const map = (node: Node): Node => {
    if (!node.isTextblock) return node.copy(mapAll(node.children));
    const changes = change(paragraphAttrs(node));
    return changes ? node.type.create({ ...node.attrs, ...changes }, node.content) : node;
  };
  return new Slice(mapAll(content.content), openStart, openEnd);
}
