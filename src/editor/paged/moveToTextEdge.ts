import { Selection, TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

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
export function moveToTextEdge(view: EditorView, edge: TextEdge, isExtending: boolean): void {
  const { doc, selection, tr } = view.state;
  const { $head } = edge === "start" ? Selection.atStart(doc) : Selection.atEnd(doc);
  const $anchor = isExtending ? selection.$anchor : $head;
  view.dispatch(tr.setSelection(TextSelection.between($anchor, $head)).scrollIntoView());
}
