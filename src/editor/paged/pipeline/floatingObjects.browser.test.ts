/*
 * Lays out and paints small documents in a real browser, then compares the painted boxes to see
 * that text flows around floating pictures and tables. The first two groups paint once and expect
 * no run of text under an object. The last test keeps one pipeline while paragraphs are deleted,
 * so that what it remembers between runs is held against a pipeline that starts from nothing.
 */
import { EditorState } from "prosemirror-state";
import { afterEach, expect, test } from "vitest";
import { makeDocx } from "../../../model/read/docxFixture";
import { parseDocx } from "../../../model/read/parseDocx";
import type { ImagePosition } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { toProseDoc } from "../../state/convert/toProseDoc";
import { LayoutPipeline } from "./LayoutPipeline";

afterEach(() => document.body.replaceChildren());

const PAGES = { pageWidth: 9000, pageHeight: 9000, marginLeft: 900, marginRight: 900 };
const PARAGRAPH = `<w:p><w:pPr><w:spacing w:before="120" w:after="120"/></w:pPr><w:r><w:t>${"And the evening and the morning were the first day. ".repeat(6)}</w:t></w:r></w:p>`;
/**
 * The cells are left without words, since text in them would lie within the table's own box and
 * count as hidden.
 */
const table = (place: string) =>
  `<w:tbl><w:tblPr><w:tblpPr ${place}/></w:tblPr><w:tblGrid><w:gridCol w:w="2500"/></w:tblGrid>${"<w:tr><w:tc><w:p/></w:tc></w:tr>".repeat(3)}</w:tbl>`;

/** The texts on the pages over which an object lies. */
function findHiddenText(pages: Element): string[] {
  const boxOf = (element: Element) => element.getBoundingClientRect();
  const objects = [...pages.querySelectorAll("img, .layout-table")].map(boxOf);
  // Both overlaps must exceed their tolerance, so boxes that merely touch do not count. Text that
  // ends at 100 beside an object that starts at 98 overlaps by 2 and passes; boxes that are apart
  // give a negative number.
  const isHidden = (text: DOMRect) =>
    objects.some(
      (object) =>
        Math.min(text.right, object.right) - Math.max(text.left, object.left) > 2 &&
        Math.min(text.bottom, object.bottom) - Math.max(text.top, object.top) > 4,
    );
  return [...pages.querySelectorAll(".layout-run-text")]
    .filter((run) => isHidden(boxOf(run)))
    .map((run) => run.textContent);
}

async function show(body: string, position?: ImagePosition) {
  const read = await parseDocx(await makeDocx(body), { preloadFonts: false });
  const { tr } = EditorState.create({ doc: toProseDoc(read) });
  const size = { src: "data:,", width: 150, height: 130 };
  // From the end on, so that the places before stay as they are.
  for (const index of position ? [13, 8, 3] : []) {
    // The sum begins at 1 to step over the opening of the paragraph itself: for index 3 it is the
    // sizes of the first three blocks plus 1, the first place inside the fourth.
    const start = tr.doc.children.slice(0, index).reduce((pos, node) => pos + node.nodeSize, 1);
    const look = { displayMode: "float", wrapType: "square", position };
    tr.insert(start, schema.node("image", { ...size, ...look }));
  }
  // Has to be in the document before anything is measured, because a detached element has only
  // empty boxes.
  const container = document.body.appendChild(document.createElement("div"));
  const setup = { document: read, sectionProperties: PAGES, pageGap: 24 };
  new LayoutPipeline().run(tr.doc, setup, container, () => {});
  return container;
}

const left = { relativeTo: "margin", align: "left" };
test.each<[string, ImagePosition]>([
  [
    "at the top of their pages",
    { horizontal: left, vertical: { relativeTo: "margin", align: "top" } },
  ],
  [
    "at the foot of their pages",
    { horizontal: left, vertical: { relativeTo: "margin", align: "bottom" } },
  ],
  [
    "in the middle of their pages",
    { horizontal: { align: "center" }, vertical: { relativeTo: "page", align: "center" } },
  ],
  [
    "at a height of their pages",
    { horizontal: { posOffset: 2e6 }, vertical: { relativeTo: "page", posOffset: 2e6 } },
  ],
  [
    "below the start of their paragraphs",
    { horizontal: left, vertical: { relativeTo: "paragraph", posOffset: 5e5 } },
  ],
])("text makes way for pictures %s", async (_where, position) => {
  const pages = await show(PARAGRAPH.repeat(16), position);
  // Without its pictures a page would have nothing to hide text, and the next check would pass for
  // no reason.
  expect(pages.querySelectorAll("img")).toHaveLength(3);
  expect(findHiddenText(pages)).toEqual([]);
});

test.each([
  ["beside the text that follows it", 'w:vertAnchor="text" w:tblpY="1"'],
  ["at the top of the page", 'w:vertAnchor="margin" w:tblpY="1"'],
])("text makes way for a table %s", async (_where, place) => {
  const pages = await show(PARAGRAPH.repeat(3) + table(place) + PARAGRAPH.repeat(2));
  expect(findHiddenText(pages)).toEqual([]);
});

test("no line makes way on a page that a picture has left with its paragraph", async () => {
  const short = "<w:p><w:r><w:t>And it was so.</w:t></w:r></w:p>";
  const read = await parseDocx(await makeDocx(short.repeat(20) + PARAGRAPH.repeat(4)), {
    preloadFonts: false,
  });
  let state = EditorState.create({ doc: toProseDoc(read) });
  const position = {
    horizontal: { relativeTo: "margin", align: "right" },
    vertical: { relativeTo: "margin", align: "bottom" },
  };
  const size = { src: "data:,", width: 150, height: 130 };
  const look = { displayMode: "float", wrapType: "square", position };
  // The four long paragraphs have the same size, so three of them back from the end, plus 1, is
  // the start of the second long one.
  const start = state.doc.content.size - 3 * (state.doc.lastChild?.nodeSize ?? 0) + 1;
  state = state.apply(state.tr.insert(start, schema.node("image", { ...size, ...look })));

  const pipeline = new LayoutPipeline();
  const paint = (one: LayoutPipeline) => {
    const container = document.body.appendChild(document.createElement("div"));
    one.run(
      state.doc,
      { document: read, sectionProperties: PAGES, pageGap: 24 },
      container,
      () => {},
    );
    return [...container.children].map((page) => ({
      lines: page.querySelectorAll(".layout-line").length,
      narrow: page.querySelectorAll('.layout-line[style*="margin-right"]').length,
      pictures: page.querySelectorAll("img").length,
    }));
  };
  const picturePages = new Set<number>();
  // Starts with 24 paragraphs and stops at 10. The 14 that go are all among the 20 short ones, so
  // the picture's own paragraph stays and only moves up.
  while (state.doc.childCount > 10) {
    const pages = paint(pipeline);
    expect(pages.filter(({ narrow, pictures }) => narrow > 0 && pictures === 0)).toEqual([]);
    // What the long-lived pipeline reuses must give the same pages as a first run on the same
    // text.
    expect(pages).toEqual(paint(new LayoutPipeline()));
    picturePages.add(pages.findIndex(({ pictures }) => pictures > 0));
    state = state.apply(state.tr.delete(0, state.doc.firstChild?.nodeSize ?? 0));
  }
  // A set keeps the order of first entry: the picture starts on the second page and later reaches
  // the first. A pass without a picture would add -1 and fail here.
  expect([...picturePages]).toEqual([1, 0]);
});
