/*
 * Lays out small documents and checks the elements painted for them in a real browser. Blocks
 * written by hand are measured, paginated and painted by paintPages, which puts the pages into the
 * body so that boxes and computed styles can be read. Some tests compare an outline of classes,
 * data attributes and text, on which code that reads the pages relies; others compare positions in
 * pixels. Positions in the editing document are counted by the paragraph helper, so the numbers in
 * the snapshots follow from the texts and the start positions given.
 */
import { afterEach, expect, test } from "vitest";
import type {
  FlowBlock,
  FlowParagraphAttrs,
  FlowRun,
  FlowRunFormatting,
  FlowTableCell,
  ImageFlowRun,
  ParagraphBlock,
  TableBlock,
} from "../flow/flowBlock";
import { measureBlocks } from "../measure/measureBlocks";
import { layoutDocument } from "../paginate/layoutDocument";
import { buildPageRenderArgs, renderPage } from "./pagePainting";
import type { RenderPagesOptions } from "./paintedPage";

/**
 * With the margins, a page is 400 + 2 * 50 = 500 pixels wide. Many expected numbers below, such as
 * a right edge at 400, are derived from this width.
 */
const CONTENT_WIDTH = 400;
const MARGIN = 50;

// paintPages leaves its pages in the body. Without this the pages of one test would still stand
// there in the next.
afterEach(() => document.body.replaceChildren());

/** Lays the blocks out on pages that hold `contentHeight` pixels, and paints them. */
function paintPages(
  blocks: FlowBlock[],
  { contentHeight = 500, ...options }: RenderPagesOptions & { contentHeight?: number } = {},
): HTMLElement[] {
  // Measured at the same width that the margins leave for the text, otherwise the lines would
  // break elsewhere than the page has room for.
  const measures = measureBlocks(blocks, CONTENT_WIDTH);
  const { pages } = layoutDocument(blocks, measures, {
    pageSize: { w: CONTENT_WIDTH + 2 * MARGIN, h: contentHeight + 2 * MARGIN },
    margins: { top: MARGIN, right: MARGIN, bottom: MARGIN, left: MARGIN, header: 20, footer: 20 },
  });
  // Measures are matched to blocks by index, while the painter looks both up by block id. Ids must
  // therefore differ within a test; the paragraph helper makes them from the start position.
  const blockLookup = new Map(
    blocks.flatMap((block, index) => {
      const measure = measures[index];
      return measure ? [[block.id, { block, measure }] as const] : [];
    }),
  );
  return pages.map((page) => {
    // The options come after the lookup, so a test can put its own blockLookup in place of the one
    // built here, as the test of placeholders does with an empty map.
    const args = buildPageRenderArgs(page, pages.length, { blockLookup, ...options });
    const painted = renderPage(page, args.context, args.pageOptions);
    // Only an element in the document has a layout. Detached, its bounding boxes would be zero and
    // its computed styles empty.
    document.body.append(painted);
    return painted;
  });
}

/** A paragraph that starts at `pos`, with every run where it stands in the editing document. */
function paragraph(pos: number, runs: FlowRun[], attrs: FlowParagraphAttrs = {}): ParagraphBlock {
  // The paragraph's own start takes one position and its end another. With runs "one", a break,
  // "two", a tab and a field from 0, the runs stand at 1–4, 4–5, 5–8, 8–9 and 9–10, and the
  // paragraph ends at 11. An empty paragraph at 11 ends at 13.
  let end = pos + 1;
  const placed = runs.map((run) => {
    const pmStart = end;
    // Text takes a position for each character; a break, tab, field or picture takes one, whatever
    // it shows.
    end += run.kind === "text" ? run.text.length : 1;
    return { ...run, pmStart, pmEnd: end };
  });
  return {
    kind: "paragraph",
    id: `block-${pos}`,
    pmStart: pos,
    pmEnd: end + 1,
    runs: placed,
    attrs,
  };
}

/**
 * Has no positions yet: paragraph adds them to a copy of the run, so one constant such as
 * lineBreak can stand in several paragraphs.
 */
const text = (content: string, formatting: FlowRunFormatting = {}): FlowRun => ({
  kind: "text",
  text: content,
  ...formatting,
});
const lineBreak: FlowRun = { kind: "lineBreak" };
const tab: FlowRun = { kind: "tab" };
const picture = (attrs: Partial<ImageFlowRun> = {}): ImageFlowRun => ({
  kind: "image",
  src: "data:,",
  width: 100,
  height: 50,
  ...attrs,
});

/** Classes, data and text of the painted elements, without their looks. */
function outline(element: Element, indent = ""): string {
  // Styles are left out on purpose of comparison: a snapshot changes with the structure, the names
  // and the data, not with a colour or a size. The prefix "data-" is cut off, being the same for
  // all.
  const data = [...element.attributes]
    .filter(({ name }) => name.startsWith("data-"))
    .map(({ name, value }) => `${name.slice(5)}=${value}`);
  // Text of the element itself, not of its descendants, which show theirs on their own lines. An
  // element without a class goes by its tag, such as "a" or "img".
  const ownText = [...element.childNodes].filter((node) => node instanceof Text);
  const name = element.className || element.localName;
  const line = [name, ...data, ...ownText.map((node) => `"${node.data}"`)].join(" ");
  return [
    indent + line,
    ...[...element.children].map((child) => outline(child, `${indent}  `)),
  ].join("\n");
}

const outlinePages = (pages: HTMLElement[]) => pages.map((page) => outline(page)).join("\n");
/**
 * Leaves out the page, its header and its footer. It relies on the content area being the page's
 * first child; a blank line parts one page from the next.
 */
const outlineContents = (pages: HTMLElement[]) =>
  pages
    .map((page) =>
      [...(page.firstElementChild?.children ?? [])].map((part) => outline(part)).join("\n"),
    )
    .join("\n\n");

test("readers find paragraphs by their attributes", () => {
  const field: FlowRun = { kind: "field", fieldType: "PAGE", fallback: "" };
  // At 32 pixels a page holds one line here, so the break splits the first paragraph over two
  // pages. Both fragments keep the positions 0 to 11 of the whole paragraph, while their runs have
  // their own. The field has an empty fallback and prints "2", the page on which it stands.
  const pages = paintPages(
    [
      paragraph(0, [text("one"), lineBreak, text("two"), tab, field], { styleId: "Quote" }),
      paragraph(11, []),
      paragraph(13, [text("link", { hyperlink: { href: "#a" } }), picture()], { listMarker: "a)" }),
    ],
    { contentHeight: 32 },
  );
  expect(outlinePages(pages)).toMatchInlineSnapshot(`
    "layout-page page-number=1
      layout-page-content
        layout-paragraph block-id=block-0 pm-start=0 pm-end=11 from-line=0 to-line=1 continues-on-next=true style-id=Quote
          layout-line
            layout-run layout-run-text pm-start=1 pm-end=4 "one"
            layout-run layout-run-linebreak pm-start=4 pm-end=5
      layout-page-header
      layout-page-footer
    layout-page page-number=2
      layout-page-content
        layout-paragraph block-id=block-0 pm-start=0 pm-end=11 from-line=1 to-line=2 continues-from-prev=true style-id=Quote
          layout-line
            layout-run layout-run-text pm-start=5 pm-end=8 "two"
            layout-run layout-run-tab pm-start=8 pm-end=9 " "
            layout-run layout-run-text pm-start=9 pm-end=10 "2"
      layout-page-header
      layout-page-footer
    layout-page page-number=3
      layout-page-content
        layout-paragraph block-id=block-11 pm-start=11 pm-end=13 from-line=0 to-line=1
          layout-line
            layout-run layout-empty-run " "
      layout-page-header
      layout-page-footer
    layout-page page-number=4
      layout-page-content
        layout-paragraph block-id=block-13 pm-start=13 pm-end=20 from-line=0 to-line=1
          layout-line
            layout-list-marker "a)"
            layout-run layout-run-text pm-start=14 pm-end=18
              a "link"
            layout-run layout-run-image pm-start=18 pm-end=19
      layout-page-header
      layout-page-footer"
  `);
});

test.each([
  ["as its title is", {}, "bold"],
  ["unless the list says otherwise", { markerFormatting: { bold: false } }, ""],
])("a chapter's number is bold %s", (_when, attrs, weight) => {
  // The attributes of the case come last and can overrule defaultBold, which makes the title bold.
  // In the second case the marker's own formatting wins, and no weight is written at all.
  const heading = { listMarker: "1.", defaultBold: true, ...attrs } as const;
  const [page] = paintPages([paragraph(0, [text("Rain")], heading)]);
  const marker = page?.querySelector<HTMLElement>(".layout-list-marker");
  expect(marker?.style.fontWeight).toBe(weight);
});

test("readers find pictures by their attributes", () => {
  const floating = picture({ wrapType: "square", displayMode: "float" });
  const between = picture({ displayMode: "block" });
  const pages = paintPages([
    paragraph(0, [text("beside"), floating, between, text("below")]),
    { kind: "image", id: "block-1", pmStart: 15, pmEnd: 16, src: "data:," },
  ]);
  expect(outlineContents(pages)).toMatchInlineSnapshot(`
    "layout-floating-images-layer
      layout-page-floating-image pm-start=7 pm-end=8
        img
    layout-paragraph block-id=block-0 pm-start=0 pm-end=15 from-line=0 to-line=3
      layout-line
        layout-run layout-run-text pm-start=1 pm-end=7 "beside"
      layout-line
        layout-block-image pm-start=8 pm-end=9
          img
      layout-line
        layout-run layout-run-text pm-start=9 pm-end=14 "below"
    layout-image block-id=block-1 pm-start=15 pm-end=16
      img"
  `);
});

/**
 * Holds one paragraph with a single letter, so a cell at 3 ends at 6 and its letter stands at 4–5.
 */
const cell = (pos: number, attrs: Partial<FlowTableCell> = {}): FlowTableCell => ({
  blocks: [paragraph(pos, [text("x")])],
  ...attrs,
});

test("readers find tables by their attributes", () => {
  // Two rows of 24 pixels fit into 50, a third would need 72, so the table breaks after row 1. In
  // that row the cell that spans two rows still fills column 0: cell index 0 has column index 1
  // there. The handles at the bottom and right edge appear with the last fragment alone.
  const table: TableBlock = {
    kind: "table",
    id: "block-0",
    pmStart: 0,
    pmEnd: 40,
    columnWidths: [100, 100, 100],
    rows: [
      { height: 24, cells: [cell(3, { rowSpan: 2 }), cell(8, { colSpan: 2 })] },
      { height: 24, cells: [cell(15), cell(20)] },
      { height: 24, cells: [cell(27, { colSpan: 3 })] },
    ],
  };
  expect(outlineContents(paintPages([table], { contentHeight: 50 }))).toMatchInlineSnapshot(`
    "layout-table block-id=block-0 pm-start=0 pm-end=40 from-row=0 to-row=2
      layout-table-resize-handle column-index=0 table-block-id=block-0 table-pm-start=0
      layout-table-resize-handle column-index=1 table-block-id=block-0 table-pm-start=0
      layout-table-row row-index=0
        layout-table-cell pm-start=3 pm-end=6 cell-index=0 column-index=0 row-span=2
          layout-table-cell-content
            layout-paragraph block-id=block-3 pm-start=3 pm-end=6 from-line=0 to-line=1
              layout-line
                layout-run layout-run-text pm-start=4 pm-end=5 "x"
        layout-table-cell pm-start=8 pm-end=11 cell-index=1 column-index=1
          layout-table-cell-content
            layout-paragraph block-id=block-8 pm-start=8 pm-end=11 from-line=0 to-line=1
              layout-line
                layout-run layout-run-text pm-start=9 pm-end=10 "x"
      layout-table-row row-index=1
        layout-table-cell pm-start=15 pm-end=18 cell-index=0 column-index=1
          layout-table-cell-content
            layout-paragraph block-id=block-15 pm-start=15 pm-end=18 from-line=0 to-line=1
              layout-line
                layout-run layout-run-text pm-start=16 pm-end=17 "x"
        layout-table-cell pm-start=20 pm-end=23 cell-index=1 column-index=2
          layout-table-cell-content
            layout-paragraph block-id=block-20 pm-start=20 pm-end=23 from-line=0 to-line=1
              layout-line
                layout-run layout-run-text pm-start=21 pm-end=22 "x"
      layout-table-row-resize-handle row-index=0 table-block-id=block-0 table-pm-start=0

    layout-table block-id=block-0 pm-start=0 pm-end=40 from-row=2 to-row=3
      layout-table-resize-handle column-index=0 table-block-id=block-0 table-pm-start=0
      layout-table-resize-handle column-index=1 table-block-id=block-0 table-pm-start=0
      layout-table-row row-index=2
        layout-table-cell pm-start=27 pm-end=30 cell-index=0 column-index=0
          layout-table-cell-content
            layout-paragraph block-id=block-27 pm-start=27 pm-end=30 from-line=0 to-line=1
              layout-line
                layout-run layout-run-text pm-start=28 pm-end=29 "x"
      layout-table-edge-handle-bottom row-index=2 is-edge=bottom table-block-id=block-0 table-pm-start=0
      layout-table-edge-handle-right column-index=2 is-edge=right table-block-id=block-0 table-pm-start=0"
  `);
});

test("readers pass over the headings that a table repeats", () => {
  const row = (pos: number, content: string) => ({
    cells: [{ blocks: [paragraph(pos, [text(content)])] }],
    height: 24,
  });
  // 60 pixels hold two rows of 24. The first page shows the heading and "one", the second the
  // repeated heading and "two".
  const rows = [{ ...row(2, "heading"), isRepeated: true }, row(15, "one"), row(24, "two")];
  const table: TableBlock = { kind: "table", id: "block-0", pmStart: 0, pmEnd: 32, rows };
  const [, page] = paintPages([table], { contentHeight: 60 });
  expect(page?.textContent).toBe("headingtwo");
  // The repeated heading is visible text but has no element of the class by which readers find
  // runs, so the first run found is the row's own. That row still stands 24 pixels down, below the
  // heading.
  expect(page?.querySelector(".layout-run")?.textContent).toBe("two");
  expect(page?.querySelector<HTMLElement>(".layout-table-row")?.style.top).toBe("24px");
});

test("a row over several pages shows every line once, and whole", () => {
  // Heights whose sum depends on the order in which they are added.
  const spacing = { before: 2.7, after: 10.1, line: 1.07, lineUnit: "multiplier" } as const;
  // 10 numbers of two characters with their space, 90 of three and 100 of four make 690
  // characters. Paragraphs placed 1000 apart therefore never overlap in their positions.
  const words = Array.from({ length: 200 }, (_, index) => `${index} `).join("");
  const blocks = Array.from({ length: 60 }, (_, index) =>
    paragraph(index * 1000, [text(words)], { spacing }),
  );
  const rows = [{ cells: [{ blocks }] }];
  const table: TableBlock = { kind: "table", id: "block-0", pmStart: 0, pmEnd: 60000, rows };
  const pages = paintPages([table], { contentHeight: 303 });
  // The joined text of all pages must be the words 60 times over: a missing line and a repeated
  // one both fail here.
  expect(pages.map((page) => page.textContent).join("")).toBe(words.repeat(blocks.length));
  for (const page of pages) {
    const { bottom = 0 } = page.querySelector(".layout-table")?.getBoundingClientRect() ?? {};
    const lines = [...page.querySelectorAll(".layout-line")];
    // That the text is there does not show that it can be seen: the last line must also end above
    // the table's lower edge on its page.
    expect(lines.at(-1)?.getBoundingClientRect().bottom).toBeLessThan(bottom);
  }
});

test("a cell over several pages shows its text on the first, and its frame on all", () => {
  const line = { style: "solid", width: 1 };
  const borders = { top: line, right: line, bottom: line, left: line };
  // Spans all five rows, 120 pixels in sum, of which a page holds two rows. Centred in the whole
  // height, the letter would stand around 60 and so beyond the first page's 48 pixels; it is
  // expected within what that page shows.
  const merged = cell(3, { rowSpan: 5, verticalAlign: "center", borders });
  const rows = [10, 20, 30, 40, 50].map((pos) => ({ height: 24, cells: [cell(pos)] }));
  rows[0]?.cells.unshift(merged);
  const table: TableBlock = { kind: "table", id: "block-0", pmStart: 0, pmEnd: 60, rows };
  const [page, ...others] = paintPages([table], { contentHeight: 60 });
  const { bottom = 0 } = page?.querySelector(".layout-table")?.getBoundingClientRect() ?? {};
  const shown = page?.querySelector(".layout-run")?.getBoundingClientRect();
  expect(shown?.bottom).toBeLessThanOrEqual(bottom);
  const frames = others.map((other) => {
    // The first cell in the first row of a later page is the continued one. It has no text but
    // keeps its borders. Rows 2 and 3 give it 48 pixels on the second page, row 4 gives it 24 on
    // the third.
    const frame = other.querySelector(".layout-table-row > div");
    const { borderWidth, height } = frame ? getComputedStyle(frame) : {};
    return [frame?.textContent, borderWidth, height];
  });
  expect(frames).toEqual([
    ["", "1px", "48px"],
    ["", "1px", "24px"],
  ]);
});

test("readers find what cannot be painted", () => {
  const blocks = [paragraph(0, [text("one"), lineBreak, text("two")]), paragraph(10, [])];
  // With nothing in the lookup the painter knows neither blocks nor measures. The placeholders
  // still carry the block id, the positions and the lines, so a position can be found although no
  // text is shown.
  const pages = paintPages(blocks, { contentHeight: 20, blockLookup: new Map() });
  expect(outlineContents(pages)).toMatchInlineSnapshot(`
    "layout-fragment layout-fragment-paragraph block-id=block-0 pm-start=0 pm-end=9 from-line=0 to-line=1 continues-on-next=true

    layout-fragment layout-fragment-paragraph block-id=block-0 pm-start=0 pm-end=9 from-line=1 to-line=2 continues-from-prev=true

    layout-fragment layout-fragment-paragraph block-id=block-10 pm-start=10 pm-end=12 from-line=0 to-line=1"
  `);
});

/** Where the visible text of every line stands in the content area, in whole pixels. */
function findTextEdges(page: HTMLElement | undefined) {
  const content = page?.querySelector(".layout-page-content");
  const origin = content?.getBoundingClientRect().left ?? 0;
  return [...(content?.querySelectorAll(".layout-line") ?? [])].map((line) => {
    const texts = [...line.querySelectorAll(".layout-run-text")].map((span) => {
      // A range measures the text, where the span's own box would also count the space at the
      // line's end. The range is cut before that space, since it would push the right edge past
      // the column.
      const range = document.createRange();
      range.selectNodeContents(span);
      const node = span.firstChild;
      if (node instanceof Text) range.setEnd(node, node.data.trimEnd().length);
      return range.getBoundingClientRect();
    });
    // A line can hold several spans, so its edges are the outermost of them. A line without text
    // gives infinite numbers here; callers leave such a line out.
    const left = Math.min(...texts.map((rect) => rect.left));
    const right = Math.max(...texts.map((rect) => rect.right));
    return [Math.round(left - origin), Math.round(right - origin)];
  });
}

/**
 * Ends with a space, so that copies and runs joined together can break between them.
 */
const WORDS = "The morning lay over the harbour like a wet cloth, and nobody had heard the bell. ";
const border = { style: "single", width: 1, color: "#000000" };
const box = { top: border, bottom: border, left: border, right: border };

test.each<[string, FlowParagraphAttrs, [number, number], [number, number]]>([
  ["a first-line indent", { indent: { firstLine: 40 } }, [40, 400], [0, 400]],
  ["a hanging indent", { indent: { left: 50, hanging: 20 } }, [30, 400], [50, 400]],
  ["borders and a right indent", { indent: { right: 30 }, borders: box }, [0, 370], [0, 370]],
])("justified text fills its column with %s", (_what, attrs, first, following) => {
  // The italic run in the middle puts several spans into one line, whose widths must still add up
  // to the full column.
  const runs = [text(WORDS + WORDS), text(WORDS, { italic: true }), text(WORDS)];
  const [page] = paintPages([paragraph(0, runs, { alignment: "justify", ...attrs })]);
  // The last line of a justified paragraph is not stretched, so its right edge says nothing. More
  // than three lines must remain, or the comparison below would prove little.
  const edges = findTextEdges(page).slice(0, -1);
  expect(edges.length).toBeGreaterThan(3);
  // The first line has its own edges, the rest share theirs. A left indent of 50 with 20 hanging
  // starts the first line at 50 - 20 = 30 and the others at 50; a right indent of 30 ends them at
  // 400 - 30 = 370.
  expect(edges).toEqual(edges.map((_edge, index) => (index === 0 ? first : following)));
});

test("a picture between the lines of justified text stands in the middle, and the first line below it", () => {
  const runs = [picture({ displayMode: "block" }), text(WORDS + WORDS)];
  const indent = { firstLine: 40 };
  const [page] = paintPages([paragraph(0, runs, { alignment: "justify", indent })]);
  // Both boxes may be missing, and then count as 0, so that the test fails on a number rather than
  // on a property of undefined.
  const [{ x = 0 } = {}, { x: imageX = 0, width = 0 } = {}] = [".layout-page-content", "img"].map(
    (selector) => page?.querySelector(selector)?.getBoundingClientRect(),
  );
  expect(imageX - x).toBeCloseTo((400 - width) / 2, 0);
  expect(findTextEdges(page).slice(1, 3)).toEqual([
    [40, 400],
    [0, 400],
  ]);
});

test("page numbers end at their tab stop, whatever the fonts", () => {
  // 6000 twentieths of a point are 400 pixels, the right edge of the column. With an end tab the
  // text after it must end there, even where it consists of two runs in different styles, as "1"
  // and "23" do.
  const tabs = [{ val: "end" as const, pos: 6000, leader: "dot" as const }];
  const [page] = paintPages([
    paragraph(0, [text("One", { bold: true, fontSize: 20 }), tab, text("9")], { tabs }),
    paragraph(
      10,
      [text("Two", { fontFamily: "Georgia" }), tab, text("1", { italic: true }), text("23")],
      { tabs },
    ),
  ]);
  expect(findTextEdges(page)).toEqual([
    [0, 400],
    [0, 400],
  ]);
});

test("a picture between the lines takes the room that was measured for it", () => {
  const between = picture({ displayMode: "block", distTop: 10, distBottom: 15 });
  const [page] = paintPages([paragraph(0, [text("above"), between, text("below")])]);
  const lines = [...(page?.querySelectorAll(".layout-line") ?? [])].map((line) =>
    line.getBoundingClientRect(),
  );
  // 10 above, 50 of the picture and 15 below make 75. The neighbouring lines must touch this one,
  // or the text would leave the place that pagination counted on.
  expect(lines[1]?.height).toBe(75);
  expect(lines[1]?.top).toBeCloseTo(lines[0]?.bottom ?? 0);
  expect(lines[2]?.top).toBeCloseTo(lines[1]?.bottom ?? 0);
});

const dotted = { ...box, between: { ...border, style: "dotted" } };
/**
 * Differs from dotted in the colour of one side, which is enough to keep two paragraphs from
 * sharing a box.
 */
const red = { ...dotted, left: { ...border, color: "#ff0000" } };

// Each case names the borders of the paragraphs, the height of a page, and the top and bottom
// style expected for each. In a shared box the line between two paragraphs is drawn as the top of
// the lower one, which is why the upper one has no bottom.
test.each<[string, FlowParagraphAttrs["borders"][], number, string[]]>([
  [
    "alike share a box",
    [dotted, dotted, dotted],
    500,
    ["solid none", "dotted none", "dotted solid"],
  ],
  ["without a line between them", [box, box], 500, ["solid none", "none solid"]],
  ["of two colours do not", [dotted, red], 500, ["solid solid", "solid solid"]],
  [
    "with plain text between them do not",
    [box, undefined, box],
    500,
    ["solid solid", "none none", "solid solid"],
  ],
  ["on two pages do not", [box, box], 20, ["solid solid", "solid solid"]],
])("bordered paragraphs %s", (_which, borders, contentHeight, topsAndBottoms) => {
  // Starts 10 apart leave room for a paragraph of one letter, which takes 3 positions. At a height
  // of 20 the two boxes of the last case fall on different pages.
  const blocks = borders.map((sides, index) =>
    paragraph(index * 10, [text("x")], { borders: sides }),
  );
  const painted = paintPages(blocks, { contentHeight }).flatMap((page) => [
    ...page.querySelectorAll(".layout-paragraph"),
  ]);
  const styles = painted.map((element) => getComputedStyle(element));
  expect(styles.map((style) => `${style.borderTopStyle} ${style.borderBottomStyle}`)).toEqual(
    topsAndBottoms,
  );
});

test("the second line of a note hangs below its text", () => {
  const words = text("word ".repeat(60));
  // The first line starts at 24 - 24 = 0 with the number, and the tab carries the words to 24. The
  // lines after it start at 24 by the left indent, so all the words stand below one another.
  const attrs = { indent: { left: 24, hanging: 24 } };
  const blocks = [paragraph(0, [text("1"), { kind: "tab" }, words], attrs)];
  const content = { blocks, measures: measureBlocks(blocks, CONTENT_WIDTH) };
  const note = { displayNumber: "1", text: "", content };
  const [page] = paintPages([paragraph(0, [text("a")])], {
    footnotesByPage: new Map([[1, [note]]]),
  });
  const area = page?.querySelector(".layout-footnote-area");
  // An inline element has a rectangle for each line it runs over, which gives the left edge of
  // every line without splitting the text.
  const lines = [...(area?.querySelector("span")?.getClientRects() ?? [])];
  const lefts = lines
    .filter(({ width }) => width > 10) // without the spaces at their ends
    .map(({ left }) => left - (area?.getBoundingClientRect().left ?? 0));
  expect(lefts.map(Math.round)).toEqual([24, 24, 24, 24]);
});

test("headers, footers and notes", () => {
  // Content of headers is measured before it is handed over, together with its height. These
  // paragraphs have no positions, for they are not part of the edited text.
  const measured = (runs: FlowRun[]) => {
    const blocks: ParagraphBlock[] = [{ kind: "paragraph", id: "0", runs }];
    return { blocks, measures: measureBlocks(blocks, CONTENT_WIDTH), height: 18 };
  };
  const pageOf: FlowRun[] = [
    { kind: "field", fieldType: "PAGE", fallback: "1" },
    text(" of "),
    { kind: "field", fieldType: "NUMPAGES", fallback: "1" },
  ];
  // The run's own text is "7", its reference id. The page shows 1 instead, the number that
  // footnoteNumbers gives to that id.
  const reference = text("7", { footnoteRefId: 7 });
  const pages = paintPages([paragraph(0, [text("one")]), paragraph(5, [text("two"), reference])], {
    contentHeight: 20,
    headerContent: measured([text("A Book")]),
    footerContent: measured(pageOf),
    footnoteNumbers: new Map([[7, 1]]),
    footnotesByPage: new Map([[2, [{ displayNumber: "1", text: "A note" }]]]),
  });
  const texts = pages.map((page) => [...page.children].map((part) => part.textContent));
  // The parts follow as content, header, footer. "two11 A note" is the text "two", the reference
  // 1, then the note with its number 1. The fields show the page and the count instead of their
  // fallback "1".
  expect(texts).toEqual([
    ["one", "A Book", "1 of 2"],
    ["two11 A note", "A Book", "2 of 2"],
  ]);
});

test("raised text does not push its line down", () => {
  const note = text("1", { superscript: true });
  const [page] = paintPages([paragraph(0, [text("plain")]), paragraph(7, [text("noted"), note])]);
  const lines = [...(page?.querySelectorAll(".layout-line") ?? [])];
  const [plain, noted] = lines.map((line) => {
    const span = line.querySelector("span");
    // Taken from the top of its own line, as the two paragraphs stand at different heights.
    return (span?.getBoundingClientRect().top ?? 0) - line.getBoundingClientRect().top;
  });
  expect(noted).toBeCloseTo(plain ?? 0);
});

// The picture is 100 by 50 in a header 400 wide and 20 high. At the right it starts at 400 - 100 =
// 300, centred at 150, and at the bottom at 20 - 50 = -30, above the box. Offsets count 9525 to a
// pixel: 95250 is 10 and 47625 is 5.
test.each<[string, ImageFlowRun["position"], number, number]>([
  ["right", { horizontal: { align: "right" } }, 300, 0],
  ["in the middle", { horizontal: { align: "center" }, vertical: { align: "bottom" } }, 150, -30],
  ["at an offset", { horizontal: { posOffset: 95250 }, vertical: { posOffset: 47625 } }, 10, 5],
])("a picture stands %s in a header", (_where, position, x, y) => {
  const placed = picture({ position });
  const blocks: ParagraphBlock[] = [{ kind: "paragraph", id: "0", runs: [text("x"), placed] }];
  const spacing = { line: 20, lineUnit: "px", lineRule: "exact" } as const;
  // Measured without the picture and with an exact line of 20, so that the height does not depend
  // on the fonts and the free picture takes no room.
  const measures = measureBlocks(
    [{ ...paragraph(0, [text("x")]), attrs: { spacing } }],
    CONTENT_WIDTH,
  );
  const [page] = paintPages([], { headerContent: { blocks, measures, height: 20 } });
  const header = page?.querySelector(".layout-page-header")?.getBoundingClientRect();
  const image = page?.querySelector("img")?.getBoundingClientRect();
  expect([(image?.x ?? 0) - (header?.x ?? 0), (image?.y ?? 0) - (header?.y ?? 0)]).toEqual([x, y]);
});
