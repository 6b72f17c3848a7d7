import { Slice } from "prosemirror-model";

/**
 * A table of which a part was copied together with text around it becomes a table of its own.
 * Otherwise the text behind the caret would end up in its last cell.
 */
export function withWholeTables(slice: Slice): Slice {
  const { content, openStart, openEnd } = slice;
  // One block alone can be a table whose cells were copied: they go into other cells.
  if (content.childCount < 2) return slice;
  const countOpen = (side: "firstChild" | "lastChild", most: number) => {
    let depth = 0;
    let node = content[side];
    while (node && depth < most && node.type.name !== "table") {
      depth++;
      node = node[side];
    }
    return depth;
  };
  return new Slice(content, countOpen("firstChild", openStart), countOpen("lastChild", openEnd));
}
