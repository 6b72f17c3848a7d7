import type { EditorState } from "prosemirror-state";

/** The selected text, as long as it stands in one paragraph: a selected book fits into no field. */
export function getSelectedText({ doc, selection }: EditorState): string {
  const { $from, $to, from, to } = selection;
  const isInOneParagraph = $from.parent.isTextblock && $from.sameParent($to);
  return isInOneParagraph ? doc.textBetween(from, to) : "";
}
