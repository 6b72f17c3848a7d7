/*
 * Checks what `convertTable` makes of a table's widths, indent, cell borders and padding, and
 * which source decides the spacing of a paragraph in a cell. Each case builds a one-row table with
 * the editor's schema and converts it from position 0 with no earlier result, so the reuse of
 * converted cells plays no part.
 */
import { expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import { convertTable } from "./flowTable";

const cell = (attrs: object) => schema.node("tableCell", attrs, [schema.node("paragraph")]);
const convert = (attrs: object, ...cells: object[]) =>
  convertTable(
    schema.node("table", attrs, [schema.node("tableRow", null, cells.map(cell))]),
    0,
    {},
  );

// At 15 twips to a pixel, 1440 gives 96. A cell over two columns shares its width out, so 1440
// becomes 48 and 48. In the first case the cell's own 30 has to lose to the grid.
test.each([
  ["the grid itself", { columnWidths: [1440, 720] }, [{ width: 30 }], [96, 48]],
  [
    "the cells of the first row",
    {},
    [
      { width: 1440, colspan: 2 },
      { width: 720, widthType: "dxa" },
    ],
    [48, 48, 48],
  ],
  [
    "nothing when a width is a share",
    {},
    [{ width: 1440 }, { width: 50, widthType: "pct" }],
    undefined,
  ],
  ["nothing when a width is missing", {}, [{ width: 1440 }, {}], undefined],
])("column widths come from %s", (_source, attrs, cells, expected) => {
  expect(convert(attrs, ...cells).columnWidths).toEqual(expected);
});

test.each([
  ["edge", {}, 24],
  ["text", { alignsTableText: true } as const, 24 - 10],
])("a table begins with its %s at its indent", (_part, settings, indent) => {
  // 360 twips are 24 pixels, and the left margin of 150 is 10, so text that stands at the indent
  // puts the edge at 14.
  const _originalFormatting = { indent: { type: "dxa", value: 360 } };
  const table = schema.node("table", { cellMargins: { left: 150 }, _originalFormatting }, [
    schema.node("tableRow", null, [cell({})]),
  ]);
  expect(convertTable(table, 0, { settings }).indent).toBe(indent);
});

test("a cell has all its borders or none, and padding on every side", () => {
  const top = { style: "thinThickSmallGap", size: 12, color: { rgb: "112233" } };
  const [bordered, plain] =
    convert({}, { borders: { top, left: { style: "nil" } }, margins: { left: 0, top: 150 } }, {})
      .rows[0]?.cells ?? [];
  const none = { width: 0, style: "none" };
  // One visible border is enough for all four sides to be filled in: the `nil` side and the two
  // that are not mentioned come out alike.
  expect(bordered?.borders).toEqual({
    top: { style: "solid", color: "#112233", width: 2, room: 2 },
    bottom: none,
    left: none,
    right: none,
  });
  // The left margin of 0 is kept, while the right one, which is not given, falls back to 7.
  expect(bordered?.padding).toEqual({ top: 10, right: 7, bottom: 0, left: 0 });
  expect(plain?.borders).toBeUndefined();
});

test.each([
  ["the table's style", {}, { after: 0 }],
  ["the style of the paragraph", { styleId: "Body" }, { after: 8 }],
  ["the paragraph as it was read", { _originalFormatting: { spaceAfter: 120 } }, { after: 8 }],
  ["the author", { _styleFormatting: { spaceAfter: 160 } }, { after: 8 }],
])("in a cell %s comes before the document's defaults", (_source, attrs, spacing) => {
  const styles = [
    { type: "table", styleId: "Grid", pPr: { spaceAfter: 0 } } as const,
    { type: "paragraph", styleId: "Body", pPr: { spaceAfter: 120 } } as const,
  ];
  // By default the spacing equals what the paragraph's style formatting says, so it does not count
  // as the author's and the table style's 0 holds. Each later case spreads its attributes over
  // this; with 160 in `_styleFormatting`, for instance, the 120 differs and stays, as 8 pixels.
  const paragraph = { spaceAfter: 120, _styleFormatting: { spaceAfter: 120 }, ...attrs };
  const text = schema.node("paragraph", paragraph);
  const row = schema.node("tableRow", null, [schema.node("tableCell", null, [text])]);
  const table = schema.node("table", { styleId: "Grid" }, [row]);
  const [block] = convertTable(table, 0, { styles: { styles } }).rows[0]?.cells[0]?.blocks ?? [];
  expect(block).toMatchObject({ attrs: { spacing } });
});
