import { closeHistory } from "prosemirror-history";
import { Selection, TextSelection, type Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { insertPlainText } from "../../../editor/paged/text/insertPlainText";
import { type AiAssistTarget, isInside, isTargetIntact } from "./assistTarget";
import { rewritePassage } from "./rewritePassage";

type ReplacementOutcome = { ok: true } | { ok: false; reason: "out-of-range" | "changed" };

/**
 * Puts another text in the place of the target. Only the words that differ are touched, so that
 * italics, notes and pictures stay. A blank text deletes what the target says.
 */
export function applyReplacement(
  view: EditorView,
  target: AiAssistTarget,
  text: string,
): ReplacementOutcome {
  const { state } = view;
  if (!isInside(state.doc, target)) return { ok: false, reason: "out-of-range" };
  if (!isTargetIntact(view, target)) return { ok: false, reason: "changed" };
  const tr = closeHistory(state.tr);
  rewritePassage(tr, target, splitSuggestionParagraphs(text));
  view.dispatch(placeCaret(tr, tr.mapping.map(target.to)).scrollIntoView());
  return { ok: true };
}

export const splitSuggestionParagraphs = (text: string): string[] =>
  text
    .split(/[\r\n]+/)
    .map((piece) => piece.trim())
    .filter(Boolean);

/** Takes the text as it is: its line breaks make no paragraphs. */
export function insertTextAt({ state, dispatch }: EditorView, pos: number, text: string): true {
  const at = Math.min(Math.max(pos, 0), state.doc.content.size);
  dispatch(placeCaret(state.tr.insertText(text, at), at + text.length).scrollIntoView());
  return true;
}

/** Lets the text go on at `pos`, in the formatting that it has there. */
export function insertContinuation(view: EditorView, pos: number, text: string): void {
  const { tr, doc } = view.state;
  view.dispatch(tr.setSelection(TextSelection.near(doc.resolve(pos), -1)));
  view.dispatch(closeHistory(insertPlainText(view.state, text.trimEnd())));
}

/** Where no caret can stand, the selection is left as it came. */
function placeCaret(tr: Transaction, pos: number): Transaction {
  const $pos = tr.doc.resolve(Math.min(pos, tr.doc.content.size));
  const caret = Selection.findFrom($pos, -1, true);
  return caret ? tr.setSelection(caret) : tr;
}
