import { Selection } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import { createParagraph } from "../base/paragraphStyles";

/** At the very beginning of a text that begins with a table: there is no other way to write above it. */
export const openLineAboveTable: EditorCommand = (state, dispatch) => {
  const { doc, selection, tr } = state;
  const isAtTable = doc.firstChild?.type.name === "table" && selection.eq(Selection.atStart(doc));
  if (!isAtTable) return false;
  tr.insert(0, createParagraph(state));
  dispatch?.(tr.setSelection(Selection.atStart(tr.doc)).scrollIntoView());
  return true;
};
