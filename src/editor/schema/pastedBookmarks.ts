import { Fragment, type Node, Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { type ParagraphAttrs, paragraphAttrs } from "./nodeAttrs";

/**
 * Takes from pasted paragraphs the bookmarks that the document has already: a link leads to one place.
 * What was cut keeps them, and so does what takes the place of the selection.
 */
export function withoutRepeatedBookmarks(slice: Slice, { state }: EditorView): Slice {
  const { doc, selection } = state;
  const taken = new Set<string>();
  const collect = (node: Node) => {
    for (const { name } of bookmarksOf(node)) taken.add(name);
    return !node.isTextblock;
  };
  doc.nodesBetween(0, selection.from, collect);
  doc.nodesBetween(selection.to, doc.content.size, collect);

  const settle = (node: Node): Node => {
    if (!node.isTextblock) return node.copy(settleAll(node.children));
    const free = bookmarksOf(node).filter(({ name }) => !taken.has(name));
    const attrs = { ...node.attrs, bookmarks: free.length > 0 ? free : null };
    return node.type.create(attrs, node.content);
  };
  const settleAll = (siblings: readonly Node[]) => Fragment.from(siblings.map(settle));
  return new Slice(settleAll(slice.content.content), slice.openStart, slice.openEnd);
}

const bookmarksOf = (node: Node): NonNullable<ParagraphAttrs["bookmarks"]> =>
  (node.type.name === "paragraph" && paragraphAttrs(node).bookmarks) || [];
