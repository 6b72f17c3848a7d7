import type { Transaction } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import { replacingMarks } from "../marks/currentMarks";

/** The toolkit names pasting, cutting and dropping in the same way. */
const UI_EVENT = "uiEvent";
const TYPING = "type";

export const isTyped = (transaction: Transaction) => transaction.getMeta(UI_EVENT) === TYPING;

/** Puts typed text in the place of what is selected. Plug-ins may make something else of it. */
export function typeText(view: EditorView, text: string): void {
  const { from, to } = view.state.selection;
  const insert = () => {
    const { state } = view;
    const { tr } = state;
    tr.setStoredMarks(replacingMarks(state)).insertText(text).setMeta(UI_EVENT, TYPING);
    return tr.scrollIntoView();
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
 * Text without a key, from a dictation or a table of signs. Where it takes the place of several
 * paragraphs, the browser would split the last one at its line break.
 */
export function handleBeforeInput(view: EditorView, event: InputEvent): boolean {
  const { inputType, isComposing, data } = event;
  if (inputType !== "insertText" || isComposing || !data) return false;
  event.preventDefault();
  typeText(view, data);
  return true;
}
