/*
 * Checks what the formatting commands write into a table's attributes. The first test runs a
 * command on a table of two cells and compares the attributes that changed, so one too many fails
 * as well as one missing. The second applies a table style to a table with a merged cell and
 * compares fills and borders, drawn with one entry per grid place.
 */
import type { Node } from "prosemirror-model";
import { expect, test } from "vitest";
import type { EditorCommand } from "../base/extension";
import { schema } from "../schema";
import { p, run } from "../testDocs";
import { applyTableStyle, type TableStyleData } from "./applyTableStyle";
import {
  setCellFillColor,
  setCellMargins,
  setCellTextDirection,
  toggleNoWrap,
} from "./changeCells";
import {
  autoFitContents,
  distributeColumns,
  setRowHeight,
  setTableProperties,
} from "./changeTable";
import { addColumnRight } from "./tableColumns";
import { drawBorders, drawCells, drawnTable, stateAt } from "./testTables";

/**
 * Each value differs from the schema's default, so that taking it away shows as a change.
 */
const CELL = {
  width: 40,
  widthType: "pct",
  backgroundColor: "FFFFFF",
  margins: { top: 1, left: 2 },
  textDirection: "tb",
  noWrap: true,
};
const cells = ["a", "b"].map((text) => schema.node("tableCell", CELL, p({}, text)));
const row = schema.node("tableRow", { height: 300, heightRule: "exact" }, cells);
/**
 * The widths add up to 3001, which neither two nor three columns share evenly: 1500.5 is expected
 * as 1500 and 1000.33 as 1000.
 */
const table = schema.node(
  "table",
  { width: 2500, widthType: "pct", columnWidths: [1000, 2001] },
  row,
);

/** The attributes that differ, of the table, its first row and its first cell. */
const changes = (before: Node, after: Node, what = "table"): object => ({
  ...Object.fromEntries(
    Object.entries(after.attrs)
      .filter(([name, value]) => value !== before.attrs[name])
      .map(([name, value]) => [`${what} ${name}`, value]),
  ),
  ...(what !== "cell" &&
    changes(before.child(0), after.child(0), what === "table" ? "row" : "cell")),
});

// The margin case expects top to keep its 1 although undefined is passed for it. A height without
// a rule turns exact into atLeast, and a height of 0 drops the rule even when exact is passed.
test.each<[string, EditorCommand, object]>([
  ["a fill", setCellFillColor("#4472C4"), { "cell backgroundColor": "4472C4" }],
  ["no fill", setCellFillColor(""), { "cell backgroundColor": null }],
  [
    "a margin",
    setCellMargins({ left: 5, top: undefined }),
    { "cell margins": { top: 1, left: 5 } },
  ],
  ["no text direction", setCellTextDirection(""), { "cell textDirection": null }],
  ["the other wrapping", toggleNoWrap(), { "cell noWrap": false }],
  ["a row height", setRowHeight(400), { "row height": 400, "row heightRule": "atLeast" }],
  ["no row height", setRowHeight(0, "exact"), { "row height": 0, "row heightRule": null }],
  ["a place", setTableProperties({ justification: "center" }), { "table justification": "center" }],
  [
    "equal columns",
    distributeColumns(),
    { "table columnWidths": [1500, 1500], "cell width": 1500, "cell widthType": "dxa" },
  ],
  [
    "columns that fit the text",
    autoFitContents(),
    {
      "table width": null,
      "table widthType": "auto",
      "table columnWidths": null,
      "cell width": null,
      "cell widthType": null,
    },
  ],
  [
    "a third column",
    addColumnRight,
    { "table columnWidths": [1000, 1000, 1000], "cell width": 33 },
  ],
])("a table gets %s", (_what, command, expected) => {
  // The table is the document's second child, behind a paragraph.
  const after = run(stateAt(table, "a"), command);
  expect(changes(table, after!.doc.child(1))).toEqual(expected);
});

const fill = (backgroundColor: string) => ({ backgroundColor });
const line = { style: "single" };

// The last two strings are the fills and the borders, with a letter per side. Bands are counted
// from behind the first row: row 1 gets band1Horz, row 2 nothing, row 3 band1Horz again, and the
// merged cell takes the fill of the row where it begins. The first column wins over the first and
// last rows, and the corner over both column and row.
test.each<[string, Omit<TableStyleData, "styleId">, string, string]>([
  [
    "a first row and bands",
    { conditionals: { firstRow: fill("#1"), band1Horz: fill("2") } },
    "1 1 1 / 2 2 2 / - 2 2 / 2 2 2",
    "- - - / - - - / - - - / - - -",
  ],
  [
    "a first column and a corner",
    {
      conditionals: { firstRow: fill("1"), firstCol: fill("2"), nwCell: fill("3") },
      look: { firstRow: true, firstColumn: true },
    },
    "3 1 1 / 2 - - / 2 - - / 2 - -",
    "- - - / - - - / - - - / - - -",
  ],
  [
    "a first column and no corner",
    {
      conditionals: { firstRow: fill("1"), firstCol: fill("2"), lastRow: fill("4") },
      look: { firstRow: true, firstColumn: true, lastRow: true, noHBand: true },
    },
    "2 1 1 / 2 - - / 2 - - / 2 4 4",
    "- - - / - - - / - - - / - - -",
  ],
  [
    "lines inside",
    { tableBorders: { insideH: line }, conditionals: { firstRow: { borders: { left: line } } } },
    "- - - / - - - / - - - / - - -",
    "bl bl bl / tb tb tb / tb tb tb / t t t",
  ],
  [
    "lines between columns and around",
    { tableBorders: { insideV: line, top: line } },
    "- - - / - - - / - - - / - - -",
    "tr tlr tl / tr tl tl / tr tl tl / tr tlr tl",
  ],
])("a table style with %s", (_what, style, fills, borders) => {
  // The cell e covers rows 1 and 2 and columns 1 and 2, so it fills four places of the drawing.
  // Its right side is the table's edge, hence tl where lines run between columns, while b gets
  // tlr.
  const state = stateAt(drawnTable("a b c / d e e / f e e / h i j"), "a");
  const styled = run(state, applyTableStyle({ styleId: "Style", ...style }))!.doc.child(1);
  expect(drawCells(styled, (cell) => cell.attrs.backgroundColor)).toBe(fills);
  expect(drawBorders(styled)).toBe(borders);
});
