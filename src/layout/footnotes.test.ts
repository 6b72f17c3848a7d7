/*
 * Follows footnotes from their references in the text to the items that are printed. The first
 * test takes one set of references through numbering, page layout, reserved heights and render
 * items, each step using the results of those before. The second looks at the runs a single note
 * is turned into.
 */
import { beforeAll, expect, test } from "vitest";
import type { Footnote } from "../model/document";
import type { ParagraphContent, Run, RunContent } from "../model/paragraph";
import type { BlockMeasure } from "./blockMeasure";
import type { FlowBlock } from "./flowBlock";
import {
  buildFootnoteContentMap,
  buildFootnoteRenderItems,
  calculateFootnoteReservedHeights,
  collectFootnoteRefs,
  convertFootnoteToContent,
  mapFootnotesToPages,
} from "./footnotes";
import { layoutDocument } from "./layoutDocument";
import { stubCanvas } from "./stubCanvas";

beforeAll(stubCanvas);

const run = (...content: (string | RunContent)[]): Run => ({
  type: "run",
  content: content.map((item) => (typeof item === "string" ? { type: "text", text: item } : item)),
});
/**
 * Each further argument is one paragraph; without any, the note is empty.
 */
const note = (id: number, ...paragraphs: ParagraphContent[][]): Footnote => ({
  type: "footnote",
  id,
  noteType: "normal",
  content: paragraphs.map((content) => ({ type: "paragraph", content })),
});

test("notes are numbered by their first references and stand on the pages of those", () => {
  const footnotes: Footnote[] = [
    { ...note(9, [run("-")]), noteType: "separator" },
    note(2, [run("Two")]),
    note(5, [run("Five")], [run("More")]),
  ];
  // Note 9 is a separator and 77 does not exist, so neither gets a number. Note 5 is referred to
  // three times, on both pages.
  const ids = [5, 9, 77, 2, 5, 5];
  const blocks = ids.map((footnoteRefId, index): FlowBlock => {
    const pmStart = index * 10;
    const reference = { text: "1", footnoteRefId, pmStart: pmStart + 5, pmEnd: pmStart + 6 };
    const runs = [{ kind: "text" as const, ...reference }];
    return { kind: "paragraph", id: `block-${index}`, pmStart, pmEnd: pmStart + 10, runs };
  });
  const references = collectFootnoteRefs(blocks);
  const contents = buildFootnoteContentMap(footnotes, references, 500);
  // The order of the references decides, not that of the list: 5 comes first and gets 1, though 2
  // stands before it in the file.
  expect([...contents].map(([id, { displayNumber }]) => [id, displayNumber])).toEqual([
    [5, 1],
    [2, 2],
  ]);

  // Four lines a page: the paragraph of note 2 goes on on the second one.
  const line = { fromRun: 0, fromChar: 0, toRun: 0, toChar: 0, width: 0, ascent: 0, descent: 0 };
  const measures = ids.map((id): BlockMeasure => {
    const lines = Array(id === 2 ? 2 : 1).fill({ ...line, lineHeight: 20 });
    return { kind: "paragraph", lines, totalHeight: 0 };
  });
  // The 2 * 96 is taken up by the margins above and below, which leaves 80 pixels for four lines
  // of 20.
  const { pages } = layoutDocument(blocks, measures, { pageSize: { w: 300, h: 80 + 2 * 96 } });
  const idsByPage = mapFootnotesToPages(pages, references);
  // The mapping does not ask whether a note exists, so 9 and 77 are listed. The paragraph of note
  // 2 lies on both pages and counts for the first. The last two references to 5 make one entry.
  expect([...idsByPage]).toEqual([
    [1, [5, 9, 77, 2]],
    [2, [5]],
  ]);

  // Note 2 has a single line, so its height serves as the unit below. The check also fails if the
  // note is missing, as the height is then 0.
  const lineHeight = contents.get(2)?.height ?? 0;
  expect(lineHeight).toBeGreaterThan(10);
  // Page 1 holds two lines of note 5 and one of note 2, page 2 the two of note 5 again. Notes 9
  // and 77 have no content and add nothing; 12 is for the rule.
  expect([...calculateFootnoteReservedHeights(idsByPage, contents)]).toEqual([
    [1, 3 * lineHeight + 12],
    [2, 2 * lineHeight + 12],
  ]);
  const five = { displayNumber: "1", text: "Five\nMore" };
  const two = { displayNumber: "2", text: "Two" };
  expect([...buildFootnoteRenderItems(idsByPage, contents, { package: { footnotes } })]).toEqual([
    [1, [five, two]],
    [2, [five]],
  ]);
});

test("a note is measured with its number and the text that is printed", () => {
  const link: ParagraphContent = { type: "hyperlink", children: [run("link")] };
  const large: Run = { ...run("large"), formatting: { fontSize: 20, color: { rgb: "FF0000" } } };
  const content = [run({ type: "footnoteRef", id: 7 }, "See ", { type: "tab" }), link, large];
  const text = { kind: "text", fontSize: 8 };
  const runsOf = (footnote: Footnote) =>
    convertFootnoteToContent(footnote, 3, 500).blocks.map(({ id, runs }) => [id, runs]);

  // The reference mark inside the note gives no run, as the number 3 is put in front instead. A
  // run with a size of its own keeps it, here 20 half-points or 10 points, and the rest get 8. The
  // empty second paragraph gets an empty text.
  expect(runsOf(note(7, content, []))).toEqual([
    [
      "fn-7-p0",
      [
        { ...text, text: "3  ", superscript: true },
        { ...text, text: "See " },
        { kind: "tab", fontSize: 8 },
        { ...text, text: "link" },
        { kind: "text", text: "large", fontSize: 10, color: "#FF0000" },
      ],
    ],
    ["fn-7-p1", [{ ...text, text: "" }]],
  ]);
  // A note without paragraphs still gives one block, but without its number.
  expect(runsOf(note(8))).toEqual([["fn-8-empty", [{ ...text, text: "" }]]]);
});
