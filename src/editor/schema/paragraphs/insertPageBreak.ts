/*
 * Opens a gap between blocks at the selection's start, puts the break there and moves the cursor
 * behind it. Selected text is kept.
 */
import { TextSelection } from "prosemirror-state";
import type { EditorCommand } from "../base/extension";
import { createNextParagraph } from "./nextParagraph";
import { placeBetweenBlocks } from "./splitParagraph";

/** Starts a new page at the selection's start. Cells and text boxes have no pages of their own. */
export const insertPageBreak: EditorCommand = (state, dispatch) => {
  const { pageBreak, paragraph } = state.schema.nodes;
  const { $from } = state.selection;
  const isInText = $from.depth > 0;
  if (!pageBreak || !paragraph || (isInText && $from.node(1).type !== paragraph)) return false;
  if (dispatch) {
    const { tr } = state;
    // With text behind the cursor, that text begins the new page; otherwise an empty paragraph has
    // to be made for the cursor.
    const isTextBehind = isInText && $from.pos < $from.end(1);
    const pos = placeBetweenBlocks(tr, $from.pos);
    const next = isTextBehind ? [] : [createNextParagraph(state)];
    tr.insert(pos, [pageBreak.create(), ...next]);
    // One position for the break, one to enter the paragraph.
    tr.setSelection(TextSelection.create(tr.doc, pos + 2));
    dispatch(tr.scrollIntoView());
  }
  return true;
};
