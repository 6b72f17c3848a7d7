/*
 * Pins the measuring of tables, of the zones of floating objects and of text beside them to exact
 * pixels. The figures can be worked out by hand: a character is 10 pixels wide with the stubbed
 * canvas, a line is 20 high, and a cell has 14 pixels of padding across and none above or below.
 * The last test takes the canvas away and does not put it back, so tests that measure text have to
 * stand before it.
 */
import { beforeAll, expect, test, vi } from "vitest";
import type {
  FlowBlock,
  FlowTableCell,
  ImageFlowRun,
  ParagraphBlock,
  TableBlock,
} from "../flow/flowBlock";
import { extractFloatingZones } from "./extractFloatingZones";
import { fitColumnsToText } from "./fitColumnsToText";
import { measureTableBlock } from "./measureBlock";
import { measureBlocks } from "./measureBlocks";
import { stubCanvas } from "./stubCanvas";
import { resetCanvasContext } from "./textMetrics";

beforeAll(stubCanvas);

const LINE = 20;
/**
 * The exact line height makes heights count lines, whatever the font: three lines are 60 pixels.
 * Images come before the text in the runs.
 */
const paragraph = (text: string, ...images: Partial<ImageFlowRun>[]): ParagraphBlock => ({
  kind: "paragraph",
  id: "",
  runs: [
    ...images.map(
      (image): ImageFlowRun => ({ kind: "image", src: "", width: 100, height: 50, ...image }),
    ),
    { kind: "text", text },
  ],
  attrs: { spacing: { line: LINE, lineUnit: "px", lineRule: "exact" } },
});
const cell = (text: string, attrs: Partial<FlowTableCell> = {}): FlowTableCell => ({
  blocks: [paragraph(text)],
  ...attrs,
});
const table = (rows: TableBlock["rows"], attrs: Partial<TableBlock> = {}): TableBlock => ({
  kind: "table",
  id: "",
  rows,
  ...attrs,
});

test.each<[string, Partial<TableBlock>, number[]]>([
  ["shared out evenly without a grid", {}, [150, 150, 150, 150]],
  ["the grid", { columnWidths: [100, 50, 50, 100] }, [100, 50, 50, 100]],
  [
    "stretched to half the column",
    { columnWidths: [50, 25, 25, 50], width: 2500, widthType: "pct" },
    [100, 50, 50, 100],
  ],
  [
    "stretched to a width in twips",
    { columnWidths: [10, 10, 10, 10], width: 1440 },
    [24, 24, 24, 24],
  ],
])("the columns of a table are %s", (_how, attrs, expected) => {
  // Spans of 1, 2 and 1 make four columns. Half of 600 is 300 pixels, and 1440 twips are 96, so 24
  // for each of four equal columns.
  const rows = [{ cells: [cell(""), cell("", { colSpan: 2 }), cell("")] }];
  expect(measureTableBlock(table(rows, attrs), 600).columnWidths).toEqual(expected);
});

test.each([
  [
    "none of their lines breaks",
    [
      ["ab", "abcdef"],
      ["abcd", ""],
    ],
    600,
    [54, 74],
  ],
  ["a title over them has room", [["ab", ""], ["abcdefghi"]], 600, [56.5, 47.5]],
  ["the widest give way", [["ab", "abcdef ".repeat(9), "abc ".repeat(40)]], 334, [34, 150, 150]],
])("the columns can fit the text, so that %s", (_how, texts, room, expected) => {
  const rows = texts.map((row) => ({
    cells: row.map((text) => cell(text, row.length === 1 ? { colSpan: 2 } : {})),
  }));
  // In the second case the columns start at 34 for "ab" and at the least width of 25. The title
  // wants 90 + 14 = 104, so the missing 45 are split into 22.5 for each. In the third, the narrow
  // column keeps its 34 and the other two halve the remaining 300.
  expect(fitColumnsToText(table(rows), room)).toEqual(expected);
});

test("cells span columns and rows, and rows are as high as they have to be", () => {
  const { rows, totalHeight } = measureTableBlock(
    table(
      [
        { cells: [cell("aaa ".repeat(4), { rowSpan: 2 }), cell("b", { colSpan: 2 })] },
        { cells: [cell("c"), cell("d")] },
        { cells: [cell("e")], height: 50, heightRule: "atLeast" },
        { cells: [cell("aaa ".repeat(4))], height: 15, heightRule: "exact" },
      ],
      { columnWidths: [54, 100, 200] },
    ),
    600,
  );
  // The second row's cells are 100 and 200 wide, because the cell from the row above still fills
  // the first column.
  expect(rows.map((row) => row.cells.map((measure) => measure.width))).toEqual([
    [54, 300],
    [100, 200],
    [54],
    [54],
  ]);
  // The spanning cell has four lines, 80 pixels: the first row is 20 high through "b", so the
  // second gets the other 60. The third is raised from 20 to its least height of 50, and the last
  // stays at 15 although its text needs 80.
  expect(rows.map((row) => row.height)).toEqual([20, 60, 50, 15]);
  expect(totalHeight).toBe(145);
});

test("a line between two rows takes room once, whichever of them has it", () => {
  const line = { style: "solid", room: 2 };
  const [none, above, below] = [{}, { top: line }, { bottom: line }].map((lines) => {
    const no = { width: 0, style: "none" };
    return {
      cells: [cell("a", { borders: { top: no, right: no, bottom: no, left: no, ...lines } })],
    };
  }) as [TableBlock["rows"][0], TableBlock["rows"][0], TableBlock["rows"][0]];
  const { rows } = measureTableBlock(table([above, none, above, below, above, none]), 600);
  // The third row's top line is the one between it and the second, and counts in the third.
  // Between the fourth and fifth rows both have a line: it counts in the fourth, as its bottom
  // line, and the fifth adds nothing.
  expect(rows.map(({ height }) => height - LINE)).toEqual([2, 0, 2, 2, 0, 0]);
});

const EMU = 9525; // a pixel
const at = (posOffset: number) => ({ horizontal: { posOffset: posOffset * EMU } });
const square = "square";

// The numbers are the left and right margins, then top and bottom. A picture of 100 pixels at the
// left takes 112 with the default distance of 12. At 400 the wider side is on its left, so the
// right margin is 600 - 400 + 12 = 212. Explicit distances replace the default: 100 + 5 across,
// and 30 + 50 + 3 down.
test.each<[string, FlowBlock, number[] | undefined]>([
  [
    "at the left",
    paragraph("", { wrapType: square, position: { horizontal: { align: "left" } } }),
    [112, 0, 0, 50],
  ],
  ["nearer to the right", paragraph("", { wrapType: square, position: at(400) }), [0, 212, 0, 50]],
  [
    "lower down, with distances",
    paragraph("", {
      displayMode: "float",
      cssFloat: "right",
      distLeft: 5,
      distBottom: 3,
      position: { vertical: { posOffset: 30 * EMU } },
    }),
    [0, 105, 30, 83],
  ],
  [
    "in the middle",
    paragraph("", { wrapType: square, position: { horizontal: { align: "center" } } }),
    [0, 0, 0, 50],
  ],
  [
    "with room on both sides",
    paragraph("", { wrapType: square, cssFloat: "none", position: at(120) }),
    [0, 0, 0, 50],
  ],
  [
    "that leaves one side free",
    paragraph("", { wrapType: square, cssFloat: "left", position: at(120) }),
    [232, 0, 0, 50],
  ],
  ["in the text", paragraph("", { wrapType: "inline", cssFloat: "left" }), undefined],
  [
    "that is a table",
    table([{ cells: [cell("")] }], {
      columnWidths: [200],
      floating: { tblpXSpec: "right", tblpY: 7 },
    }),
    [0, 212, 7, 27],
  ],
])("the room of an object %s", (_where, block, expected) => {
  // The object stands in the second block, behind an empty paragraph. An inline picture makes no
  // zone, so `zone` itself is undefined and is what gets compared.
  const [zone] = extractFloatingZones([paragraph(""), block], 600);
  expect(zone && [zone.leftMargin, zone.rightMargin, zone.topY, zone.bottomY]).toEqual(expected);
});

test("text makes way for objects from the top of their page on, down to their bottom", () => {
  const onPage = (align: string): Partial<ImageFlowRun> => ({
    wrapType: square,
    height: 70,
    position: { horizontal: { align }, vertical: { relativeTo: "page", posOffset: 0 } },
  });
  const text = "a ".repeat(20); // 400 pixels: one line of the column, or more beside the pictures
  const blocks = [text, text, text, text, text].map((line) => paragraph(line));
  blocks[1] = { ...paragraph(text, onPage("left")), id: "left" };
  blocks[2] = { ...paragraph(text, onPage("right")), id: "right" };
  const page = { pageIndex: 0, top: 0, foot: 500, ownFoot: 500 };
  // Both pictures count from the top of the block at index 1, where the page begins: the left one
  // stands in it, the right one is anchored one block later.
  const pages = new Map([
    ["left", { ...page, blocksBefore: 0 }],
    ["right", { ...page, blocksBefore: 1 }],
  ]);
  const measure = () => measureBlocks(blocks, 400, undefined, [pages]);
  const measures = measure();
  // Between the pictures 400 - 112 - 112 = 176 pixels are left, room for nine words, so 20 words
  // take three lines. The next block begins at 60, still above the pictures' bottom at 70: its
  // first line is narrow and the second has the full width. The block before the page and those
  // below the pictures keep one line.
  expect(measures.map((measure) => measure.kind === "paragraph" && measure.lines.length)).toEqual([
    1, 3, 2, 1, 1,
  ]);

  // Compares by identity: a measure made anew would fail here even with equal numbers.
  const isKept = () => measure().map((one, i) => one === measures[i]);
  expect(isKept()).toEqual([true, true, true, true, true]);
  blocks[1] = { ...paragraph(text, { ...onPage("left"), width: 150 }), id: "left" };
  // The block at index 2 is the same record as before, but what floats beside it has changed, so
  // it is measured again. The others have nothing beside them and are found by their width alone.
  expect(isKept()).toEqual([true, false, false, true, true]);
});

test("a block that cannot be measured keeps a place and is reported", () => {
  vi.stubGlobal("document", undefined);
  resetCanvasContext();
  const report = vi.spyOn(console, "error").mockImplementation(() => {});
  // The paragraph is a new record, so no cached measure can hide the failure. The page break needs
  // no canvas and is measured as usual after it.
  const measures = measureBlocks([paragraph("a"), { kind: "pageBreak", id: "" }], 400);
  expect(measures).toMatchObject([
    { kind: "paragraph", totalHeight: 20, lines: [{ lineHeight: 20 }] },
    { kind: "pageBreak" },
  ]);
  // One call in all: the failing block is reported with its index and kind, the page break not at
  // all.
  expect(report.mock.calls).toEqual([
    [
      "[measureBlocks] Error measuring block 0 (paragraph):",
      new Error("Canvas not available. Ensure this runs in a DOM environment."),
    ],
  ]);
});
