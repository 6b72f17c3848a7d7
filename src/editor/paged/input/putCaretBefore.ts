import { Selection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

/** Puts the caret before the letter at `pos`, on the line and the page of that letter. */
export function putCaretBefore(view: EditorView, pos: number): void {
  // Where a line is wrapped, a caret that comes from behind stands at the start of the next one.
  for (const place of [pos + 1, pos]) {
    const { doc, tr } = view.state;
    const selection = Selection.near(doc.resolve(Math.min(place, doc.content.size)));
    view.dispatch(tr.setSelection(selection).scrollIntoView());
  }
}
