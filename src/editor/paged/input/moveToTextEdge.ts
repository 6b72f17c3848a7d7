import { Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { moveCaretTo } from "./moveCaretTo";

export type TextEdge = "start" | "end";

/** The end of the text to which a key moves the caret, or null for another key. */
export function findTextEdge(
  event: Pick<KeyboardEvent, "key" | "ctrlKey" | "metaKey">,
): TextEdge | null {
  const { key, ctrlKey, metaKey } = event;
  if ((key === "Home" && (ctrlKey || metaKey)) || (key === "ArrowUp" && metaKey)) return "start";
  if ((key === "End" && (ctrlKey || metaKey)) || (key === "ArrowDown" && metaKey)) return "end";
  return null;
}

/** The browser would not find it: it shows only a part of a long text. */
export function moveToTextEdge(
  view: EditorView,
  edge: TextEdge,
  event: Pick<KeyboardEvent, "shiftKey">,
): void {
  const { doc } = view.state;
  const { head } = edge === "start" ? Selection.atStart(doc) : Selection.atEnd(doc);
  moveCaretTo(view, head, event);
}
