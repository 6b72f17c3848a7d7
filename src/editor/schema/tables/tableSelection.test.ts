/*
 * Checks what the editor knows about the place in a table and which cells a selection covers.
 * Tables are drawn as text, a state is made with the cursor or a cell selection in them, and the
 * result is compared as text or as a context object. The later tests guard irregular tables: rows
 * that end early and cells that reach below the last row must stay as they are until an action
 * needs otherwise.
 */
import { expect, test } from "vitest";
import type { BorderSpec } from "../../../model/formatting";
import { schema, singletonManager } from "../schema";
import { p, row, run, stateOf } from "../testDocs";
import { goToNextCell, goToPrevCell } from "./cellNavigation";
import { getTableContext } from "./tableContext";
import { getTargetCellPositions } from "./targetCells";
import { drawnTable, drawTable, stateAt } from "./testTables";

// Columns count places in the grid, not cells: behind an "a" that is two wide, "b" stands at index
// 2.
test.each([
  ["a a b / c d e", "b", { rowIndex: 0, columnIndex: 2, columnCount: 3, canSplitCell: false }],
  ["a a b / c d e", "a", { rowIndex: 0, columnIndex: 0, rowCount: 2, canSplitCell: true }],
  ["a b / a c", "c", { rowIndex: 1, columnIndex: 1, hasMultiCellSelection: false }],
  ["a b / c d", "b…d", { columnIndex: 1, hasMultiCellSelection: true }],
])("the context in %s at %s", (drawing, place, expected) => {
  expect(getTableContext(stateAt(drawnTable(drawing), place))).toMatchObject(expected);
});

test("the context of a table inside a table, and its colours", () => {
  const red: BorderSpec = { style: "single", color: { rgb: "FF0000" } };
  // The top border has a colour but the style "nil", so the red of the right one is expected.
  const borders = { top: { ...red, style: "nil", color: { rgb: "0000FF" } }, right: red };
  const cell = schema.node("tableCell", { borders, backgroundColor: "EEEEEE" }, p({}, "|"));
  const inner = schema.node("table", null, schema.node("tableRow", null, cell));
  // The inner table counts with its single column, not the outer one with two.
  expect(getTableContext(stateOf(row("a", inner)))).toMatchObject({
    columnCount: 1,
    cellBorderColor: { rgb: "FF0000" },
    cellBackgroundColor: "EEEEEE",
  });
  // The cursor is now in the paragraph before the table.
  expect(getTableContext(stateOf("|", inner))).toEqual({ isInTable: false });
});

test.each([
  ["the next cell", goToNextCell, "b", "a b / xc d"],
  ["the cell before", goToPrevCell, "c", "a bx / c d"],
  ["no cell behind the last", goToNextCell, "d", "a b / c dx"],
  ["no cell before the first", goToPrevCell, "a", "ax b / c d"],
])("the cursor goes to %s", (_where, command, place, expected) => {
  const state = stateAt(drawnTable("a b / c d"), place);
  // A command that declines leaves the cursor in place, and the typed "x" then shows that it has
  // not moved.
  const after = run(state, command) ?? state;
  const { doc } = after.apply(after.tr.insertText("x"));
  // The first block is the empty paragraph that stateAt puts before the table.
  expect(drawTable(doc.child(1))).toBe(expected);
});

// A merged cell is listed once, though it covers several places. In "a b / c" selecting the table
// yields a fourth, empty cell, which is why the expected text ends with a space.
test.each([
  ["selectTable", "b", "a b / a c / d e", "a b c d e"],
  ["selectTable", "b", "a b / c b", "a b c"],
  ["selectTable", "a", "a b / c", "a b c "],
  ["selectRow", "c", "a b / a c / d e", "c"],
  ["selectColumn", "e", "a b / c c / d e", "b e"],
  ["selectColumn", "a", "a b / c d", "a c"],
])("%s at %s of %s", (name, place, drawing, expected) => {
  const state = run(stateAt(drawnTable(drawing), place), singletonManager.getCommand(name)!());
  const texts = getTargetCellPositions(state!).map(({ node }) => node.textContent);
  expect(texts.join(" ")).toBe(expected);
});

test("a row that ends early stays so while the author types, and until cells beyond it are selected", () => {
  const state = stateAt(drawnTable("a b / c"), "c");
  const typed = state.apply(state.tr.insertText("x"));
  // The "-" is a place without a cell, while a number stands for an empty cell that exists.
  expect(drawTable(typed.doc.child(1))).toBe("a b / cx -");
  const selected = run(typed, singletonManager.getCommand("selectTable")!());
  // Selecting the whole table has filled the gap with a real cell.
  expect(drawTable(selected!.doc.child(1))).toBe("a b / cx 1");
  const emptied = selected!.apply(selected!.tr.deleteSelection());
  expect(drawTable(emptied.doc.child(1))).toBe("1 2 / 3 4");
});

test("paragraphs deleted above a table leave it as the file has it, cells that end too low included", () => {
  // The cell claims nine rows in a table that has one.
  const tooLow = schema.node("tableCell", { rowspan: 9 }, p({}, "a"));
  const table = schema.node("table", null, schema.node("tableRow", null, tooLow));
  const state = stateOf("[a", "b", "c", "d", "e]", table);
  // The comparison is by identity: the table node must be the very same object, not an equal copy.
  expect(state.apply(state.tr.deleteSelection()).doc.child(1)).toBe(table);
});
