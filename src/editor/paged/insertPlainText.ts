import type { EditorState, Transaction } from "prosemirror-state";
import { currentMarks } from "../schema/currentMarks";
import { settleJoin } from "../schema/settleJoin";
import { paragraphDepth, splitParagraph } from "../schema/splitParagraph";

/**
 * Puts a text in place of the selection, in the formatting of the place. Every run of line breaks in
 * it ends a paragraph: the first piece joins the text before the caret, the last one that behind it.
 */
export function insertPlainText(state: EditorState, text: string): Transaction {
  const { schema, storedMarks, selection } = state;
  const { $from, $to, empty } = selection;
  const marks = empty ? currentMarks(state) : (storedMarks ?? $from.marksAcross($to) ?? []);
  const pieces = text.split(/[\r\n]+/).map((piece) => (piece ? [schema.text(piece, marks)] : []));
  const first = pieces.shift() ?? [];
  const last = pieces.pop();
  const tr = settleJoin(state.tr.deleteSelection()).setStoredMarks(marks).scrollIntoView();
  const caret = tr.selection.from;
  if (!last || paragraphDepth(tr.selection.$from) === 0) {
    return tr.insertText(text.replaceAll(/[\r\n]+/g, " "));
  }

  const between = splitParagraph(tr, caret);
  const { nodeAfter } = tr.doc.resolve(between);
  const looks = { ...nodeAfter?.attrs, sectionBreakType: null, sectionProperties: null };
  const inner = pieces.map((piece) => schema.node("paragraph", looks, piece));
  // Back to front, so that the positions still to come stay valid.
  return tr.insert(tr.selection.from, last).insert(between, inner).insert(caret, first);
}
