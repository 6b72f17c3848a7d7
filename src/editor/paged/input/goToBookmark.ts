import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import type { PagedView } from "../pipeline/PagedView";
import { scrollToPosition } from "../pipeline/scrollToPosition";

/** Takes the author to the first paragraph with a bookmark of that name, if there is one. */
export function goToBookmark(paged: PagedView, name: string): void {
  let target: number | null = null;
  paged.state?.doc.descendants((node, pos) => {
    if (target !== null) return false;
    const isTarget =
      node.type.name === "paragraph" &&
      paragraphAttrs(node).bookmarks?.some((bookmark) => bookmark.name === name);
    if (isTarget) target = pos;
    return !node.isTextblock;
  });
  if (target === null) return;
  scrollToPosition(paged, target);
  paged.editing?.setSelection(target + 1);
}
