import type { Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { replacingMarks } from "../marks/currentMarks";

/** The toolkit names pasting, cutting and dropping in the same way. */
const UI_EVENT = "uiEvent";
const TYPING = "type";

export const isTyped = (transaction: Transaction) => transaction.getMeta(UI_EVENT) === TYPING;

/** To be called for whatever a typed letter becomes: the page then shows it before anything else. */
export const setTyped = (transaction: Transaction) => transaction.setMeta(UI_EVENT, TYPING);

/** Puts typed text in the place of what is selected. Plug-ins may make something else of it. */
export function typeText(view: EditorView, text: string): void {
  const { from, to } = view.state.selection;
  const insert = () => {
    const { state } = view;
    const { tr } = state;
    tr.setStoredMarks(replacingMarks(state)).insertText(text).scrollIntoView();
    return setTyped(tr);
  };
  const isHandled = view.someProp("handleTextInput", (handle) =>
    handle(view, from, to, text, insert),
  );
  if (!isHandled) view.dispatch(insert());
}

/** Whether the key goes to an input method, which puts its text into the element itself. */
export const isForInputMethod = ({ isComposing, keyCode }: KeyboardEvent) =>
  isComposing || keyCode === 229;

/**
 * Left to the browser, a letter would first be put into the element and then be looked for there:
 * in a long book that takes longer than painting it.
 */
export function handleKeyPress(view: EditorView, { key }: KeyboardEvent): boolean {
  const isLetter = [...key].length === 1;
  if (isLetter) typeText(view, key);
  return isLetter;
}

/**
 * Text without a key, from a dictation or a table of signs, and what keys delete within a paragraph. Left to the
 * browser, the element around it would be read anew, which does not say all that the text has.
 */
export function handleBeforeInput(view: EditorView, event: InputEvent): boolean {
  const { inputType, isComposing, data } = event;
  if (isComposing) return false;
  if (inputType === "insertText" && data) typeText(view, data);
  else if (!inputType.startsWith("delete") || !deleteText(view, event)) return false;
  event.preventDefault();
  return true;
}

/** The browser knows how much a key deletes: a sign, a word or a line. */
function deleteText(view: EditorView, event: InputEvent): boolean {
  const [range] = event.getTargetRanges();
  if (!range) return false;
  const { doc, tr } = view.state;
  const $from = doc.resolve(view.posAtDOM(range.startContainer, range.startOffset, 1));
  const $to = doc.resolve(view.posAtDOM(range.endContainer, range.endOffset, -1));
  if ($from.pos >= $to.pos || !$from.sameParent($to) || !$from.parent.inlineContent) return false;
  const marks = $from.marksAcross($to);
  tr.delete($from.pos, $to.pos);
  if (marks) tr.ensureMarks(marks);
  view.dispatch(tr.scrollIntoView());
  return true;
}
