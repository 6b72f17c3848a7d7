import { TextSelection } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";

/** What a key does that moves the caret: with Shift, the text from there on is selected. */
export function moveCaretTo(
  { state, dispatch }: EditorView,
  pos: number,
  { shiftKey }: Pick<KeyboardEvent, "shiftKey">,
): void {
  const { doc, selection, tr } = state;
  const $head = doc.resolve(Math.min(pos, doc.content.size));
  const $anchor = shiftKey ? selection.$anchor : $head;
  dispatch(tr.setSelection(TextSelection.between($anchor, $head)).scrollIntoView());
}
