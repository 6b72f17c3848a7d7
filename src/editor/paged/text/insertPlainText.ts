import type { EditorState, Transaction } from "prosemirror-state";
import { plainParagraphs } from "../../../model/plainParagraphs";
import { setParagraphAttrs } from "../../schema/base/selectedParagraphs";
import { replacingMarks } from "../../schema/marks/currentMarks";
import { marksOfStyle } from "../../schema/marks/styleMarks";
import { followingAttrs } from "../../schema/paragraphs/followingAttrs";
import { HAD_ONCE, paragraphDepth, splitParagraph } from "../../schema/paragraphs/splitParagraph";

/**
 * Puts a text in place of the selection, in the formatting of the place. Its first paragraph joins the text before
 * the caret, the last one that behind it. Those behind a title look as if they were written there.
 */
export function insertPlainText(state: EditorState, text: string): Transaction {
  const { schema } = state;
  const marks = replacingMarks(state);
  const behind = followingAttrs(state);
  const marksBehind = behind ? marksOfStyle(state, behind.styleId ?? null) : marks;
  const toNodes = (piece: string, index: number) => {
    const look = index === 0 ? marks : marksBehind;
    return (piece.match(/\t|[^\t]+/g) ?? []).map((part) =>
      part === "\t" ? schema.node("tab", null, [], look) : schema.text(part, look),
    );
  };
  const pieces = plainParagraphs(text).map(toNodes);
  if (/[\r\n]$/.test(text)) pieces.push([]);
  const first = pieces.shift() ?? [];
  const last = pieces.pop();
  const tr = state.tr.deleteSelection().setStoredMarks(marks).scrollIntoView();
  const caret = tr.selection.from;
  if (paragraphDepth(tr.selection.$from) === 0) {
    return tr.insertText(text.replaceAll(/\s+/g, " "));
  }
  if (!last) return tr.insert(caret, first);

  const between = splitParagraph(tr, caret);
  if (behind) setParagraphAttrs(tr, between, behind);
  tr.setStoredMarks(marksBehind);
  const looks = { ...tr.doc.resolve(between).nodeAfter?.attrs, ...HAD_ONCE };
  const inner = pieces.map((piece) => schema.node("paragraph", looks, piece));
  // Back to front, so that the positions still to come stay valid.
  return tr.insert(tr.selection.from, last).insert(between, inner).insert(caret, first);
}
