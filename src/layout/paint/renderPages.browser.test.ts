/*
 * Runs documents through flow blocks, measuring, incremental layout and `renderPages`, and checks
 * the DOM that results. `Desk` keeps its caches and its container between calls of `show`, so each
 * call is an update of what the last one left; a test that needs a fresh start makes a new `Desk`.
 * The expected result comes from doing the same work from scratch, or from watching which nodes
 * the browser reports as changed. Scrolling and element positions matter here, so the tests need a
 * real browser.
 */
import { Fragment, type Node, Slice } from "prosemirror-model";
import { afterEach, expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import type { HeaderFooter } from "../../model/document";
import { nodeIndexFromBlockId } from "../flow/blockIds";
import { FlowBlockCache } from "../flow/toFlowBlocks";
import { convertHeaderFooterToContent } from "../measure/headerFooterContent";
import { measureBlocks } from "../measure/measureBlocks";
import { IncrementalLayout } from "../paginate/IncrementalLayout";
import { layoutDocument } from "../paginate/layoutDocument";
import type { MeasuredBlocks } from "../paginate/samePlacement";
import { createBlockLookup } from "./blockLookup";
import { updatePositions } from "./movedPages";
import { buildPageRenderArgs, renderPage } from "./pagePainting";
import type { RenderPagesOptions } from "./paintedPage";
import {
  ensurePageRendered,
  type PagesContainer,
  renderPages,
  setPinnedPages,
} from "./renderPages";

/** Some ten lines a page. */
const PAGE = {
  pageSize: { w: 300, h: 300 },
  margins: { top: 50, right: 50, bottom: 50, left: 50 },
};

afterEach(() => document.body.replaceChildren());

/**
 * ProseMirror throws on an empty text node, so an empty text means no content.
 */
const paragraph = (text: string, attrs: object = {}) =>
  schema.node("paragraph", attrs, text ? [schema.text(text)] : []);
const chapter = (text: string) => paragraph(text, { pageBreakBefore: true });

/** Shows one document after the other, as the editor does while the author writes. */
class Desk {
  readonly container: PagesContainer = document.createElement("div");
  private readonly blocks = new FlowBlockCache();
  private readonly layout = new IncrementalLayout();
  /**
   * Empty at first, so that the first `show` reports all blocks as changed.
   */
  private shown: MeasuredBlocks = { blocks: [], measures: [] };

  constructor() {
    // The pages scroll in an element of their own, as in the editor.
    const scroller = document.createElement("div");
    scroller.style.cssText = "height: 600px; overflow: auto";
    scroller.append(this.container);
    document.body.append(scroller);
  }

  show(nodes: readonly Node[], footer?: HeaderFooter) {
    const blocks = this.blocks.update(schema.node("doc", null, nodes), {});
    const measures = measureBlocks(blocks, 200);
    // Read after `update`, so that they belong to this change.
    const { unmovedCount: unmovedBlocks, movedAlikeFrom } = this.blocks;
    const moves = { unmovedBlocks, movedAlikeFrom };
    const { pages } = this.layout.update(blocks, measures, { ...PAGE, ...moves });
    // Every `show` of every test thereby also checks the incremental layout against a full one.
    expect(pages).toEqual(layoutDocument(blocks, measures, PAGE).pages);
    const { shown } = this;
    // Compared by identity and at the same index: a node inserted at the front makes all blocks
    // behind it count as changed, too.
    const changed = blocks.filter(
      (block, index) => block !== shown.blocks[index] || measures[index] !== shown.measures[index],
    );
    this.shown = { blocks, measures };
    const options: RenderPagesOptions = {
      blockLookup: createBlockLookup(blocks, measures),
      changedBlockIndices: new Set(changed.map(({ id }) => nodeIndexFromBlockId(id))),
      footerContent: convertHeaderFooterToContent(footer, 200),
    };
    renderPages(pages, this.container, options);
    return { pages, options };
  }

  get pages() {
    return [...this.container.children];
  }

  /**
   * A page that is not painted is there as well, but without children. The index therefore counts
   * all pages.
   */
  get paintedPages() {
    return this.pages.flatMap((page, index) => (page.childElementCount > 0 ? [index] : []));
  }
}

const pageCountFooter = (text: string): HeaderFooter => ({
  type: "footer",
  hdrFtrType: "default",
  content: [
    {
      type: "paragraph",
      content: [
        { type: "run", content: [{ type: "text", text }] },
        { type: "simpleField", instruction: "NUMPAGES", fieldType: "NUMPAGES", content: [] },
      ],
    },
  ],
});

test("after every change the pages look as if they were painted anew", () => {
  // A fixed seed gives the same documents in each run, so a failure can be repeated. The first
  // draws are 48271 and 182605794: 48271 % 16 is 15, which picks a plain paragraph, and 182605794
  // % 14 is 0, which leaves it empty.
  let state = 1;
  const random = (below: number) => {
    state = (state * 48271) % 2147483647;
    return state % below;
  };
  const image = {
    src: "data:,",
    width: 40,
    height: 40,
    displayMode: "float",
    cssFloat: "left",
  };
  const picture = (wrapType: string) =>
    schema.node("paragraph", null, [schema.node("image", { ...image, wrapType })]);
  // Six of sixteen draws find an entry; the other ten fall through to plain text of up to 13
  // repeats.
  const randomNode = () =>
    [
      () => chapter("A new chapter"),
      () => paragraph(""),
      () => schema.node("textBox", null, [paragraph("Aside")]),
      () => picture("square"),
      () => picture("behind"),
      () =>
        schema.node("table", null, [
          schema.node("tableRow", null, [schema.node("tableCell", null, [paragraph("In a cell")])]),
        ]),
    ][random(16)]?.() ?? paragraph("Once upon a time ".repeat(random(14)));

  // Takes textblocks only: in a table, a random position could be one where no text may stand.
  const write = (node: Node) => {
    const at = random(node.content.size + 1);
    return node.replace(at, at, new Slice(Fragment.from(schema.text("x")), 0, 0));
  };

  const desk = new Desk();
  let nodes = Array.from({ length: 40 }, randomNode);
  for (let edit = 0; edit < 180; edit++) {
    // In turns it becomes so short that all of it is painted, and long again.
    const isShrinking = edit % 100 < 50 && nodes.length > 5;
    // Shrinking adds up to 1 node and removes up to 3; growing adds up to 3 and removes up to 1.
    const inserted = Array.from({ length: random(isShrinking ? 2 : 4) }, randomNode);
    nodes = nodes.toSpliced(random(nodes.length), random(isShrinking ? 4 : 2), ...inserted);
    if (edit % 2)
      nodes = nodes.map((node) => (node.isTextblock && !random(9) ? write(node) : node));
    const { pages, options } = desk.show(nodes, pageCountFooter("Pages: "));
    expect(desk.pages.length).toBe(pages.length);
    // Some changes come before anybody has read the positions.
    if (edit % 3 === 0) continue;
    // Has to come before the comparison, since `innerHTML` contains the position attributes.
    updatePositions();
    for (const index of desk.paintedPages) {
      const page = pages[index];
      if (!page) continue;
      const { context, pageOptions } = buildPageRenderArgs(page, pages.length, options);
      const fresh = renderPage(page, context, pageOptions);
      expect(desk.pages[index]?.innerHTML, `edit ${edit}, page ${index}`).toBe(fresh.innerHTML);
    }
    // A fresh painting starts from the same blocks and would repeat a wrong position in them, so
    // the positions are also checked against the document itself. Footers are left out: their text
    // is not in it.
    const doc = schema.node("doc", null, nodes);
    const runs = desk.container.querySelectorAll(".layout-page-content .layout-run-text");
    for (const { textContent, dataset } of runs as NodeListOf<HTMLElement>) {
      expect(textContent).toBe(doc.textBetween(Number(dataset.pmStart), Number(dataset.pmEnd)));
    }
  }
});

test("of a long document only the pages near the view are painted", async () => {
  const nodes = Array.from({ length: 100 }, (_, index) => chapter(`Chapter ${index}`));
  const desk = new Desk();
  const paintedOf = (...indices: number[]) =>
    indices.filter((index) => desk.paintedPages.includes(index));
  desk.show(nodes);
  expect(desk.paintedPages).toEqual([0, 1, 2, 3, 4]);

  setPinnedPages(desk.container, [20]);
  // The 100 pages count from 0, so 99 is the last and 100 does not exist.
  expect(ensurePageRendered(desk.container, 99)).toBe(true);
  expect(ensurePageRendered(desk.container, 100)).toBe(false);
  expect(paintedOf(20, 99)).toEqual([20, 99]);
  desk.pages[60]?.scrollIntoView();
  // Painting follows the scrolling with a delay, hence the poll. Pages 0 and 99 are emptied again,
  // 20 stays because it is pinned, and three pages to either side of 60 are painted.
  await expect.poll(() => paintedOf(0, 20, 57, 60, 63, 99)).toEqual([20, 57, 60, 63]);

  // Another footer makes all pages anew; the author must not see them empty.
  const { top } = desk.pages[60]?.getBoundingClientRect() ?? {};
  desk.show(nodes, pageCountFooter("of "));
  // Read at once, without a poll: the page must be full as soon as `show` returns.
  expect(desk.pages[60]?.textContent).toBe("Chapter 60of 100");
  expect(desk.pages[60]?.getBoundingClientRect().top).toBe(top);
});

test("the pages of a short text stay when it becomes a long one", () => {
  const desk = new Desk();
  const nodes = Array.from({ length: 30 }, (_, index) => chapter(`Chapter ${index}`));
  desk.show(nodes.slice(0, 3));
  // The callback has nothing to do: `takeRecords` fetches the changes before the browser would
  // deliver them.
  const observer = new MutationObserver(() => {});
  observer.observe(desk.container, { subtree: true, childList: true });
  desk.show(nodes);
  // New pages may be added, but no node may be removed, not even to be put back elsewhere.
  expect(observer.takeRecords().flatMap(({ removedNodes }) => [...removedNodes])).toEqual([]);
});

test.each([3, 30])("a letter typed in %d pages changes one text", (pageCount) => {
  const nodes = Array.from({ length: pageCount }, () => [chapter("One"), paragraph("two")]).flat();
  const desk = new Desk();
  desk.show(nodes);
  const observer = new MutationObserver(() => {});
  observer.observe(desk.container, { subtree: true, childList: true, characterData: true });
  // Index 1 is the second paragraph of the first page. The letter also shifts the positions on all
  // later pages, but attributes are not observed.
  desk.show(nodes.with(1, paragraph("two!")));
  // A single record, and for a text node: if elements were exchanged, the target would be an
  // element, whose `nodeValue` is null.
  expect(observer.takeRecords().map(({ target }) => target.nodeValue)).toEqual(["two!"]);
});
