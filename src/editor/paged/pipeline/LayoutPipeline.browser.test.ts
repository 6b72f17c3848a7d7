/*
 * Checks that pages brought up to date after an edit equal pages painted from nothing. One small
 * document is parsed once, and every test edits a new editor state made from it. `Pages` couples a
 * pipeline with its own container and returns the HTML of each page: a second `show` on the same
 * instance builds on what the first left behind, while a new instance starts with nothing. The
 * last test paints nothing and reads the measured lines instead.
 */
import { EditorState, type Transaction } from "prosemirror-state";
import { afterEach, beforeAll, expect, test } from "vitest";
import { updatePositions } from "../../../layout/paint/movedPages";
import type { Document, HeaderFooter } from "../../../model/document";
import { makeDocx } from "../../../model/read/docxFixture";
import { parseDocx } from "../../../model/read/parseDocx";
import { schema } from "../../schema/schema";
import { toProseDoc } from "../../state/convert/toProseDoc";
import { LayoutPipeline } from "./LayoutPipeline";

const paragraph = (content: string, properties = "") =>
  `<w:p><w:pPr>${properties}</w:pPr><w:r>${content}</w:r></w:p>`;
const text = (words: string) => `<w:t>${words}</w:t>`;
const SENTENCE = text("And the evening and the morning were the first day. ".repeat(8));

const CELL = `<w:tc>${paragraph(text("cell")).repeat(2)}</w:tc>`;

/** A dozen small pages. The note, the table and the list stand on the second and third. */
const BODY = [
  ...Array<string>(6).fill(paragraph(SENTENCE)),
  paragraph(`${SENTENCE}<w:footnoteReference w:id="2"/>`),
  `<w:tbl>${`<w:tr>${CELL.repeat(2)}</w:tr>`.repeat(3)}</w:tbl>`,
  ...["one", "two"].map((item) =>
    paragraph(text(item), '<w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr>'),
  ),
  ...Array<string>(24).fill(paragraph(SENTENCE)),
].join("");
const FOOTNOTES = `<w:footnotes xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:footnote w:id="2">${paragraph(text("A note"))}</w:footnote></w:footnotes>`;

let document: Document;
beforeAll(async () => {
  const docx = await makeDocx(BODY, { "word/footnotes.xml": FOOTNOTES });
  document = await parseDocx(docx, { preloadFonts: false });
});
// Each `Pages` adds a container to the body and never removes it. The global has to be spelled
// out, because `document` here is the parsed one.
afterEach(() => globalThis.document.body.replaceChildren());

/**
 * The position just before a top-level node: 0 for the first, then the sizes of those before it
 * added up. Adding 1 steps into a paragraph. In BODY index 6 is the paragraph with the note, 7 the
 * table, 8 and 9 the list items.
 */
const startOf = ({ doc }: Transaction, index: number) =>
  doc.children.slice(0, index).reduce((pos, node) => pos + node.nodeSize, 0);

const picture = (height: number) =>
  schema.node("image", {
    src: "data:,",
    width: 90,
    height,
    displayMode: "float",
    cssFloat: "left",
    wrapType: "square",
  });

const HEADER: HeaderFooter = {
  type: "header",
  hdrFtrType: "default",
  content: Array(4).fill({
    type: "paragraph",
    content: [{ type: "run", content: [{ type: "text", text: "The Long Road" }] }],
  }),
};

const MARGINS = { marginTop: 900, marginRight: 600, marginBottom: 600, marginLeft: 600 };
/**
 * Less the margins, 7800 by 5500 is left for the text.
 */
const SMALL_PAGES = { pageWidth: 9000, pageHeight: 7000, ...MARGINS };

/** The first pages of a document, as long as it is written on. */
class Pages {
  private readonly pipeline = new LayoutPipeline();
  private readonly container = globalThis.document.createElement("div");

  constructor() {
    globalThis.document.body.append(this.container);
  }

  show({ doc }: EditorState, headerContent?: HeaderFooter): string[] {
    const setup = { document, sectionProperties: SMALL_PAGES, headerContent, pageGap: 24 };
    // With no container `goOn` lays out but paints nothing. Once whole, the pipeline stays so, and
    // later calls go straight to `run`.
    while (!this.pipeline.isWhole) this.pipeline.goOn(doc, setup, null);
    this.pipeline.run(doc, setup, this.container, () => {});
    updatePositions();
    // Blocks in tables are numbered anew every time.
    return Array.from(this.container.children, (page) =>
      page.innerHTML.replaceAll(/ data-block-id="[^"]*"/g, ""),
    );
  }
}

// The 4 added to the start of the table steps into table, row, cell and paragraph, so the text
// lands before the first letter of the first cell. The header case leaves the text alone: only the
// setup differs.
test.each<[string, (tr: Transaction) => Transaction, HeaderFooter?]>([
  ["a letter at the start", (tr) => tr.insertText("x", 1)],
  ["a letter behind the note", (tr) => tr.insertText("x", startOf(tr, 12) + 5)],
  ["a letter in a cell", (tr) => tr.insertText("x", startOf(tr, 7) + 4)],
  ["a cell that grows", (tr) => tr.insertText("And God saw. ".repeat(20), startOf(tr, 7) + 4)],
  ["a page more before the note", (tr) => tr.insertText("And God saw. ".repeat(200), 1)],
  ["the note gone", (tr) => tr.delete(startOf(tr, 6), startOf(tr, 7))],
  ["a list item gone", (tr) => tr.delete(startOf(tr, 8), startOf(tr, 9))],
  ["a picture beside the text", (tr) => tr.insert(startOf(tr, 1) + 1, picture(150))],
  ["a picture over the foot of a page", (tr) => tr.insert(startOf(tr, 1) + 1, picture(290))],
  ["a header that needs room", (tr) => tr, HEADER],
])("with %s the pages are as if painted anew", (_what, edit, header) => {
  const state = EditorState.create({ doc: toProseDoc(document) });
  const pages = new Pages();
  const before = pages.show(state);
  const edited = state.apply(edit(state.tr));
  const after = pages.show(edited, header);
  // Without this an edit that changes nothing on the pages would pass unnoticed.
  expect(after).not.toEqual(before);
  expect(after).toEqual(new Pages().show(edited, header));
  // The way back must leave no trace of the edit in what the pipeline keeps.
  expect(pages.show(state)).toEqual(before);
});

test("behind a letter in a word of thousands of pieces the pages are as if painted anew", () => {
  // Bold on every other letter keeps neighbours from joining into one text node. With no space
  // between them they form a single word.
  const pieces = Array.from({ length: 16_000 }, (_, index) =>
    schema.text("abcde"[index % 5] ?? "", index % 2 ? [schema.mark("bold")] : []),
  );
  const state = EditorState.create({ doc: toProseDoc(document) });
  const long = state.apply(state.tr.insert(1, pieces));
  const pages = new Pages();
  pages.show(long);
  // Both edits start from `long`, so the second `show` also has to take back the "x". Deleting the
  // plain letter at 9 makes two bold neighbours meet and join.
  for (const edited of [
    long.apply(long.tr.insertText("x", 400)),
    long.apply(long.tr.delete(9, 10)),
  ])
    expect(pages.show(edited)).toEqual(new Pages().show(edited));
});

test.each([
  ["over the foot of its page narrows no line of the next one", 290, [true, false, false]],
  ["over the edge of the paper goes to the next page", 360, [false, true, false]],
])("a picture that reaches %s", (_where, height, expected) => {
  const { tr } = EditorState.create({ doc: toProseDoc(document) });
  const { doc } = tr.insert(startOf(tr, 1) + 1, picture(height));
  const pipeline = new LayoutPipeline();
  pipeline.run(doc, { document, sectionProperties: SMALL_PAGES, pageGap: 24 }, null, () => {});
  const narrowLines = pipeline.layout?.pages.slice(0, 3).map(({ fragments }) =>
    fragments.some((fragment) => {
      // Measures have no id of their own; they are found by the index of their block.
      const measure =
        pipeline.measures[pipeline.blocks.findIndex(({ id }) => id === fragment.blockId)];
      if (fragment.kind !== "paragraph" || measure?.kind !== "paragraph") return false;
      // A paragraph can be split between pages, so only the lines from `fromLine` up to, but not
      // including, `toLine` count for this one.
      return measure.lines
        .slice(fragment.fromLine, fragment.toLine)
        .some((line) => line.leftOffset);
    }),
  );
  expect(narrowLines).toEqual(expected);
});
