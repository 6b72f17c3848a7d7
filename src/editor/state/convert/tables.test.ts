/*
 * Checks tables on their way from the model to the editing document and back. Some tests convert a
 * model table and compare one attribute of its cells as text, with spaces between cells and
 * slashes between rows. Others change the document, convert it back along with the model it came
 * from, and compare the model or the look after opening it again. The fills are short labels
 * instead of colours, so an expected text names the part of the style that won.
 */
import type { Node } from "prosemirror-model";
import { EditorState } from "prosemirror-state";
import { Transform } from "prosemirror-transform";
import { expect, test } from "vitest";
import type { BlockContent } from "../../../model/document";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import type { Table, TableLook } from "../../../model/table";
import { type TableCellAttrs, tableCellAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { applyTableStyle, type TableStyleData } from "../../schema/tables/applyTableStyle";
import { addRowBelow } from "../../schema/tables/tableRows";
import { drawBorders } from "../../schema/tables/testTables";
import { run } from "../../schema/testDocs";
import { extractBlocks, fromProseDoc } from "./fromProseDoc";
import { cell, documentOf, para, table, run as textRun } from "./testModel";
import { toProseDoc } from "./toProseDoc";

const part = (type: string, rgb: string) => ({ type, tcPr: { shading: { fill: { rgb } } } });
/**
 * There is no "band2Vert", so cells in even columns let the horizontal band show through.
 */
const styles: StyleDefinitions = {
  styles: [
    {
      styleId: "Grid",
      type: "table",
      tblPr: { borders: { top: { style: "double" }, insideH: { style: "single" } } },
      tblStylePr: [
        part("band1Horz", "h1"),
        part("band2Horz", "h2"),
        part("band1Vert", "v1"),
        part("firstRow", "row"),
        part("lastRow", "last"),
        part("firstCol", "col"),
        part("nwCell", "nw"),
      ],
    },
  ],
};

const nodeOf = (one: Table) => toProseDoc(documentOf([one]), { styles }).child(0);

/** What `tell` says of each cell, row by row. */
const showCells = (node: Node, tell: (attrs: TableCellAttrs) => unknown) =>
  node.children
    .map((row) => row.children.map((one) => tell(tableCellAttrs(one))).join(" "))
    .join(" / ");

// In the first case the middle column has no vertical fill, which leaves "h1" and "h2" visible
// there. In the last one the bands begin after the first row and column: row 1 is "h1" again, and
// column 1 takes "v1".
test.each<[TableLook, string]>([
  [{}, "v1 h1 v1 / v1 h2 v1 / v1 h1 v1"],
  [{ noVBand: true }, "h1 h1 h1 / h2 h2 h2 / h1 h1 h1"],
  [{ noVBand: true, lastRow: true }, "h1 h1 h1 / h2 h2 h2 / last last last"],
  [{ firstRow: true, firstColumn: true }, "nw row row / col v1 h1 / col v1 h2"],
])("a table style with the look %o", (look, expected) => {
  const abc = ["a", "b", "c"];
  const styled = { ...table(abc, abc, abc), formatting: { styleId: "Grid", look } };
  expect(showCells(nodeOf(styled), (attrs) => attrs.backgroundColor)).toBe(expected);
});

const merged = (vMerge: "restart" | "continue", text = "") => cell(text, { vMerge });

test("cells that go on below are one cell, and rows that only go on are none", () => {
  const source = table(
    [merged("restart"), merged("restart")],
    [merged("continue"), merged("continue")],
    [merged("continue"), "a"],
    ["b", merged("continue", "continues nothing")],
  );
  // The second row has no cell that begins in it and vanishes, so the first cell spans 2 of the
  // rows left instead of 3, and its neighbour 1 instead of 2. The last cell continues below "a",
  // which starts no merge, so it stands as a cell of its own.
  expect(showCells(nodeOf(source), ({ rowspan }) => rowspan)).toBe("2 1 / 1 / 1 1");
});

test("a cell without a width has its share of the grid", () => {
  const wide = cell("a", { gridSpan: 2 });
  const own = cell("b", { width: { value: 2500, type: "pct" } });
  // In the second row the own width of 2500 fiftieths gives 50, and the others take 3000 and 5000
  // of 10000. An own width does not change the shares of its neighbours.
  const node = nodeOf({ ...table([wide, "b"], [own, "b", "c"]), columnWidths: [2000, 3000, 5000] });
  expect(showCells(node, ({ width, widthType }) => `${width}${widthType}`)).toBe(
    "50pct 50pct / 50pct 30pct 50pct",
  );
});

/** The table after a letter was typed into its first cell and attributes of the last were set. */
function edit(source: Table, attrs: Partial<TableCellAttrs> = {}): BlockContent | undefined {
  const before = documentOf([source], { styles });
  const tr = new Transform(toProseDoc(before, { styles }));
  // Table, row, cell and paragraph each open with one position, so 4 is the start of the first
  // cell's text.
  tr.insert(4, schema.text("x"));
  const last = tr.doc.child(0).lastChild?.lastChild;
  // Steps back over the ends of the table and of its last row to the end of the last cell. It is
  // read after the insertion, so the new letter is already counted.
  const end = tr.doc.content.size - 2;
  // Null as the type leaves the node's type as it is.
  if (last) tr.setNodeMarkup(end - last.nodeSize, null, { ...last.attrs, ...attrs });
  return fromProseDoc(tr.doc, before).package.document.content[0];
}

test("an edited table keeps all that was not edited", () => {
  const last = { noWrap: true, shading: { pattern: "pct10", fill: { rgb: "1" } } };
  // Holds things that the nodes don't show, such as the indent, the shading pattern and the text
  // "unseen" in a continuing cell. They can come back only from the model.
  const source: Table = {
    ...table(["a", merged("restart")], ["b", merged("continue", "unseen")], ["c", cell("d", last)]),
    formatting: { styleId: "Grid", indent: { value: 5, type: "dxa" }, look: { firstRow: true } },
    columnWidths: [1, 2],
  };
  const [first, second, third] = source.rows;
  const letter = table(["xa"]).rows[0]?.cells[0];
  const edited = { ...first, cells: [letter, first?.cells[1]] };
  // Only the cell with the new letter may differ; the continuing cell and its text have to return
  // as well.
  expect(edit(source)).toEqual({ ...source, rows: [edited, second, third] });

  const bottom = { style: "single" };
  // The width of 25 percent is stored as 25 * 50 = 1250. Only the named fields are compared, which
  // leaves room for what the other sides of the cell say.
  expect(edit(source, { borders: { bottom }, width: 25, widthType: "pct" })).toMatchObject({
    rows: [
      {},
      {},
      {
        cells: [
          {},
          { formatting: { ...last, borders: { bottom }, width: { value: 1250, type: "pct" } } },
        ],
      },
    ],
  });
});

test("a cell goes without the fill of the table's style, and keeps the margins that it does not set", () => {
  const left = { value: 7, type: "dxa" } as const;
  const cellMargins = {
    left: { value: 5, type: "dxa" },
    right: { value: 5, type: "dxa" },
  } as const;
  const source = {
    ...table(["a"], [cell("b", { margins: { left } })]),
    formatting: { styleId: "Grid", cellMargins },
  };
  const fills = (one: Node) => showCells(one, ({ backgroundColor }) => backgroundColor);
  // A single column is always the first vertical band, hence "v1" in both rows.
  expect(fills(nodeOf(source))).toBe("v1 / v1");
  const after = edit(source, { backgroundColor: null });
  const node = nodeOf(after as Table);
  // A missing colour is joined as empty text, so nothing follows the slash. Without a shading of
  // its own the cell would show "v1" again.
  expect(fills(node)).toBe("v1 / ");
  // The left margin of 7 is the cell's own, the right one of 5 still comes from the table.
  expect(showCells(node, ({ margins }) => Object.values(margins ?? {}))).toBe("5,5 / 7,5");
});

test.each<[string, Omit<TableStyleData, "styleId">]>([
  ["no lines", {}],
  [
    "the lines and fills that it had",
    {
      tableBorders: { top: { style: "double" }, insideH: { style: "single" } },
      conditionals: { band1Horz: { backgroundColor: "h1" } },
    },
  ],
])(
  "a table that gets a style with %s, and then a row, looks so when opened again",
  (_what, style) => {
    // Without vertical bands the two rows take "h1" and "h2", fills that come from the style
    // alone.
    const formatting = { styleId: "Grid", look: { noVBand: true } };
    const before = documentOf([{ ...table(["a"], ["b"]), formatting }], { styles });
    const state = EditorState.create({ doc: toProseDoc(before, { styles }) });
    const styled = run(state, applyTableStyle({ styleId: "New", ...style }));
    const { doc } = run(styled!, addRowBelow)!;
    // The definitions used for opening have no style "New", so lines and fills can't come from it:
    // whatever is still seen must be said by the table or its cells.
    const opened = toProseDoc(fromProseDoc(doc, before), { styles });
    const look = (one: Node) => [
      drawBorders(one.child(0)),
      showCells(one.child(0), ({ backgroundColor }) => backgroundColor),
    ];
    // Compared with what the editor showed before saving, so the test holds for both styles
    // without an expected text for each.
    expect(look(opened)).toEqual(look(doc));
  },
);

test("text in a copied table is as bold as it was when it is opened again", () => {
  const bold = { type: "firstRow", rPr: { bold: true } };
  const parts = {
    styles: { styles: [{ styleId: "Bold", type: "table", tblStylePr: [bold] }] },
  } as const;
  // Says itself that it is not bold, while "b" beside it says nothing and takes its weight from
  // the first row of the style.
  const upright = textRun("a", { bold: false });
  const source: Table = {
    ...table([{ type: "tableCell", content: [para(upright, "b")] }], ["c"]),
    formatting: { styleId: "Bold", look: { firstRow: true } },
  };
  const before = documentOf([source], parts);
  // Passing through JSON makes new nodes that share no identity with the loaded ones, as a pasted
  // table would. The copy goes in front, so it is child 0 below.
  const { doc } = new Transform(toProseDoc(before, parts)).insert(
    0,
    schema.nodeFromJSON(JSON.parse(JSON.stringify(toProseDoc(before, parts).child(0)))),
  );
  const opened = toProseDoc(fromProseDoc(doc, before), parts);
  // The text form of a node includes its marks, so a difference in bold would show.
  expect(String(opened.child(0))).toBe(String(doc.child(0)));
});

test("a table made in the editor has the borders of its first cell and all its cells", () => {
  const bottom = { style: "single" };
  // The first cell spans both rows and two columns, so the second row holds just one cell node.
  const cells = [{ rowspan: 2, colspan: 2, borders: { bottom } }, {}, {}].map((attrs) =>
    schema.node("tableCell", attrs, schema.node("paragraph")),
  );
  const made = schema.node("table", null, [
    schema.node("tableRow", null, cells.slice(0, 2)),
    schema.node("tableRow", null, cells.slice(2)),
  ]);
  // Only `bottom` is set on the first cell, and inferTableBorders uses it for every side.
  const borders = {
    top: bottom,
    bottom,
    left: bottom,
    right: bottom,
    insideH: bottom,
    insideV: bottom,
  };
  // The second row gets back a cell that no node stands for: it continues the merge and repeats
  // the span of 2, which keeps the cell after it in the third column.
  expect(extractBlocks(schema.node("doc", null, made))).toMatchObject([
    {
      formatting: { borders },
      rows: [
        { cells: [{ formatting: { gridSpan: 2, vMerge: "restart" } }, {}] },
        { cells: [{ formatting: { gridSpan: 2, vMerge: "continue" } }, {}] },
      ],
    },
  ]);
});

test("a first row that is shown as a heading does not become one when its edges are dragged", () => {
  const before = documentOf([{ ...table(["a"]), formatting: { look: { firstRow: true } } }]);
  // Position 1 is the row and 2 its cell, as the table opens at 0.
  const drag = new Transform(toProseDoc(before))
    .setNodeAttribute(1, "height", 500)
    .setNodeAttribute(2, "width", 900);
  const [after] = fromProseDoc(drag.doc, before).package.document.content;
  expect(after).toMatchObject({ rows: [{ formatting: { height: { value: 500 } } }] });
  // The look had already set `isHeader` when the table was loaded, so it is no change and must not
  // be written to the row.
  expect(after).not.toHaveProperty("rows[0].formatting.header");
});
