import type { EditorState } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { stateOf } from "../testDocs";
import { drawnTable, drawTable, stateAt } from "./testTables";

const table = drawnTable("a b / c d");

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

test.each([
  ["at the right edge", "b", "a x x / c x x / e f 1"],
  ["in the last cell", "f", "a b 1 / c d 1 / e x x / 1 x x"],
])("a merged cell is pasted %s", (_where, place, expected) => {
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
  view.updateState(stateAt(table, "a…b"));
  expect(marked()).toEqual([]);
  view.destroy();
});
