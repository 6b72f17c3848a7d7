import { paragraphAttrs } from "../schema/nodeAttrs";
import type { PagedView } from "./PagedView";
import { scrollToPosition } from "./scrollToPosition";

/** Takes the author to the first paragraph with a bookmark of that name, if there is one. */
export function goToBookmark(view: PagedView, name: string): void {
  let target: number | null = null;
  view.state?.doc.descendants((node, pos) => {
    if (target !== null) return false;
    const isTarget =
      node.type.name === "paragraph" &&
      paragraphAttrs(node).bookmarks?.some((bookmark) => bookmark.name === name);
    if (isTarget) target = pos;
    return !node.isTextblock;
  });
  if (target === null) return;
  scrollToPosition(view, target);
  view.editing?.setSelection(target + 1);
}
