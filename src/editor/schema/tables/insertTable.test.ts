/*
 * Checks where a new table lands, what it takes over from the text around it and how wide it
 * becomes. Each test builds a state with a cursor, marked by a bar in the text, or with selected
 * cells, runs `insertTable` and reads the resulting document.
 */
import { expect, test } from "vitest";
import { paragraphAttrs, type TableCellAttrs, tableAttrs, tableCellAttrs } from "../base/nodeAttrs";
import { schema } from "../schema";
import { marked, p, run, stateOf } from "../testDocs";
import { insertTable } from "./insertTable";
import { drawnTable, stateAt } from "./testTables";

test("a table comes behind the paragraph, lined in the colour of the text, with the cursor in it", () => {
  const red = marked("one|", { textColor: { rgb: "FF0000" } });
  // Zero rows are raised to one, and 9360 twips over three columns give the 3120 expected below.
  const state = run(stateOf(p({}, red), "two"), insertTable(0, 3))!;
  // Typing shows where the cursor went: the x must end up in the first cell.
  const typed = state.apply(state.tr.insertText("x")).doc;
  expect(typed.toString()).toBe(
    'doc(paragraph(textColor("one")), table(tableRow(tableCell(paragraph("x")), ' +
      'tableCell(paragraph), tableCell(paragraph))), paragraph, paragraph("two"))',
  );
  const border = { style: "single", size: 4, color: { rgb: "FF0000" } };
  const table = typed.child(1);
  expect(tableAttrs(table)).toMatchObject({ width: 9360, columnWidths: [3120, 3120, 3120] });
  expect(tableCellAttrs(table.child(0).child(0))).toMatchObject({
    width: 3120,
    borders: { top: border, bottom: border, left: border, right: border },
  });
});

test("text in a new table and below it looks like the text before it", () => {
  const georgia = { fontFamily: { ascii: "Georgia" } };
  const state = stateOf(p({ styleId: "Body", defaultTextFormatting: georgia }, "one|"));
  const [, table, next] = run(state, insertTable(1, 2))!.doc.children;
  const cell = paragraphAttrs(table!.child(0).child(1).child(0));
  // Text in a cell takes over the formatting but not the style "Body"; the paragraph below the
  // table takes both.
  expect([cell.styleId, cell.defaultTextFormatting]).toEqual([null, georgia]);
  expect(paragraphAttrs(next!)).toMatchObject({ styleId: "Body", defaultTextFormatting: georgia });
});

test("behind a table whose cells are selected comes a paragraph first", () => {
  const state = run(stateAt(drawnTable("a b"), "a…b"), insertTable(1, 1))!;
  // The first two blocks were there before; the command adds the other three.
  expect(state.doc.children.map(({ type }) => type.name).join(" ")).toBe(
    "paragraph table paragraph table paragraph",
  );
});

// 4320 less 216 for the margins is 4104; 500 would leave 284 and is raised to 360; 50 percent of
// the outer 4000 is 2000, less 216. Without a cell width the default applies.
test.each<[Partial<TableCellAttrs>, number]>([
  [{ width: 4320, widthType: "dxa" }, 4104],
  [{ width: 500, widthType: "dxa" }, 360],
  [{ width: 50, widthType: "pct" }, 1784],
  [{}, 9360],
])("a table in a cell with %j is %i twips wide", (attrs, width) => {
  const cell = schema.node("tableCell", attrs, p({}, "|"));
  const row = schema.node("tableRow", null, cell);
  const outer = schema.node("table", { width: 4000, widthType: "dxa" }, row);
  const { doc } = run(stateOf(outer), insertTable(2, 2))!;
  // Through outer table, row and cell to the block behind the cell's own paragraph.
  const inner = doc.child(0).child(0).child(0).child(1);
  expect(tableAttrs(inner).width).toBe(width);
});
