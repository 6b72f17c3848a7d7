/*
 * Runs the commands that change a table's structure on small drawn tables and compares the
 * drawings before and after. Numbers in a result are new empty cells in reading order, and a
 * repeated name is one merged cell. Two further tests cover the empty line beside a table and the
 * emptying of a cell.
 */
import { CellSelection } from "prosemirror-tables";
import { expect, test } from "vitest";
import { singletonManager } from "../schema";
import { p, row, run, show, stateOf } from "../testDocs";
import { preventTableMergeAtGap } from "./deleteTable";
import { emptyCells } from "./emptyCells";
import { drawnTable, drawTable, stateAt } from "./testTables";

// In "a a b / c d b" a row below "a" lengthens "b", which crosses the boundary, and adds one cell
// as wide as "a", hence "1 1 b". Merging b…d in "a a b / c d e" changes nothing, as the rectangle
// would cut through "a".
test.each([
  ["addRowAbove", "c", "a b / c d", "a b / 1 2 / c d"],
  ["addRowBelow", "a", "a a b / c d b", "a a b / 1 1 b / c d b"],
  ["addRowBelow", "c", "a b / a c / d e", "a b / a c / 1 2 / d e"],
  ["addRowBelow", "a", "a b c / d", "a b c / 1 2 3 / d - -"],
  ["deleteRow", "b", "a b / a c / d e", "a c / d e"],
  ["deleteRow", "c", "a b / a c / d e", "a b / d e"],
  ["deleteRow", "c", "a b b / c b b / d e f", "a b b / d e f"],
  ["deleteRow", "a", "a b", "a b"],
  ["addColumnLeft", "b", "a b / c d", "a 1 b / c 2 d"],
  ["addColumnLeft", "d", "a a b / c d e", "a a a b / c 1 d e"],
  ["addColumnLeft", "b", "a b / c b / d e", "a 1 b / c 2 b / d 3 e"],
  ["addColumnRight", "a", "a b / c d", "a 1 b / c 2 d"],
  ["addColumnRight", "c", "a a b / c d e", "a a 1 b / c 2 d e"],
  ["addColumnRight", "a", "a b / a c", "a 1 b / a 2 c"],
  ["addColumnRight", "c", "a b c / d", "a b c 1 / d 2 - -"],
  ["deleteColumn", "d", "a a b / c d e", "a b / c e"],
  ["deleteColumn", "b", "a b / a c / d e", "a / d"],
  ["deleteColumn", "b", "a b", "a"],
  ["deleteColumn", "a", "a / b", "a / b"],
  ["mergeCells", "a…b", "a b / c d", "ab ab / c d"],
  ["mergeCells", "a…d", "a b / c d", "abcd abcd"],
  ["mergeCells", "b…c", "a b / a c", "a bc"],
  ["mergeCells", "a…c", "a b b / c d e", "ac b b / ac d e"],
  ["mergeCells", "b…d", "a a b / c d e", "a a b / c d e"],
  ["splitCell", "a", "a a b / a a c", "a 1 b / 2 3 c"],
])("%s at %s of %s", (name, place, before, after) => {
  const state = stateAt(drawnTable(before), place);
  // When a command declines, the drawing must come out unchanged, as for the deletion of an only
  // row or column.
  const { doc } = run(state, singletonManager.getCommand(name)!()) ?? state;
  expect(drawTable(doc.child(1))).toBe(after);
});

// An empty line counts when a table is on either side of it, even with text on the other; a line
// with text does not.
test.each([
  ["an empty line behind a table", true, stateOf(drawnTable("a"), "|", "text")],
  ["an empty line before a table", true, stateOf("text", "|", drawnTable("a"))],
  ["an empty line among text", false, stateOf("text", "|", "text")],
  ["a text behind a table", false, stateOf(drawnTable("a"), "text|")],
])("%s may keep tables apart: %s", (_what, expected, state) => {
  expect(preventTableMergeAtGap(state)).toBe(expected);
});

test("an emptied cell keeps its alignment", () => {
  const state = stateOf(row(p({ alignment: "center" }, "a"), "b"));
  // Position 2 is directly before the first cell: the table starts at 0 and its row at 1.
  const selected = state.apply(state.tr.setSelection(CellSelection.create(state.doc, 2)));
  // Only attributes that differ from their defaults are shown, so the alignment must have survived
  // on the empty paragraph.
  expect(show(run(selected, emptyCells))).toBe(
    "table(tableRow(tableCell({alignment:center}) / tableCell(b)))",
  );
});
