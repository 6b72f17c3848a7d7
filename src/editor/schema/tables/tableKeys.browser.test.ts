/*
 * Sends key presses and pastes to real editor views and compares the document, drawn as text, or
 * the selection. In the drawings | is the cursor, brackets hold selected text, and a…d selects the
 * cells from a to d. Synthetic key events set off no default action of the browser, so what
 * changes comes from the editor's handlers.
 */
import type { EditorState } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { editingProps } from "../editingProps";
import { show, stateOf } from "../testDocs";
import { drawnTable, drawTable, stateAt } from "./testTables";

const table = drawnTable("a b / c d");

// A ¶ stands for a text block, with text or without, and a number for an emptied cell. An empty
// line between two tables must stay, while next to text it goes, which leaves one ¶ of two.
test.each<[string, string, EditorState, string]>([
  ["Delete", "takes a table whose cells are all selected", stateAt(table, "a…d"), "¶"],
  ["Backspace", "does so too", stateAt(table, "d…a"), "¶"],
  ["Delete", "else empties the cells", stateAt(table, "a…c"), "¶, 1 b / 2 d"],
  ["Delete", "keeps tables apart", stateOf(table, "|", table), "a b / c d, ¶, a b / c d"],
  ["Backspace", "does so too", stateOf(table, "|", table), "a b / c d, ¶, a b / c d"],
  ["Delete", "takes an empty line towards text", stateOf(table, "|", "one"), "a b / c d, ¶"],
  ["Backspace", "does so too", stateOf("one", "|", table), "¶, a b / c d"],
  ["Enter", "opens a line above a first table", stateOf(drawnTable("|a b / c d")), "¶, a b / c d"],
])("%s %s", (key, _what, state, expected) => {
  const view = new EditorView(document.body, { state });
  view.dom.dispatchEvent(new KeyboardEvent("keydown", { key, cancelable: true }));
  const blocks = view.state.doc.children.map((node) => (node.isTextblock ? "¶" : drawTable(node)));
  expect(blocks.join(", ")).toBe(expected);
  view.destroy();
});

test.each(["ArrowUp", "Home"])("with Shift, %s keeps the cells at the table's edge", (key) => {
  // The selection ends at a, in the first row and column, so neither key can extend it.
  const state = stateAt(table, "c…a");
  const view = new EditorView(document.body, { state });
  // Without cancelable, preventDefault has no effect and dispatchEvent would return true.
  const event = new KeyboardEvent("keydown", { key, shiftKey: true, cancelable: true });
  // Else the browser goes on.
  expect([view.dom.dispatchEvent(event), view.state.selection]).toEqual([false, state.selection]);
  view.destroy();
});

const cells = (selected: string) => stateAt(drawnTable("a b"), selected);

// At a caret the cells arrive as paragraphs of the cell there; at selected cells they replace the
// contents cell by cell. A word joins the text at the cursor, so d and a become da.
test.each([
  ["one cell at a caret", cells("a…a"), "d", "tableCell(d / a|) / tableCell(e)"],
  ["several at a caret", cells("a…b"), "d", "tableCell(d / a / b|) / tableCell(e)"],
  ["several at selected cells", cells("a…b"), "d…e", "tableCell(a) / tableCell(b)"],
  ["a word of a cell", stateOf(drawnTable("[a]b c")), "d", "tableCell(da|) / tableCell(e)"],
])("pasted are %s", (_where, source, place, expected) => {
  const from = new EditorView(null, { ...editingProps, state: source });
  const { dom } = from.serializeForClipboard(source.selection.content());
  const view = new EditorView(null, { ...editingProps, state: stateAt(drawnTable("d e"), place) });
  view.pasteHTML(dom.innerHTML);
  expect(show(view.state)).toBe(` / table(tableRow(${expected}))`);
});

test.each([
  ["at the right edge", "b…d", "a x / c x / e f"],
  ["in the last row", "e…f", "a b / c d / x x"],
])("a merged cell is pasted %s", (_where, place, expected) => {
  // Here x is one cell of two rows and two columns. Pasted over b and d it is cut to one column,
  // over e and f to one row.
  const copied = stateAt(drawnTable("x x y / x x z"), "x…x").selection.content();
  const view = new EditorView(null, { state: stateAt(drawnTable("a b / c d / e f"), place) });
  view.someProp("handlePaste", (paste) => paste(view, new ClipboardEvent("paste"), copied));
  expect(drawTable(view.state.doc.child(1))).toBe(expected);
  view.destroy();
});

test("the cell with the cursor is marked, selected cells are not", () => {
  const view = new EditorView(document.body, { state: stateAt(table, "b") });
  const marked = () =>
    [...view.dom.querySelectorAll(".activeCell")].map((cell) => cell.textContent);
  expect(marked()).toEqual(["b"]);
  // The same view gets a new state, so the mark on b has to be taken away.
  view.updateState(stateAt(table, "a…b"));
  expect(marked()).toEqual([]);
  view.destroy();
});
