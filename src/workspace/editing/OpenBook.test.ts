/*
 * Follows how OpenBook decides whether a text is unsaved, through the order in which letters are
 * typed, stored and reported. Most tests use a small editor object whose text is replaced at each
 * write, and then call rememberText, noteStored and noteEdit in different orders. The last one
 * puts real editor states behind readText, to check what findOpened keeps of the opening text.
 */
import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import { p, r, read } from "../../docx/save/savingFixture";
import { convertRest, toProseDoc } from "../../editor/state/convert/toProseDoc";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import type { Document } from "../../model/document";
import { OpenBook } from "./OpenBook";

const encode = (text: string) => new TextEncoder().encode(text).buffer;

const open = (text: string, isRecovered = false) =>
  new OpenBook({
    book: { id: "tides" },
    docxBuffer: encode(text),
    isRecovered,
    onBookUpdated: () => {},
    onReopen: () => {},
  });

/** An open book with an editor that writes its text as it is. */
function openWith(text: string, isRecovered = false) {
  const openBook = open(text, isRecovered);
  const editor = {
    text: { content: text },
    canSave: true,
    getAgent: () => ({}),
    getEditorRef: () => ({ getState: () => ({ doc: editor.text }) }),
    saveAsBlob: async () => (editor.canSave ? new Blob([editor.text.content]) : null),
  };
  openBook.docxEditorRef.current = editor as unknown as DocxEditorHandle;
  // Records the opening text as already reported, and has to come after the editor is in the ref.
  // Without it, hasUnreportedEdits would answer false until the first noteEdit.
  openBook.noteSelection();
  const write = (letters: string) => {
    // A new object each time, since OpenBook compares versions with === and not letter by letter.
    editor.text = { content: editor.text.content + letters };
  };
  return { openBook, editor, write };
}

test("a text that cannot be written is a failure, and none at all is not", async () => {
  const { openBook, editor } = openWith("Tide");
  editor.canSave = false;
  await expect(openBook.writeDocx()).rejects.toThrow("could not be written");
  openBook.docxEditorRef.current = null;
  expect(await openBook.writeDocx()).toBeNull();
});

test("letters that are reported only after they were stored are no new edit", () => {
  const { openBook, write } = openWith("Tide");
  write("s");
  expect(openBook.hasUnreportedEdits()).toBe(true);
  const isNewest = openBook.rememberText();
  openBook.noteStored(encode("Tides"), isNewest());
  // The reported text differs from the last report but equals the stored one, so the book stays
  // clean.
  openBook.noteEdit();
  expect([openBook.getSnapshot().isDirty, openBook.hasUnreportedEdits()]).toEqual([false, false]);
  // The text is the same as at the last report, so this counts as an edit beside it. That count
  // goes from 0 to 1, which also makes isNewest false.
  openBook.noteEdit(); // of a header, say
  expect([openBook.getSnapshot().isDirty, isNewest()]).toEqual([true, false]);
});

test("letters typed while the text is stored are unsaved, whenever they are reported", () => {
  const { openBook, write } = openWith("Tide");
  const typeWhileStoring = () => {
    const isNewest = openBook.rememberText();
    write("s");
    // The letter came after rememberText, so isNewest() is false: the stored text is not noted,
    // and a book that is already dirty stays so.
    openBook.noteStored(encode("Tide"), isNewest());
  };
  typeWhileStoring();
  openBook.noteEdit();
  expect(openBook.getSnapshot().isDirty).toBe(true);
  typeWhileStoring();
  expect(openBook.getSnapshot().isDirty).toBe(true);
});

test("a recovered text is unsaved until it is stored", () => {
  const { openBook } = openWith("Tide", true);
  expect(openBook.getSnapshot().isDirty).toBe(true);
  openBook.noteStored(encode("Tide"), true);
  expect(openBook.getSnapshot().isDirty).toBe(false);
});

test("what a book was opened with stays known, also when the rest comes after the first edits", async () => {
  const document = await read(["One.", "Two.", "Three."].map((text) => p(r(text))).join(""));
  const part = (from: number, to: number): Document => {
    const content = document.package.document.content.slice(from, to);
    return { ...document, package: { ...document.package, document: { content } } };
  };
  let state = EditorState.create({ doc: toProseDoc(part(0, 2)) });
  const openBook = open("");
  openBook.readText = () => state.doc;
  openBook.noteSelection();
  // Removes "One" and leaves the full stop. The third paragraph arrives only after that, yet
  // findOpened has to give both.
  state = state.apply(state.tr.delete(1, 4));
  state = state.apply((await convertRest(part(2, 3)))(state));
  expect(openBook.findOpened()?.shown?.doc.textContent).toBe("One.Two.Three.");
});
