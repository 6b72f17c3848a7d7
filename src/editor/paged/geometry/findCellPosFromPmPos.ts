import type { EditorState } from "prosemirror-state";

/** The position before the innermost table cell around `pos`; null outside tables. */
export function findCellPosFromPmPos(state: EditorState | null, pos: number): number | null {
  if (!state || pos < 0 || pos > state.doc.content.size) return null;
  const $pos = state.doc.resolve(pos);
  for (let depth = $pos.depth; depth > 0; depth--) {
    const { name } = $pos.node(depth).type;
    if (name === "tableCell" || name === "tableHeader") return $pos.before(depth);
  }
  return null;
}
