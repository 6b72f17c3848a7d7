import type { Node, Slice } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { type ParagraphAttrs, paragraphAttrs } from "../base/nodeAttrs";
import { mapParagraphs } from "../paragraphs/mapParagraphs";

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

  return mapParagraphs(slice, ({ bookmarks }) => {
    const free = bookmarks?.filter(({ name }) => !taken.has(name)) ?? [];
    if (free.length === (bookmarks?.length ?? 0)) return null;
    return { bookmarks: free.length > 0 ? free : null };
  });
}

const bookmarksOf = (node: Node): NonNullable<ParagraphAttrs["bookmarks"]> =>
  (node.type.name === "paragraph" && paragraphAttrs(node).bookmarks) || [];
