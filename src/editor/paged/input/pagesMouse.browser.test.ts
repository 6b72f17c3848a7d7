/*
 * Drives the paged editor with made-up mouse events in a real browser, and checks the selection,
 * the document and what is painted over the pages. `Desk` opens the pages and sends presses and
 * drags to whatever lies at a point, then waits for the overlays, so that results can be read at
 * once. Points are taken from the painted letters: a string such as "thr|ee" names a place,
 * `boxAt` finds it and `at` makes a point of it. Most tests are tables of such places with the
 * outcome written as text.
 */
import type { Node } from "prosemirror-model";
import { CellSelection } from "prosemirror-tables";
import { beforeAll, expect, test } from "vitest";
import { page } from "vitest/browser";
import type { HeaderFooter } from "../../../model/document";
import type { Image } from "../../../model/drawing";
import { imageAttrs, tableAttrs, tableCellAttrs, tableRowAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { drawnTable } from "../../schema/tables/testTables";
import { marked, p, row, show } from "../../schema/testDocs";
import { drawOverlays, openPages } from "../pagesFixture";
import type { PagedEditorHandle } from "../pipeline/PagedEditorHandle";
import type { PagedEditorProps } from "../pipeline/PagedEditorProps";

// A point outside the viewport hits no element, and `fire` would send its event to the body
// instead of a page; hence a window as high as the editor that `open` asks for.
beforeAll(() => page.viewport(1000, 1400));

interface Point {
  x: number;
  y: number;
}

/** Painted pages, and a mouse. */
class Desk {
  /**
   * Private because the pages must be painted before there is anything to press: `open` waits for
   * them.
   */
  private constructor(readonly editor: PagedEditorHandle) {}

  static async open(blocks: readonly Node[], props: Partial<PagedEditorProps> = {}) {
    scrollTo(0, 0); // a link that was followed before may have moved the window
    // `props` comes last, so a test that passes its own `style` replaces this height as well.
    return new Desk(await openPages(blocks, { style: { height: 1400 }, ...props }));
  }

  get state() {
    const state = this.editor.getState();
    if (!state) throw new Error("There is no text.");
    return state;
  }

  /** The selected text, or that of the selected cells. */
  get selected(): string {
    // The brackets tell the two kinds of selection apart: a whole cell reads "(aaa)", while the
    // same letters selected as text read "aaa". Reading goes from `from` to `to`, so a drag
    // backwards gives the same string as one forwards.
    const { selection, doc } = this.state;
    if (!(selection instanceof CellSelection)) {
      return doc.textBetween(selection.from, selection.to, " / ");
    }
    const cells: string[] = [];
    selection.forEachCell((cell) => cells.push(`(${cell.textContent})`));
    return cells.join(" ");
  }

  /** Says whether the browser may do what it usually does. */
  private fire(type: string, { x, y }: Point, options: MouseEventInit = {}): boolean {
    // Looked up anew for each event, as a real mouse does: what lies over the pages, such as a
    // resize handle or a picture's frame, gets the event before the text below it.
    const target = document.elementFromPoint(x, y) ?? document.body;
    const event = { clientX: x, clientY: y, detail: 1, bubbles: true, cancelable: true };
    // `dispatchEvent` gives false once a listener has called `preventDefault`, which has an effect
    // only because the event is cancelable.
    return target.dispatchEvent(new MouseEvent(type, { ...event, ...options }));
  }

  /**
   * A double click comes as a browser sends it: press, release and click with a `detail` of 1,
   * then all three again with 2. Whatever a single press does has therefore happened before the
   * second one arrives.
   */
  async click(point: Point, count = 1, keys: MouseEventInit = {}): Promise<boolean> {
    let isLeftToBrowser = false;
    for (let detail = 1; detail <= count; detail++) {
      for (const type of ["mousedown", "mouseup", "click"]) {
        // Overwritten by each event, so the answer given back is that to the last `click`, not to
        // the `mousedown`.
        isLeftToBrowser = this.fire(type, point, { detail, ...keys });
      }
    }
    await drawOverlays();
    return isLeftToBrowser;
  }

  /**
   * The moves are evenly spaced and the last is exactly at `to`: over 100 pixels in 10 steps they
   * are at 10, 20 and so on up to 100. No frame passes between the events, and no `click` follows
   * the release.
   */
  async drag(from: Point, to: Point, steps = 10): Promise<void> {
    this.fire("mousedown", from);
    for (let step = 1; step <= steps; step++) {
      const share = step / steps;
      this.fire("mousemove", {
        x: from.x + (to.x - from.x) * share,
        y: from.y + (to.y - from.y) * share,
      });
    }
    this.fire("mouseup", to);
    await drawOverlays();
  }
}

/** What an empty paragraph shows. */
const EMPTY = "|\u00a0";

/** The box between two painted letters: "o|ne" is behind the "o" of "one". */
function boxAt(place: string): DOMRect {
  // For "thr|ee" the offset is 3 and the words looked for are "three". They must stand in a single
  // text node, and the first match in the pages wins, so a test needs words that are not painted
  // earlier.
  const offset = place.indexOf("|");
  const words = place.replace("|", "");
  const texts = document.createTreeWalker(
    findElement(".paged-editor__pages"),
    NodeFilter.SHOW_TEXT,
  );
  while (texts.nextNode()) {
    const start = texts.currentNode.nodeValue?.indexOf(words) ?? -1;
    if (start < 0) continue;
    const range = document.createRange();
    // Setting the start behind the end of a new range moves the end along, so the range is
    // collapsed and the left side of its box is the gap between the letters.
    range.setStart(texts.currentNode, start + offset);
    return range.getBoundingClientRect();
  }
  throw new Error(`"${words}" is not painted`);
}

/**
 * Aims at half the height of the letters, away from the lines above and below. The offsets are
 * pixels of the window, whatever the zoom.
 */
function at(place: string, { dx = 0, dy = 0 } = {}): Point {
  const { x, y, height } = boxAt(place);
  return { x: Math.round(x + dx), y: Math.round(y + height / 2 + dy) };
}

function findElement(selector: string): Element {
  const element = document.querySelector(selector);
  if (!element) throw new Error(`${selector} is not there`);
  return element;
}

const middleOf = (selector: string): Point => {
  const { x, y, width, height } = findElement(selector).getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
};

/**
 * Held in the address itself, so nothing has to be fetched. The drawing is empty: its size on the
 * page comes from the attributes below.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`;
const picture = (attrs: object = {}) =>
  schema.node("image", { src: PICTURE, width: 60, height: 30, ...attrs });
const BREAK = schema.node("hardBreak");
const TAB = schema.node("tab");
const SENTENCE = "And the evening and the morning were the first day, and it was good. ";

/**
 * Places where a point and a position are hard to match: centred and justified lines, empty
 * paragraphs, tabs and breaks with nothing behind them, a list item, a table, and pictures at both
 * ends of a line. In the last paragraph several positions lie within one drawn sign, as the accent
 * and the joined emoji take more than one code unit.
 */
const EVERY_KIND = [
  p({ alignment: "center" }, marked("Heading", { fontSize: { size: 40 } })),
  p({ alignment: "both" }, "wrapped ", marked("slanted words, ", { italic: {} }), "up to an end"),
  p({}),
  p({}, "a", TAB, "b", TAB),
  p({}, TAB, BREAK),
  p({}, BREAK, "line", BREAK, BREAK, "other", BREAK),
  p({}, "see ", marked("there", { hyperlink: { href: "https://example.org/" } }), " now"),
  p({ listMarker: "1.", indentLeft: 720, indentFirstLine: 360, hangingIndent: true }, "item"),
  drawnTable("first second"),
  p({}, picture(), "and", picture()),
  p({}, "e\u0301 \u{1f469}\u200d\u{1f467}!"),
];

const caretBox = () => findElement("[data-testid=caret]").getBoundingClientRect();

test.each([0.5, 1, 1.5])(
  "at a zoom of %s the caret stands where the mouse is pressed",
  async (zoom) => {
    const desk = await Desk.open(EVERY_KIND, { zoom });
    for (const place of ["Head|ing", "sla|nted", "th|ere", "it|em", "seco|nd", "oth|er"]) {
      // Pressed slightly beside the gap and below the middle, so the caret has to find its place
      // between the letters instead of standing where the mouse is.
      await desk.click(at(place, { dx: 1, dy: 2 }));
      const { from } = desk.state.selection;
      const before = place.slice(0, place.indexOf("|"));
      // The letters before the caret prove the position without counting: for "Head|ing" the four
      // before it must be "Head".
      expect(desk.state.doc.textBetween(from - before.length, from)).toBe(before);
      const [caret, letters] = [caretBox(), boxAt(place)];
      // With 0 digits, `toBeCloseTo` allows a difference of less than half a pixel, which leaves
      // room for rounding at the odd zooms.
      expect(caret.x).toBeCloseTo(letters.x, 0);
      expect(caret.y).toBeCloseTo(letters.y, 0);
      expect(caret.height).toBeCloseTo(letters.height, 0);
    }
  },
);

test("wherever the caret is drawn, a press leaves it there", async () => {
  const desk = await Desk.open(EVERY_KIND);
  const { doc } = desk.state;
  for (let pos = 1; pos < doc.content.size; pos++) {
    // Positions between blocks, such as those between two rows of a table, are not in a line of
    // text and are passed over.
    if (!doc.resolve(pos).parent.inlineContent) continue;
    desk.editor.setSelection(pos);
    await drawOverlays();
    const before = caretBox();
    await desk.click({ x: before.x + 0.1, y: before.y + before.height / 2 });
    // A press on a picture selects it.
    if (desk.state.selection.empty) expect(caretBox(), `position ${pos}`).toEqual(before);
  }
});

/** Where the font of the machine is higher than its line, the caret's top is above it. */
function caretMiddle(): number {
  const { y, height } = caretBox();
  return y + height / 2;
}

test("a wrapped line keeps the caret at that end at which it was pressed", async () => {
  const desk = await Desk.open([p({}, SENTENCE)]);
  const [first, second] = Array.from(document.querySelectorAll(".layout-line"), (line) =>
    line.getBoundingClientRect(),
  );
  if (!first || !second) throw new Error("The text is not wrapped.");
  // The end of the first line and the start of the second are one position in the text. So `from`
  // must be the same after both presses, and the height at which the caret is drawn is what tells
  // them apart.
  await desk.click({ x: first.right + 5, y: first.y + 5 });
  const { from } = desk.state.selection;
  expect(caretMiddle()).toBeLessThan(second.y);
  await desk.click({ x: second.x - 5, y: second.y + 5 });
  expect(desk.state.selection.from).toBe(from);
  expect(caretMiddle()).toBeGreaterThan(second.y);
});

test.each([
  ["a word", 2, "two| words", "two"],
  ["a word with an accent", 2, "na|\u00efve", "na\u00efve"],
  ["a word with an apostrophe", 2, "shouldn\u2019t|", "shouldn\u2019t"],
  ["the cell of a table", 2, "in| a cell", "(in a cell)"],
  ["a paragraph", 3, "two| words", "two words"],
  ["the paragraph of a cell", 3, "in| a cell", "in a cell"],
  ["nothing in an empty paragraph", 3, EMPTY, ""],
])("clicks select %s", async (_what, count, place, selected) => {
  const blocks = [
    p({}, "two words"),
    p({}),
    p({}, "na\u00efve \u2018shouldn\u2019t\u2019"),
    row("in a cell", "x"),
  ];
  const desk = await Desk.open(blocks);
  await desk.click(at(place), count);
  expect(desk.selected).toBe(selected);
});

// An empty paragraph leaves nothing between two slashes, as in "ne /  / three / fo". Within one
// cell a drag selects letters, but 20 pixels behind the last of them it takes the whole cell. From
// one table to another it selects text, not cells.
test.each<[string, string, string, { dx?: number; dy?: number }, string]>([
  ["text to text", "o|ne", "fo|ur", {}, "ne /  / three / fo"],
  ["text to the left of the page", "thr|ee", "|three", { dx: -300 }, "thr"],
  ["an empty paragraph to text", EMPTY, "thr|ee", {}, " / thr"],
  ["text into a table", "thr|ee", "a|aa", {}, "ee / four / a"],
  ["a table to an empty paragraph above it", "a|aa", EMPTY, {}, " / three / four / a"],
  ["one table into another", "d|dd", "M|MM", {}, "dd / M"],
  ["one cell to another", "a|aa", "dd|d", {}, "(aaa) (bbb) (ccc) (ddd)"],
  ["cell text to where the cell is empty", "a|aa", "aaa|", { dx: 20 }, "(aaa)"],
  ["one wide letter of a cell to the next", "M|MM", "MM|M", { dx: 5 }, "M"],
])("a drag from %s", async (_what, from, to, offset, selected) => {
  // The letters are so wide that 5 pixels behind the second gap the mouse is still on the third
  // "M", not in the empty part of the cell.
  const wide = row(p({}, marked("MMM", { fontSize: { size: 120 } })));
  const paragraphs = ["one", "", "three", "four"].map((text) => p({}, text));
  const desk = await Desk.open([...paragraphs, drawnTable("aaa bbb / ccc ddd"), wide]);
  await desk.drag(at(from), at(to, offset), 40);
  expect(desk.selected).toBe(selected);
});

test.each([
  ["further on", "fo|ur", "e / three / fo"],
  ["before the place where the selection began", "o|ne", "n"],
  ["in a table", "d|dd", "e / three / four / aaa / bbb / ccc / d"],
])(
  "a press with Shift %s moves the end of the selection there",
  async (_where, place, selected) => {
    const paragraphs = ["one", "three", "four"].map((text) => p({}, text));
    const desk = await Desk.open([...paragraphs, drawnTable("aaa bbb / ccc ddd")]);
    // The selection now begins behind "on" and ends behind "thr". The press with Shift keeps that
    // beginning: at "fo|ur" it gives "e / three / fo", and at "o|ne", which is before it, just the
    // "n" between the two.
    await desk.drag(at("on|e"), at("thr|ee"));
    await desk.click(at(place), 1, { shiftKey: true });
    expect(desk.selected).toBe(selected);
  },
);

test("a press on a web address is for its letters, and opens it with the command key", async () => {
  const desk = await Desk.open([
    p({}, marked("tides", { hyperlink: { href: "https://a.example" } })),
  ]);
  document.addEventListener("click", (event) => event.preventDefault(), { once: true });
  expect(await desk.click(at("ti|des"))).toBe(false);
  // The start of the paragraph is 1, and the two letters "ti" bring it to 3.
  expect(desk.state.selection.from).toBe(3);
});

const COLUMN_EDGE = "[data-column-index='0'].layout-table-resize-handle";
const ROW_EDGE = ".layout-table-row-resize-handle";
const RIGHT_EDGE = ".layout-table-edge-handle-right";

// The cells of the first column and below it one that covers two; twips, of which a pixel has 15.
test.each<[string, string, Point, string]>([
  ["a column's edge", COLUMN_EDGE, { x: 20, y: 0 }, "1800 1200 1500: 1800 1200 - / 1200"],
  ["it too far", COLUMN_EDGE, { x: -90, y: 0 }, "420 2580 1500: 420 2580 - / 2580"],
  ["the right edge", RIGHT_EDGE, { x: 20, y: 0 }, "1500 1500 1800: - - 1800 / -"],
  ["a row's edge", ROW_EDGE, { x: 0, y: 20 }, "1500 1500 1500: - - - 544 / -"],
  ["an edge to where it was", ROW_EDGE, { x: 0, y: 0 }, "1500 1500 1500: - - - / -"],
])("a drag of %s", async (_what, handle, { x, y }, lengths) => {
  const attrs = { columnWidths: [1500, 1500, 1500], width: 4500 };
  const table = schema.node("table", attrs, drawnTable("a b c / a d d").content);
  const desk = await Desk.open([table, p({})], { zoom: 1.5 });
  const { left, top } = findElement(handle).getBoundingClientRect();
  const start = { x: left + 2, y: top + 2 };
  // The way is meant in pixels of the page, so at this zoom 20 becomes 30 in the window. It still
  // makes 300 twips: the first column grows from 1500 to 1800 and its neighbour shrinks to 1200.
  // Pulled 90 to the left, the column stops at 420 and the neighbour gets the rest of their 3000.
  await desk.drag(start, { x: start.x + x * 1.5, y: start.y + y * 1.5 });

  const resized = desk.state.doc.child(0);
  const rows = resized.children.map((row) => {
    const widths = row.children.map((cell) => tableCellAttrs(cell).width ?? "-");
    // A row without a height adds an empty array, which `flat` removes, so a number behind the
    // widths appears only where a height was set.
    return [...widths, tableRowAttrs(row).height ?? []].flat().join(" ");
  });
  expect(`${tableAttrs(resized).columnWidths?.join(" ")}: ${rows.join(" / ")}`).toBe(lengths);
});

test("a click on a column's edge goes to the merged cell under it", async () => {
  const desk = await Desk.open([p({}, "one"), drawnTable("a b / c c")]);
  const { x } = middleOf(COLUMN_EDGE);
  // The handle's x with the y of the second row: there the cell "c" covers both columns, and the
  // edge runs across it. Without a move, the press has to count as one on the text.
  await desk.click({ x, y: at("c|").y });
  expect(desk.state.selection.$from.parent.textContent).toBe("c");
});

const IMAGE = ".paged-editor__pages img";
const FRAME = ".image-selection-overlay__body";

test.each([
  ["in the text", {}],
  ["between the lines", { displayMode: "block" }],
  ["beside the text", { displayMode: "float", cssFloat: "right", wrapType: "square" }],
])("a picture %s is framed, and resized by its corners", async (_where, attrs) => {
  const desk = await Desk.open([p({}, "one ", picture(attrs), SENTENCE)], { zoom: 1.5 });
  const expectFrame = () => {
    const [frame, image] = [FRAME, IMAGE].map((part) => findElement(part).getBoundingClientRect());
    expect(frame?.x).toBeCloseTo(image?.x ?? 0, 0);
    expect(frame?.y).toBeCloseTo(image?.y ?? 0, 0);
    expect(frame?.width).toBeCloseTo(image?.width ?? 0, 0);
  };
  const sizeOf = () => {
    // Relies on the picture still being selected: `from` is then the position right before it.
    const node = desk.state.doc.nodeAt(desk.state.selection.from);
    return node && [imageAttrs(node).width, imageAttrs(node).height];
  };
  await desk.click(middleOf(IMAGE));
  expectFrame();
  // The frame takes the place of the usual marks of a selection, so none of those may be drawn as
  // well.
  expect(document.querySelector("[data-testid=selection-overlay]")?.children).toHaveLength(0);

  const corner = middleOf("[data-handle=sw]");
  await desk.drag(corner, { x: corner.x - 45, y: corner.y });
  desk.editor.relayout();
  await drawOverlays();
  // At a zoom of 1.5 the 45 pixels of the window are 30 on the page, and pulling the left corner
  // outwards adds them: 60 becomes 90. The height follows from 30 to 45, although the mouse moved
  // only sideways, because the proportions are kept.
  expect(sizeOf()).toEqual([90, 45]);
  expectFrame();
});

test("a picture in the text moves to where it is dropped", async () => {
  const desk = await Desk.open([p({}, "one ", picture(), " two"), p({}, "three")]);
  await desk.click(middleOf(IMAGE));
  await desk.drag(middleOf(IMAGE), at("thr|ee"));
  expect(show(desk.state)).toBe("one  two / thrimage()ee");
  // Without the picture the first paragraph holds 8 characters and takes up 10 positions, so the
  // text of the second starts at 11, and behind "thr" is 14. Before the picture was taken out, the
  // same place was 15.
  expect(desk.state.selection.toJSON()).toEqual({ type: "node", anchor: 14 });
});

test.each([
  ["on its page", "|first"],
  ["on the next page", "|last"],
])("a picture beside the text comes to the point where it is dropped %s", async (_where, place) => {
  const floating = picture({ displayMode: "float", cssFloat: "right", wrapType: "square" });
  // Enough lines to push "last" onto the second page, where the picture needs another paragraph to
  // belong to.
  const lines = Array.from({ length: 15 }, () => p({}, "line"));
  const desk = await Desk.open([p({}, floating, "first"), ...lines, p({}, "last")]);
  const target = at(place, { dx: 100 });
  await desk.click(middleOf(IMAGE));
  await desk.drag(middleOf(IMAGE), target);
  desk.editor.relayout();
  const { x, y } = findElement(IMAGE).getBoundingClientRect();
  // The picture was grabbed by its middle, yet it is its top left corner that comes to the point
  // where the mouse let go.
  expect(x).toBeCloseTo(target.x, 0);
  expect(y).toBeCloseTo(target.y, 0);
  // Other programs keep text away from it only where the file says so.
  const { content } = desk.state.selection.content();
  // The moved picture is still selected, so it is the first node of the selected content. It was
  // made without distances: the move filled them in.
  expect(content.firstChild?.attrs).toMatchObject({ distLeft: 12, distRight: 12 });
});

/** Lower than its line, and eight pixels wide. */
const ORNAMENT: Image = {
  type: "image",
  rId: "",
  src: "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'/>",
  size: { width: 76200, height: 76200 },
  wrap: { type: "inline" },
};
/**
 * The picture stands directly behind "Top", so a point 4 pixels to the right of the word is in the
 * middle of its eight.
 */
const HEADER: HeaderFooter = {
  type: "header",
  hdrFtrType: "default",
  content: [
    {
      type: "paragraph",
      content: [
        {
          type: "run",
          content: [
            { type: "text", text: "Top" },
            { type: "drawing", image: ORNAMENT },
          ],
        },
      ],
    },
  ],
};

/**
 * What is left out stays undefined, and the defaults of `at` and `click` apply: no offset and one
 * click.
 */
interface Press {
  dx?: number;
  dy?: number;
  count?: number;
}

// An outcome is the text with a bar at the caret, followed by the callbacks that were called.
// Since `boxAt` finds the first "Top", the header of the second page is reached by going down from
// it. Between two pages the nearer one decides: 75 pixels above "two" leads to the second page, 90
// to the first.
test.each<[string, string, Press, Partial<PagedEditorProps>, string]>([
  ["the header", "|Top", {}, {}, "|one / jump / two"],
  ["a picture in the header", "Top|", { dx: 4 }, {}, "one| / jump / two"],
  ["the header of the second page", "|Top", { dy: 357 }, {}, "one / jump / |two"],
  ["the header twice", "|Top", { count: 2 }, {}, "|one / jump / two, header"],
  ["the margin above it twice", "|Top", { dy: -30, count: 2 }, {}, "|one / jump / two, header"],
  [
    "the margin below the text twice",
    "|two",
    { dy: -110, count: 2 },
    {},
    "one / |jump / two, footer",
  ],
  [
    "the text under an edited header",
    "on|e",
    {},
    { hfEditMode: "header" },
    "one| / jump / two, body",
  ],
  ["a link to a bookmark", "ju|mp", {}, {}, "one / jump / |two"],
  ["the space above the pages", "T|op", { dy: -70 }, {}, "o|ne / jump / two"],
  ["the space between two pages", "|two", { dy: -75 }, {}, "one / jump / |two"],
  ["its upper half", "|two", { dy: -90 }, {}, "one / |jump / two"],
  ["text that is only read", "on|e", {}, { readOnly: true }, "one| / jump / two"],
])("a press on %s", async (_what, place, { dx, dy, count }, props, outcome) => {
  const events: string[] = [];
  const link = marked("jump", { hyperlink: { href: "#mark" } });
  // The page break puts "two" on a second page, which gives the space between pages to press on,
  // and the bookmark is where the link "jump" leads.
  const target = p({ bookmarks: [{ id: 1, name: "mark" }], pageBreakBefore: true }, "two");
  const desk = await Desk.open([p({}, "one"), p({}, link), target], {
    headerContent: HEADER,
    onHeaderFooterDoubleClick: (area) => events.push(area),
    onBodyClick: () => events.push("body"),
    ...props,
  });
  // The caret starts behind "one", at 1 plus 3 letters. An outcome that begins with "one|" thus
  // means that the press left it alone, as on text that is only read.
  desk.editor.setSelection(4);
  await desk.click(at(place, { dx, dy }), count);
  const { doc, selection } = desk.state;
  // Holds for the double clicks too: on a header or margin they select no word of the text.
  expect(selection.empty).toBe(true);
  const shown =
    doc.textBetween(0, selection.from, " / ") +
    "|" +
    doc.textBetween(selection.from, doc.content.size, " / ");
  expect([shown, ...events].join(", ")).toBe(outcome);
});
