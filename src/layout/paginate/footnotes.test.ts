/*
 * Checks the way of footnotes from their references in the text to the items printed at the foot
 * of each page. The first test numbers the notes, lays out handmade measures and joins pages with
 * contents, each step taking the result of the one before. The second looks only at the runs into
 * which a note is converted. Notes are measured for real, which is why the canvas has to be
 * stubbed before any test runs.
 */
import { beforeAll, expect, test } from "vitest";
import type { Footnote } from "../../model/document";
import type { ParagraphContent, Run, RunContent } from "../../model/paragraph";
import type { FlowBlock, FlowRun } from "../flow/flowBlock";
import type { FlowOptions } from "../flow/flowOptions";
import type { BlockMeasure } from "../measure/blockMeasure";
import { stubCanvas } from "../measure/stubCanvas";
import {
  buildFootnoteContentMap,
  buildFootnoteRenderItems,
  collectFootnoteRefs,
  convertFootnoteToContent,
  mapFootnotesToPages,
} from "./footnotes";
import { layoutDocument } from "./layoutDocument";

beforeAll(stubCanvas);

const run = (...content: (string | RunContent)[]): Run => ({
  type: "run",
  content: content.map((item) => (typeof item === "string" ? { type: "text", text: item } : item)),
});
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
  // Note 9 is a separator and 77 names no note, so neither uses up a number: 5 becomes 1 as the
  // first referred to, although 2 stands before it in the list.
  const ids = [5, 9, 77, 2, 5, 5];
  const blocks = ids.map((footnoteRefId, index): FlowBlock => {
    const pmStart = index * 10;
    // Text starts one position inside its paragraph. In the fourth, which begins at 30, the mark
    // stands at 35, and the last two lines start at 33 and 34, so the mark goes with them.
    const runs: FlowRun[] = [
      { kind: "text", text: "abcd", pmStart: pmStart + 1, pmEnd: pmStart + 5 },
      { kind: "text", text: "1", footnoteRefId, pmStart: pmStart + 5, pmEnd: pmStart + 6 },
    ];
    return { kind: "paragraph", id: `block-${index}`, pmStart, pmEnd: pmStart + 10, runs };
  });
  const references = collectFootnoteRefs(blocks);
  const contents = buildFootnoteContentMap(footnotes, references, [{ end: 6, contentWidth: 500 }]);
  expect([...contents].map(([id, { displayNumber }]) => [id, displayNumber])).toEqual([
    [5, 1],
    [2, 2],
  ]);

  // Five lines a page: the last lines of the fourth paragraph, with its reference, go on the second.
  const place = { fromRun: 0, toRun: 0, toChar: 0, width: 0, ascent: 0, descent: 0 };
  const measures = ids.map((id): BlockMeasure => {
    const fromChars = id === 2 ? [0, 1, 2, 3] : [0];
    const lines = fromChars.map((fromChar) => ({ ...place, fromChar, lineHeight: 20 }));
    return { kind: "paragraph", lines, totalHeight: 0 };
  });
  const { pages } = layoutDocument(blocks, measures, { pageSize: { w: 300, h: 100 + 2 * 96 } });
  const idsByPage = mapFootnotesToPages(pages, references);
  // Pages are found by position alone, so 9 and 77 are still listed here and drop out only when
  // the items are built. Note 5 is referred to twice on the second page but listed once.
  expect([...idsByPage]).toEqual([
    [1, [5, 9, 77]],
    [2, [2, 5]],
  ]);

  const five = { displayNumber: "1", text: "Five\nMore", content: contents.get(5) };
  const two = { displayNumber: "2", text: "Two", content: contents.get(2) };
  expect([...buildFootnoteRenderItems(idsByPage, contents, { package: { footnotes } })]).toEqual([
    [1, [five]],
    [2, [two, five]],
  ]);
});

test("a note is printed as its paragraphs look, behind its number", () => {
  const link: ParagraphContent = { type: "hyperlink", href: "#a", children: [run("link")] };
  const large: Run = { ...run("large"), formatting: { fontSize: 20, color: { rgb: "FF0000" } } };
  const content = [run({ type: "footnoteRef", id: 7 }, " See ", { type: "tab" }), link, large];
  const show = (footnote: Footnote, options?: FlowOptions) =>
    convertFootnoteToContent(footnote, 3, 500, options).blocks.map(({ id, runs }) => [id, runs]);

  // Runs that name no size get 8 points, while the 20 of the large run counts half points and
  // becomes 10.
  const text = { kind: "text", fontSize: 8 };
  const number = { ...text, text: "3", superscript: true };
  expect(show(note(7, content, []))).toEqual([
    [
      "fn-7-p0",
      [
        number,
        { ...text, text: " See " },
        { kind: "tab", fontSize: 8 },
        { ...text, text: "link", hyperlink: { href: "#a" } },
        { kind: "text", text: "large", fontSize: 10, color: "#FF0000" },
      ],
    ],
    ["fn-7-p1", [{ ...text, text: "" }]],
  ]);
  // A note without content still makes one paragraph, and since no text with a space of its own
  // follows, the number brings one.
  expect(show(note(8))).toEqual([["fn-8-empty", [number, { ...text, text: " " }]]]);

  // The 18 half points of the defaults become 9, for the number as for the text.
  const styles = { docDefaults: { rPr: { fontSize: 18 } }, styles: [] };
  expect(show(note(9, [run("a")]), { styles })).toMatchObject([
    ["fn-9-p0", [{ text: "3", fontSize: 9 }, { text: " " }, { text: "a", fontSize: 9 }]],
  ]);
});
