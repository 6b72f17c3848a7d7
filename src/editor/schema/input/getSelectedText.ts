import type { EditorState } from "prosemirror-state";

/** The selected text, with nothing between its paragraphs. */
export const getSelectedText = ({ doc, selection }: EditorState) =>
  doc.textBetween(selection.from, selection.to);
