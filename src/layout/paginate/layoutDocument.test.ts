/*
 * Checks where blocks land on pages, using measures made by hand, so that every expected y can be
 * worked out from line heights of 20 and no font plays a part. Small builders make pairs of a
 * block and its measure; `flow` gives these their ids and positions and splits them into the two
 * parallel arrays that the layout takes, and `summary` turns the result into short texts. Fixed
 * cases come first, then sections, errors and untouched input. Last, random documents are edited
 * step by step, and the layout that reuses earlier work is held against one made from scratch.
 */
import { describe, expect, test } from "vitest";
import type { SectionProperties } from "../../model/section";
import type {
  FlowBlock,
  FlowParagraphAttrs,
  FlowRun,
  ParagraphBlock,
  SectionBreakBlock,
  TableBlock,
} from "../flow/flowBlock";
import type { BlockMeasure, MeasuredLine, ParagraphMeasure } from "../measure/blockMeasure";
import { addUp } from "../measure/tableGrid";
import type { DocumentLayout } from "./documentLayout";
import { IncrementalLayout } from "./IncrementalLayout";
import { type LayoutOptions, layoutDocument } from "./layoutDocument";
import { listPageSections } from "./pageSections";
import { findPagesAt } from "./textOnPages";

type Measured = [block: FlowBlock, measure: BlockMeasure];

const LINE = 20;
/** Ten lines of text on a page, from y = 50 to y = 250. */
const PAGE: LayoutOptions = {
  pageSize: { w: 300, h: 300 },
  margins: { top: 50, right: 50, bottom: 50, left: 50 },
};

/**
 * All lines of a paragraph are one and the same object, so a layout that wrote to one line would
 * change them all. What `height` names takes the place of the usual values.
 */
const measureLines = (count: number, height: Partial<MeasuredLine> = {}): ParagraphMeasure => {
  const place = { fromRun: 0, fromChar: 0, toRun: 0, toChar: 0, width: 0, ascent: 0, descent: 0 };
  return {
    kind: "paragraph",
    lines: Array(count).fill({ ...place, lineHeight: LINE, ...height }),
    totalHeight: count * LINE,
  };
};
const text = (lineCount: number, attrs: FlowParagraphAttrs = {}): Measured => [
  { kind: "paragraph", id: "", runs: [], attrs },
  measureLines(lineCount),
];
/**
 * Half of each line's 44 pixels is space below it. Five lines are 220 high, more than the 200 of a
 * page, but without the space below the last one they are 198 and fit.
 */
const doubleSpaced = (lineCount: number): Measured => [
  text(0)[0],
  measureLines(lineCount, { lineHeight: 44, spaceBelow: 22 }),
];
/**
 * Between such neighbours the larger space counts: with 12 below the first and 6 above the second,
 * the second line stands at 50 + 20 + 12 = 82.
 */
const spaced = (lineCount: number, before: number, after: number, attrs: FlowParagraphAttrs = {}) =>
  text(lineCount, { ...attrs, spacing: { before, after } });
/** As far from the paragraph above as both their spaces together. */
const adding = (before: number, after: number, attrs: FlowParagraphAttrs = {}) =>
  text(1, { ...attrs, spacing: { before, after, isAdded: true } });
/**
 * Between two items of one style both spaces drop out. The first stands at 55, the second right
 * below it at 75, and one of another style at 75 + 20 + 5 = 100.
 */
const listItem = (styleId: string) => spaced(1, 5, 5, { contextualSpacing: true, styleId });
/**
 * Width and space together take 4 pixels above and 3 below. Neighbours with equal borders share
 * them: the first paragraph stands at 54, the second at 74 without anything between, and what
 * follows at 74 + 20 + 3 = 97.
 */
const borders = {
  top: { style: "single", width: 1, color: "#000000", space: 3 },
  bottom: { style: "single", width: 2, color: "#000000", space: 1 },
};
/** The paragraph refers to the note on its third line, or on its only one. */
const withNote = ([block, measure]: Measured, footnoteRefId: number): Measured => {
  const runs: FlowRun[] = [
    { kind: "text", text: "abc" },
    { kind: "text", text: "1", footnoteRefId },
  ];
  const lines = measure.kind === "paragraph" ? measure.lines : [];
  // The mark is the first character of run 1. The first three lines begin in run 0 and a fourth
  // would begin at character 1 of run 1, just behind the mark, which leaves the mark on the third.
  // A paragraph with fewer lines has it on its last.
  const placed = lines.map((line, index) => ({ ...line, fromRun: index < 3 ? 0 : 1, fromChar: 1 }));
  // The total height is 0 on purpose of no use here: the expected places follow from the heights
  // of the lines.
  return [
    { ...block, kind: "paragraph", runs },
    { kind: "paragraph", totalHeight: 0, lines: placed },
  ];
};
/**
 * One object serves many places of a document; `flow` copies each block before it gives it an id,
 * so they do not disturb each other.
 */
const heading = spaced(1, 0, 0, { keepNext: true });

/**
 * The cells are empty, and the rows get their heights from the measure alone. `attrs` comes last,
 * so rows given there replace the empty ones but must be as many as the heights.
 */
const table = (width: number, rowHeights: number[], attrs: Partial<TableBlock> = {}): Measured => [
  { kind: "table", id: "", rows: rowHeights.map(() => ({ cells: [] })), ...attrs },
  {
    kind: "table",
    rows: rowHeights.map((height) => ({ cells: [], height })),
    columnWidths: [width],
    totalWidth: width,
    totalHeight: rowHeights.reduce((sum, height) => sum + height, 0),
  },
];
/** Its first row stands again on the next page. */
const tableWithHeading = (rowHeights: number[]): Measured => {
  const rows = rowHeights.map((_, index) => ({ cells: [], isRepeated: index === 0 }));
  return table(200, rowHeights, { rows });
};
/** One row, with these blocks in its cells. */
const row = (...contents: BlockMeasure[][]): Measured => {
  const cells = contents.map((blocks) => {
    const heights = blocks.map((block) => ("totalHeight" in block ? block.totalHeight : 0));
    // One entry more than there are blocks: the last is the height of them all. Blocks without a
    // `totalHeight` count as 0.
    const blockTops = addUp(heights);
    const contentHeight = blockTops.at(-1) ?? 0;
    // A cell is 2 pixels higher than its content, which matters where a row only just fails to
    // fit: three lines make a row of 62, so in a room of 60 it is split and its last line goes to
    // the next page.
    return { blocks, blockTops, width: 50, contentHeight, height: contentHeight + 2 };
  });
  const height = Math.max(...cells.map((cell) => cell.height));
  // Only the block is taken from here; its measure has no cells, so one with the real cells is put
  // in its place below.
  const [block] = table(100, [height]);
  const rows = [{ cells, height }];
  return [
    block,
    { kind: "table", rows, columnWidths: [100], totalWidth: 100, totalHeight: height },
  ];
};
/** Its first cell goes on in the row below. */
const withMergedCell = ([block, measure]: Measured): Measured => {
  const rows = [{ cells: [{ blocks: [], rowSpan: 2 }] }];
  return [block.kind === "table" ? { ...block, rows } : block, measure];
};
/** One row, with cells of so many lines each. */
const textRow = (...lineCounts: number[]) =>
  row(...lineCounts.map((count) => [measureLines(count)]));
/**
 * Without an anchor the picture stands in the flow and pushes on what follows; with one it bears
 * `isAnchored` and can have an offset from the page's edge.
 */
const image = (height: number, anchor?: { offsetH?: number; behindDoc: boolean }): Measured => [
  { kind: "image", id: "", src: "", anchor: anchor && { isAnchored: true, ...anchor } },
  { kind: "image", width: 100, height },
];
const sectionBreak = (
  type?: SectionBreakBlock["type"],
  section?: SectionBreakBlock["section"],
): Measured => [{ kind: "sectionBreak", id: "", type, section }, { kind: "sectionBreak" }];
/** A page like the usual one, but for what is said. */
const pageSetup = (setup: SectionProperties = {}): SectionProperties => ({
  ...{ pageWidth: 4500, pageHeight: 4500 },
  ...{ marginTop: 750, marginRight: 750, marginBottom: 750, marginLeft: 750 },
  ...setup,
});
const pageBreak: Measured = [{ kind: "pageBreak", id: "" }, { kind: "pageBreak" }];
const columnBreak: Measured = [{ kind: "columnBreak", id: "" }, { kind: "columnBreak" }];

/** Names the blocks a, b, c …, each ten positions long. */
function flow(content: readonly Measured[]): [FlowBlock[], BlockMeasure[]] {
  // Ids and positions follow from the index, so a block put in early gives new ones to all blocks
  // behind it. Beyond 26 blocks the ids are no longer letters but still differ.
  const blocks = content.map(([block], index) => ({
    ...block,
    id: String.fromCodePoint(97 + index),
    pmStart: index * 10,
    pmEnd: index * 10 + 10,
  }));
  return [blocks, content.map(([, measure]) => measure)];
}

/** One text a page, such as "a0-3@50 b0-1@110": block, lines or rows, and y; x only off the edge. */
const summary = (layout: DocumentLayout) =>
  layout.pages.map((page) =>
    page.fragments
      .map((fragment) => {
        // 50 is the left margin, where most fragments stand. Two columns with a gap of 20 are 90
        // wide each, which puts the second at 50 + 90 + 20 = 160.
        const x = fragment.x === 50 ? "" : `${fragment.x},`;
        const part =
          fragment.kind === "paragraph"
            ? `${fragment.fromLine}-${fragment.toLine}`
            : fragment.kind === "table"
              ? `${fragment.fromRow}-${fragment.toRow}`
              : "";
        return `${fragment.blockId}${part}@${x}${fragment.y}`;
      })
      .join(" "),
  );

describe("places blocks on pages", () => {
  // Each case has its name, the blocks, one text for each page and sometimes options. Eight lines
  // and then five give "a0-8@50 b0-2@210", since 160 pixels are used and two lines fit, and
  // "b2-5@50". After nine lines there is room for one, which may not stand alone, so all five move
  // on. After six there is room for four, but that would leave a single line for the next page, so
  // the paragraph is split into three and two. The chain of ten headings and a line needs 220
  // pixels, more than any page here has, and is split like other text.
  test.each<[string, Measured[], string[], LayoutOptions?]>([
    ["an empty document", [], [""]],
    [
      "neighbours with the larger of their spaces",
      [spaced(1, 0, 12), spaced(1, 6, 0)],
      ["a0-1@50 b0-1@82"],
    ],
    [
      "neighbours with both their spaces, but for those at the head of a page",
      [adding(0, 12), adding(6, 5), adding(6, 5, { pageBreakBefore: true }), text(8), adding(6, 0)],
      ["a0-1@50 b0-1@88", "c0-1@56 d0-8@81", "e0-1@50"],
    ],
    [
      "the space above a paragraph at the top of a page only behind a break",
      [spaced(10, 5, 5), spaced(1, 5, 0), spaced(1, 5, 0, { pageBreakBefore: true })],
      ["a0-8@55", "a8-10@50 b0-1@95", "c0-1@55"],
    ],
    ["a paragraph over two pages", [text(8), text(5)], ["a0-8@50 b0-2@210", "b2-5@50"]],
    ["no first line alone at a page's foot", [text(9), text(5)], ["a0-9@50", "b0-5@50"]],
    ["no last line alone at a page's head", [text(6), text(5)], ["a0-6@50 b0-3@170", "b3-5@50"]],
    [
      "single lines where they are allowed",
      [text(9), text(2, { widowControl: false })],
      ["a0-9@50 b0-1@230", "b1-2@50"],
    ],
    [
      "a paragraph that stays together",
      [text(5), text(7, { keepLines: true }), text(11, { keepLines: true })],
      ["a0-5@50", "b0-7@50", "c0-10@50", "c10-11@50"],
    ],
    [
      "a last line whose own spacing hangs over the foot",
      [doubleSpaced(5), doubleSpaced(2)],
      ["a0-5@50", "b0-2@50"],
    ],
    [
      "the lines around a paragraph, which neighbours share",
      [text(1, { borders }), text(1, { borders }), text(1)],
      ["a0-1@54 b0-1@74 c0-1@97"],
    ],
    [
      "a paragraph that only its space pushes out",
      [text(8), spaced(2, 5, 0)],
      ["a0-8@50", "b0-2@50"],
    ],
    ["a page break at the very start", [text(1, { pageBreakBefore: true })], ["a0-1@50"]],
    [
      "a page break before all text and one behind it",
      [pageBreak, text(1), pageBreak],
      ["", "b0-1@50"],
    ],
    [
      "two page breaks in a row",
      [text(1), pageBreak, text(1, { pageBreakBefore: true })],
      ["a0-1@50", "", "c0-1@50"],
    ],
    [
      "an even section from page 1",
      [text(1), sectionBreak("evenPage"), text(1)],
      ["a0-1@50", "c0-1@50"],
    ],
    [
      "an odd section from page 1",
      [text(1), sectionBreak("oddPage"), text(1)],
      ["a0-1@50", "", "c0-1@50"],
    ],
    ["a continuous section", [text(1), sectionBreak(), text(1)], ["a0-1@50 c0-1@70"]],
    [
      "a section that begins with a page break of its own",
      [text(1), sectionBreak("nextPage"), text(1, { pageBreakBefore: true })],
      ["a0-1@50", "c0-1@50"],
    ],
    [
      "a heading with the text below it",
      [text(9), heading, text(3)],
      ["a0-9@50", "b0-1@50 c0-3@70"],
    ],
    [
      "a heading whose text has room for two lines",
      [text(7), heading, text(4)],
      ["a0-7@50 b0-1@190 c0-2@210", "c2-4@50"],
    ],
    [
      "a heading with the first row of a table",
      [text(8), heading, table(9, [30, 9])],
      ["a0-8@50", "b0-1@50 c0-2@70"],
    ],
    [
      "a heading above a page break",
      [text(9), heading, pageBreak, text(1)],
      ["a0-9@50 b0-1@230", "d0-1@50"],
    ],
    [
      "a chain higher than a page",
      [text(5), ...Array(10).fill(heading), text(1)],
      [
        "a0-5@50 b0-1@150 c0-1@170 d0-1@190 e0-1@210 f0-1@230",
        "g0-1@50 h0-1@70 i0-1@90 j0-1@110 k0-1@130 l0-1@150",
      ],
    ],
    [
      "a table between its rows",
      [text(8), table(200, [30, 30, 250])],
      ["a0-8@50 b0-1@210", "b1-2@50", "b2-3@50"],
    ],
    [
      "the headings of a table again where it goes on",
      [tableWithHeading([30, 150, 150]), text(1)],
      ["a0-2@50", "a2-3@50 b0-1@230"],
    ],
    [
      "no headings of a table without a row below them, nor what stays with it",
      [text(7), heading, tableWithHeading([20, 50])],
      ["a0-7@50", "b0-1@50 c0-2@70"],
    ],
    [
      "the headings of a table with its first row",
      [text(9), tableWithHeading([20, 50])],
      ["a0-9@50", "b0-2@50"],
    ],
    [
      "no headings again that leave no room for a row",
      [tableWithHeading([60, 100, 150]), text(1)],
      ["a0-2@50", "a2-3@50 b0-1@200"],
    ],
    [
      "a row between the lines of its cells",
      [text(5), textRow(12, 3)],
      ["a0-5@50 b0-1@150", "b0-1@50"],
    ],
    [
      "a row beside a merged cell, whose text needs no other row",
      [text(5), withMergedCell(textRow(3, 12))],
      ["a0-5@50 b0-1@150", "b0-1@50"],
    ],
    [
      "the text below a table in a cell that is higher than a page",
      [row([table(50, [250])[1], measureLines(3)])],
      ["a0-1@50", "a0-1@50"],
    ],
    [
      "a row with a single line on the next page",
      [text(7), textRow(3)],
      ["a0-7@50 b0-1@190", "b0-1@50"],
    ],
    ["a centred table", [table(100, [20], { justification: "center" })], ["a0-1@100,50"]],
    ["a table without rows", [table(100, []), text(1)], ["b0-1@50"]],
    [
      "a floating table apart from the flow",
      [
        text(1),
        table(100, [40], { floating: { vertAnchor: "page", tblpX: -30, tblpY: 20 } }),
        text(1),
      ],
      ["a0-1@50 b0-1@20 c0-1@70"],
    ],
    [
      "a floating table below the text before it",
      [text(2), table(100, [40], { floating: { vertAnchor: "text", tblpY: 5 } }), text(1)],
      ["a0-2@50 b0-1@95 c0-1@90"],
    ],
    [
      "a floating table with room for it",
      [text(9), table(100, [40], { floating: { tblpXSpec: "right" } }), text(1)],
      ["a0-9@50", "b0-1@150,50 c0-1@50"],
    ],
    [
      "a picture",
      [text(9), image(30), image(40, { offsetH: 7, behindDoc: true })],
      ["a0-9@50", "b@50 c@7,80"],
    ],
    [
      "two columns",
      [text(12), columnBreak, text(1)],
      ["a0-10@50 a10-12@160,50", "c0-1@50"],
      { columns: { count: 2, gap: 20 } },
    ],
    [
      "lines with the notes they refer to",
      [text(6), withNote(text(4), 1), withNote(text(1), 2), text(9)],
      ["a0-6@50 b0-2@170", "b2-4@50 c0-1@90 d0-4@110", "d4-9@50"],
      {
        footnoteHeights: new Map([
          [1, 30],
          [2, 18],
        ]),
      },
    ],
    [
      "a heading with the note of the text below it",
      [text(8), heading, withNote(text(1), 1)],
      ["a0-8@50", "b0-1@50 c0-1@70"],
      { footnoteHeights: new Map([[1, 30]]) },
    ],
    [
      "neighbours of one style",
      [listItem("A"), listItem("A"), listItem("B")],
      ["a0-1@55 b0-1@75 c0-1@100"],
    ],
    [
      "a table that could not be measured",
      [[table(1, [1])[0], text(1)[1]], text(1)],
      ["a0-1@50 b0-1@70"],
    ],
  ])("%s", (_what, content, pages, options) => {
    expect(summary(layoutDocument(...flow(content), { ...PAGE, ...options }))).toEqual(pages);
  });
});

test("each section has its own pages, and its own margins from its first line on", () => {
  // Section sizes are in twips, 15 to a pixel: 4800 makes a page 320 high, with room for eleven
  // lines instead of ten.
  const higher = pageSetup({ pageHeight: 4800 });
  const [blocks, measures] = flow([
    ...[text(11), sectionBreak("nextPage", higher)],
    ...[text(11), sectionBreak("continuous", pageSetup())], // another size takes another page
    ...[text(1), sectionBreak("continuous", pageSetup()), text(10)],
  ]);
  // A break carries the setup of the section that it ends; the one given here is for the text
  // behind the last break. Its left margin of 1200 twips is 80 pixels, which is why g stands at x
  // = 80 even on the page that it shares with c and e.
  const sections = listPageSections(blocks, pageSetup({ marginLeft: 1200 }));
  const layout = layoutDocument(blocks, measures, { sections });
  expect(summary(layout)).toEqual([
    "a0-11@50",
    "c0-9@50",
    "c9-11@50 e0-1@90 g0-7@80,110",
    "g7-10@80,50",
  ]);
  expect(layout.pages.map(({ size }) => size.h)).toEqual([320, 300, 300, 300]);
});

test("leaves the blocks as they are", () => {
  // List items of one style lose the spaces between them in the layout, and that must not be
  // written into the blocks. `flow` copies only the outer objects, so a deep clone is needed to
  // notice a change in `attrs`.
  const [blocks, measures] = flow([listItem("A"), listItem("A")]);
  const before = structuredClone(blocks);
  layoutDocument(blocks, measures, PAGE);
  expect(blocks).toEqual(before);
});

// No margins are given, so the usual 96 on each side apply, and a page of 192 has nothing left
// between them. Too little width and too little height are reported from different places, hence
// the two messages.
test.each<[string, () => DocumentLayout]>([
  [
    "layoutDocument: expected one measure per block (blocks=1, measures=0)",
    () => layoutDocument([text(1)[0]], []),
  ],
  [
    "layoutDocument: page size and margins yield no content area",
    () => layoutDocument([], [], { pageSize: { w: 192, h: 300 } }),
  ],
  [
    "Paginator: page size and margins yield no content area",
    () => layoutDocument([], [], { pageSize: { w: 300, h: 192 } }),
  ],
  [
    "layoutParagraph: expected paragraph measure",
    () => layoutDocument([text(1)[0]], [image(1)[1]]),
  ],
])("fails with '%s'", (message, layout) => expect(layout).toThrow(message));

describe("a document that changes", () => {
  /** The same numbers on every run. */
  function randomNumbers(seed: number) {
    let state = seed;
    return (below: number) => {
      // The product stays far below 2 ** 53, so the whole numbers are exact and a failure can be
      // repeated from its seed. A seed of 0 would yield nothing but 0.
      state = (state * 48271) % 2147483647;
      return state % below;
    };
  }

  const randomBlock = (random: (below: number) => number): Measured => {
    // The whole list is built on each call, with all its random choices, before one entry is
    // picked. Headings and list items stand in it three times, so that chains and neighbours of
    // one style come up often. Slicing three row heights from index 3 gives a table without rows,
    // which has to work too.
    const kinds: Measured[] = [
      heading,
      heading,
      heading,
      listItem("A"),
      listItem("A"),
      listItem("A"),
      text(1, { pageBreakBefore: true, keepNext: true }),
      text(3, { borders }),
      withNote(text(1 + random(6)), 1 + random(2)),
      text(1 + random(5), { keepLines: true }),
      doubleSpaced(1 + random(5)),
      table(100, [30, 50, 70].slice(random(4))),
      tableWithHeading([30, 50, 70, 40].slice(random(4))),
      textRow(random(15), random(15)),
      table(100, [60], { floating: random(2) ? { tblpY: 20 } : {} }),
      image(40, random(2) ? { behindDoc: true } : undefined),
      sectionBreak(
        (["oddPage", "evenPage", "continuous"] as const)[random(3)],
        random(2) ? pageSetup({ pageHeight: 4500 + 300 * random(3), marginLeft: 900 }) : undefined,
      ),
      random(2) ? pageBreak : columnBreak,
    ];
    const spaces = [random(2) * 5, random(2) * 8] as const;
    // The list has 18 entries, so the numbers 18 to 21 find none and give a plain paragraph, two
    // times in three one whose spaces are not added up.
    return kinds[random(22)] ?? (random(3) ? spaced(1 + random(6), ...spaces) : adding(...spaces));
  };

  test("is laid out as if it were new", () => {
    for (let seed = 1; seed <= 8; seed++) {
      const random = randomNumbers(seed);
      const content = Array.from({ length: 80 }, () => randomBlock(random));
      // Kept through all edits of a seed, since only what it remembers from the update before can
      // make its result differ from a new layout.
      const incremental = new IncrementalLayout();
      for (let edit = 1; edit <= 25; edit++) {
        // From the 20th edit on the second note is higher, so room reserved for it earlier no
        // longer holds, even on pages whose text has not changed.
        const notes: [number, number][] = [
          [1, 30],
          [2, edit < 20 ? 18 : 25],
        ];
        const [blocks, measures] = flow(content);
        // The seed mixes the options: 3 and 6 go without sections, odd ones have two columns, and
        // 1, 4, 5 and 8 have heights for their notes. They stay the same through all edits, apart
        // from that one note and the sections, which follow the blocks.
        const options = {
          ...PAGE,
          sections: seed % 3 ? listPageSections(blocks, pageSetup()) : undefined,
          columns: { count: 1 + (seed % 2), gap: 10 },
          footnoteHeights: new Map(seed % 4 < 2 ? notes : []),
        };
        expect(incremental.update(blocks, measures, options), `seed ${seed}, edit ${edit}`).toEqual(
          layoutDocument(blocks, measures, options),
        );
        // Up to two blocks come in and up to two go, after the comparison, so the next round sees
        // the change. At least 30 of the 80 are left after 25 edits, and `random` is never asked
        // for a number below 0 blocks.
        const inserted = Array.from({ length: random(3) }, () => randomBlock(random));
        content.splice(random(content.length), random(3), ...inserted);
      }
    }
  });
});

test("a caret in a long table stands on the page of its row", () => {
  const rows = [3, 9, 15].map((pmStart) => {
    const paragraph: ParagraphBlock = { kind: "paragraph", id: "", runs: [], pmStart };
    return { cells: [{ blocks: [paragraph] }] };
  });
  // Two rows of 150 do not fit in 200 pixels, so each has a page of its own. All three fragments
  // bear the positions 0 and 20 of the whole table, and only where their rows begin can tell them
  // apart: 10 lies behind the 9 of the second row and before the 15 of the third.
  const [block, measure] = table(100, [150, 150, 150], { rows, pmStart: 0, pmEnd: 20 });
  const { pages } = layoutDocument([block], [measure], PAGE);
  expect([4, 10, 16].map((pos) => findPagesAt(pages, pos))).toEqual([[0], [1], [2]]);
});
