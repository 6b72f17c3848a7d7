/*
 * Checks how a ProseMirror document becomes the plain paragraphs, page breaks and heights that the
 * engine takes. The first table of cases goes through extract(), which writes each paragraph as
 * its text in brackets between the heights before and behind it. The later tests call the table
 * estimate and the paragraph format directly, without a whole document.
 */
import type { Node } from "prosemirror-model";
import { expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import { p, row } from "../../editor/schema/testDocs";
import { estimateTableBlockHeightPx } from "./blockHeights";
import { extractPagewrightDocumentFromDoc } from "./extractPagewrightDocument";
import { extractParagraphFormat } from "./paragraphFormat";

const doc = (...blocks: Node[]) => schema.node("doc", null, blocks);
const pageBreak = schema.node("pageBreak");
const image = (height: number | null) => schema.node("image", { src: "", height });
const textBox = (...blocks: Node[]) => schema.node("textBox", null, blocks);

/** Each paragraph with the heights around it; "¶" before those that begin a page. */
function extract(blocks: Node[], tableHeightsPx: number[] = [], imageHeightsPx: number[] = []) {
  const { paragraphs, pageBreakBefore, paragraphFormats } = extractPagewrightDocumentFromDoc(
    doc(...blocks),
    { tableHeightsPx, imageHeightsPx },
  );
  // The string below would hide a missing format behind its defaults, so the lengths are compared
  // first.
  expect(paragraphFormats).toHaveLength(paragraphs.length);
  return paragraphs.map((text, index) => {
    const { blockBeforePx = "", blockAfterPx = "" } = paragraphFormats[index] ?? {};
    return `${pageBreakBefore.includes(index) ? "¶" : ""}${blockBeforePx}[${text}]${blockAfterPx}`;
  });
}

// Two tables of 50 and 20 behind the last paragraph add up to 70 after it. Several breaks in a
// row, together with the paragraph's own, still give one entry, and a break behind the last
// paragraph leaves no trace. The picture inside the table uses up no image height, so "a" gets the
// first one, 60. For "b" the heights 400 and 400 alone would make 800, yet 720 is expected.
test.each<[string, string[], Parameters<typeof extract>]>([
  [
    "a table is part of the next paragraph",
    ["[a]", "50[b]"],
    [[p({}, "a"), row("x"), p({}, "b")], [50]],
  ],
  [
    "behind the last one it is part of that",
    ["[a]70"],
    [
      [p({}, "a"), row("x"), row("y")],
      [50, 20],
    ],
  ],
  ["a table alone", ["50[x]"], [[row("x")], [50]]],
  ["no text at all", ["[]"], [[pageBreak]]],
  [
    "breaks before, between and behind",
    ["¶[a]", "¶40[b]"],
    [
      [
        pageBreak,
        p({}, "a"),
        pageBreak,
        pageBreak,
        row("x"),
        p({ pageBreakBefore: true }, "b"),
        pageBreak,
      ],
    ],
  ],
  [
    "sections that go on and that break",
    ["[a]", "[b]", "¶[c]"],
    [
      [
        p({ sectionBreakType: "continuous" }, "a"),
        p({ sectionBreakType: "oddPage" }, "b"),
        p({}, "c"),
      ],
    ],
  ],
  [
    "a box holds paragraphs like any other",
    ["[a]", "30[b]"],
    [[textBox(p({}, "a"), row("x")), p({}, "b")], [30]],
  ],
  [
    "a picture in a table is part of that",
    ["50[a]60", "[b]720"],
    [
      [
        row(p({}, image(10))),
        p({}, "a", image(10)),
        p({}, image(300), "b", image(300), image(null)),
      ],
      [50],
      [60, 400, 400],
    ],
  ],
  [
    "pictures that are not shown",
    ["[]300", "[]24", "[]80", "[]180"],
    [[300, 10, 1200, null].map((height) => p({}, image(height)))],
  ],
])("%s", (_what, expected, [blocks, tables, images]) =>
  expect(extract(blocks, tables, images)).toEqual(expected),
);

/**
 * Each cell holds one empty paragraph; rows beyond the end of heights get null, which means no
 * height of their own.
 */
const table = (rows: number, { cells = 1, heights = [] as number[] } = {}) =>
  schema.node(
    "table",
    null,
    Array.from({ length: rows }, (_, index) =>
      schema.node(
        "tableRow",
        { height: heights[index] ?? null },
        Array.from({ length: cells }, () => schema.node("tableCell", null, p({}))),
      ),
    ),
  );

// Three rows make 96, or 32 each; forty at that rate would make 1280, but the expected height is
// 720.
test("a table that is not shown is as high as its rows or its text", () => {
  const tables = [table(3), table(2, { cells: 3 }), table(2, { heights: [1440] }), table(40)];
  expect(tables.map(estimateTableBlockHeightPx)).toEqual([96, 180, 136, 720]);
});

// Spacing and indents are divided by 15, so 240 becomes 16 pixels, while an "auto" line spacing is
// divided by 240, so 360 becomes 1.5. A list item at level 1 gets an indent of 96 and hangs by 24,
// but its own indentLeft replaces both. A space of 0 is kept, a line spacing of 0 is dropped.
// toStrictEqual also refuses keys that are present but undefined, so absent values must be left
// out.
test.each([
  [
    { spaceBefore: 240, spaceAfter: 0 },
    { spacingBeforePx: 16, spacingAfterPx: 0 },
  ],
  [{ lineSpacing: 360, lineSpacingRule: "auto" }, { lineHeightMultiplier: 1.5 }],
  [{ lineSpacing: 240, lineSpacingRule: "exact" }, { lineHeightPx: 16 }],
  [{ lineSpacing: 0 }, {}],
  [{ numPr: { numId: 3, ilvl: 1 } }, { indentLeftPx: 96, firstLineIndentPx: -24 }],
  [{ numPr: { numId: 3 }, indentLeft: 360 }, { indentLeftPx: 24 }],
  [{ numPr: { numId: 0 } }, {}],
  [{ indentFirstLine: 360, hangingIndent: true }, { firstLineIndentPx: -24 }],
  [
    { indentFirstLine: 360, indentRight: 720 },
    { firstLineIndentPx: 24, indentRightPx: 48 },
  ],
])("a paragraph with %j", (attrs, format) =>
  expect(extractParagraphFormat(p(attrs))).toStrictEqual(format),
);
