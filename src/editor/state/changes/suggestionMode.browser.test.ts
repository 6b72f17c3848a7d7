/*
 * Sends key presses, input-method events and a paste to an editor mounted in the page, so that the
 * handlers of the suggestion plug-in run as they do for a user. Most documents are written as
 * text, opened in a view, edited, and written out by `showChanges` for comparison. The paste test
 * builds its view by hand, as its marks and bookmarks have no place in that notation.
 */
import { EditorState } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, onTestFinished, test } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import { editingProps } from "../../schema/editingProps";
import { ComposingView } from "../../schema/input/ComposingView";
import { marked, p, stateOf } from "../../schema/testDocs";
import { createSuggestionModePlugin } from "./suggestionModePlugin";
import { showChanges, suggestingState } from "./testChanges";

/**
 * The view needs the focus, as key presses go to the element that has it. It is destroyed when the
 * test ends, so that views do not pile up in the shared page.
 */
function open(text: string): EditorView {
  const view = new ComposingView(document.body, { ...editingProps, state: suggestingState(text) });
  onTestFinished(() => view.destroy());
  view.focus();
  return view;
}

// New revisions are numbered by place, not by time: two Backspaces in `abcd` mark d and then c,
// yet read `{-1 c}{-2 d}`. One's own insertion goes for good, so x typed over `{+a [word]}` leaves
// no deletion behind.
test.each([
  ["typing", "one| two", " new", "one{+1  new}| two"],
  ["typing before one's own insertion", "one |{+a two}", "a", "one {+a a|two}"],
  ["typing into deleted text", "{-B on|e}", "x", "{-B on}{+1 x}|{-B e}"],
  ["typing over a word", "a [word] b", "xy", "a {-1 word}{+2 xy}| b"],
  ["typing over one's own word", "a {+a [word]} b", "x", "a {+a x}| b"],
  ["typing over paragraphs", "a[b / {+a c}d]e", "x", "a{-1 b}{-1 ¶} / {-1 d}{+2 x}|e"],
  ["Backspace", "abcd|", "{Backspace}{Backspace}", "ab|{-1 c}{-2 d}"],
  ["Delete", "|abcd", "{Delete}{Delete}{Delete}", "{-1 abc}|d"],
  ["Backspace in one's own insertion", "{+a ab|}c", "{Backspace}", "{+a a}|c"],
  ["Backspace in another's insertion", "{+B ab|}", "{Backspace}", "{+B a}|{+B-1 b}"],
  ["typing behind another's insertion", "{+B ab}|", "x", "{+B ab}{+1 x}|"],
  [
    "Ctrl+Backspace",
    "one two{-B , three}, |",
    "{Control>}{Backspace}{Backspace}{/Control}",
    "|{-1 one }{-2 two}{-B , three}{-2 , }",
  ],
  ["Ctrl+Delete", "one| two, three", "{Control>}{Delete}{/Control}", "one{-1  two}|, three"],
  ["Backspace behind deleted text", "ab{-B c|}", "{Backspace}{Backspace}", "a|{-1 b}{-B c}"],
  ["Delete before a character of two halves", "a|😀b", "{Delete}", "a{-1 😀}|b"],
  ["Backspace behind a deleted end", "a{-B ¶} / |b", "{Backspace}", "a|{-B ¶} / b"],
  ["Backspace where a paragraph starts", "a / |b", "{Backspace}", "a|b"],
])("%s", async (_what, before, keys, after) => {
  const view = open(before);
  await userEvent.keyboard(keys);
  expect(showChanges(view.state)).toBe(after);
});

test("an accent and its letter typed over a word", async () => {
  const view = open("a [word] b");
  for (const text of ["´", "é"]) {
    // The letter replaces the accent within one composition, so the accent must leave no change of
    // its own.
    await cdp().send("Input.imeSetComposition", { text, selectionStart: 1, selectionEnd: 1 });
  }
  await cdp().send("Input.insertText", { text: "é" });
  expect(showChanges(view.state)).toBe("a {-1 word}{+2 é}| b");
});

test("what is pasted over itself has a comment, a note and a bookmark of its own, or none", () => {
  const bookmarks = [{ id: 1, name: "here" }];
  const marks = { comment: { commentId: 1 }, footnoteRef: { id: "7" } };
  const { doc, selection } = stateOf(p({ bookmarks }, "[a", marked("7]", marks)), "b");
  const plugins = [createSuggestionModePlugin(true, "Ann")];
  const state = EditorState.create({ doc, selection, plugins });
  const view = new EditorView(document.body, { ...editingProps, state });
  onTestFinished(() => view.destroy());
  // The selected original stays, marked as deleted, beside its copy. Hence two notes, but one
  // place each for id 7, the comment and the bookmark.
  view.pasteHTML(view.serializeForClipboard(selection.content()).dom.innerHTML);
  const notes = Array.from(view.state.doc.toString().matchAll(/footnoteRef/g));
  expect(notes).toHaveLength(2);
  const json = JSON.stringify(view.state.doc);
  for (const once of [/"commentId":1/g, /"id":"7"/g, /"name":"here"/g]) {
    expect(json.match(once)).toHaveLength(1);
  }
});
