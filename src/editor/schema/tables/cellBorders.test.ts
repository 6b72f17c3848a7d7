/*
 * Runs border commands on small drawn tables and compares which sides of each cell have a line
 * afterwards. Slashes part the rows, a repeated letter is one merged cell, and t, b, l and r name
 * the sides, with a dash for a cell without lines. The first group starts from unlined tables, the
 * second from one lined throughout, to show lines being taken away.
 */
import { expect, test } from "vitest";
import type { EditorCommand } from "../base/extension";
import { run } from "../testDocs";
import { setCellBorder, setTableBorders, setTableBorderWidth } from "./cellBorders";
import { drawBorders, drawnTable, stateAt } from "./testTables";

test.each<[string, EditorCommand, string, string, string]>([
  [
    "a frame stands on both sides of its edges",
    setTableBorders("outside"),
    "a b c / d e f / g h i",
    "e…i",
    "- b b / r tl tr / r bl br",
  ],
  [
    "a merged cell shares its lower edge",
    setTableBorders("all"),
    "a b / a c / d e",
    "a",
    "tblr l / tblr - / t -",
  ],
  [
    "not with one that begins further left",
    setTableBorderWidth(8),
    "a a b / c d e",
    "b",
    "- - tblr / - - t",
  ],
])("%s", (_what, command, drawing, place, expected) => {
  const after = run(stateAt(drawnTable(drawing), place), command);
  expect(drawBorders(after!.doc.child(1))).toBe(expected);
});

// With d to h chosen, f loses its left line though it is not selected, because it shares that edge
// with e.
test.each<[string, EditorCommand, string, string]>([
  ["only inner lines", setTableBorders("inside"), "d…h", "tlr tlr tblr / br bl tbr / tr tl tbr"],
  [
    "no line around a cell",
    setTableBorders("none"),
    "e",
    "tblr tlr tblr / tbl - tbr / tblr blr tblr",
  ],
  ["one side less", setCellBorder("left"), "e", "tblr tblr tblr / tbl tbr tblr / tblr tblr tblr"],
  [
    "one side alone",
    setCellBorder("left", { style: "double" }, true),
    "e…h",
    "tblr tlr tblr / tblr l tbr / tblr l tbr",
  ],
])("in a table full of lines: %s", (_what, command, place, expected) => {
  const table = drawnTable("a b c / d e f / g h i");
  const lined = run(stateAt(table, "a…i"), setTableBorders("all"));
  // The lined table goes into a fresh state, which selects the cells for the second command.
  const after = run(stateAt(lined!.doc.child(1), place), command);
  expect(drawBorders(after!.doc.child(1))).toBe(expected);
});
