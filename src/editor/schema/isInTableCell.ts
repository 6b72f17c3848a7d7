import type { EditorState } from "prosemirror-state";

/** Whether the selection starts in a cell, however deep. */
export function isInTableCell({ selection: { $from } }: EditorState): boolean {
  for (let depth = $from.depth; depth > 0; depth--) {
    if (/^table(Cell|Header)$/.test($from.node(depth).type.name)) return true;
  }
  return false;
}
