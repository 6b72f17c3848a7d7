/*
 * Tests the conversion of an editor document into flow blocks, both in one go by `toFlowBlocks`
 * and step by step by `FlowBlockCache`. Small builders make the nodes, and `markers` flattens the
 * list markers of the result, those in cells included. The full conversion is the measure for the
 * cache, which must give equal blocks after any edit and yet keep the objects of blocks that did
 * not change.
 */
import { Fragment, type Node } from "prosemirror-model";
import { describe, expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import type { NumberingDefinitions } from "../../model/numberingDefinitions";
import type { FlowBlock } from "./flowBlock";
import { FlowBlockCache, toFlowBlocks } from "./toFlowBlocks";

const text = (content: string, marks: Record<string, object | null> = {}) =>
  schema.text(
    content,
    Object.entries(marks).map(([name, attrs]) => schema.mark(name, attrs)),
  );
/**
 * An empty string becomes no child at all, since ProseMirror refuses empty text nodes.
 */
const paragraph = (content: string | Node[] = [], attrs: object = {}) =>
  schema.node(
    "paragraph",
    attrs,
    typeof content === "string" ? (content ? [text(content)] : []) : content,
  );
const item = (numId: number, ilvl: number, attrs: object = {}) =>
  paragraph("item", { numPr: { numId, ilvl }, ...attrs });
/**
 * Makes a single row, with one cell for each list of nodes.
 */
const table = (...cells: Node[][]) =>
  schema.node("table", null, [
    schema.node(
      "tableRow",
      null,
      cells.map((content) => schema.node("tableCell", null, content)),
    ),
  ]);
const doc = (...nodes: Node[]) => schema.node("doc", null, nodes);

/**
 * Goes through cells in reading order. A paragraph without a marker still gives an `undefined`, so
 * the expected lists have an entry for each paragraph.
 */
const markers = (blocks: readonly FlowBlock[]): (string | undefined)[] =>
  blocks.flatMap((block) => {
    if (block.kind === "paragraph") return [block.attrs?.listMarker];
    if (block.kind !== "table") return [];
    return block.rows.flatMap((row) => row.cells.flatMap((cell) => markers(cell.blocks)));
  });

/** Two levels "I." and "I.a", and a bullet list. */
const numbering: NumberingDefinitions = {
  abstractNums: [
    {
      abstractNumId: 0,
      levels: [
        { ilvl: 0, numFmt: "upperRoman", lvlText: "%1." },
        { ilvl: 1, numFmt: "lowerLetter", lvlText: "%1.%2" },
      ],
    },
    { abstractNumId: 1, levels: [{ ilvl: 0, numFmt: "bullet", lvlText: "§" }] },
  ],
  nums: [
    { numId: 7, abstractNumId: 0 },
    { numId: 2, abstractNumId: 1 },
  ],
};

test("each top-level node becomes a block with its index and positions", () => {
  const textBox = schema.node("textBox", null, [paragraph("aside")]);
  const chapterEnd = paragraph("end", { sectionBreakType: "oddPage" });
  const nodes = [
    paragraph(),
    textBox,
    chapterEnd,
    schema.node("horizontalRule"),
    table([paragraph()]),
  ];
  const blocks = toFlowBlocks(doc(...nodes));
  // The text box makes no block but still takes index 1 and the positions 2 to 11. A section's
  // last paragraph makes two blocks, and the break takes no room: it begins and ends at 16.
  expect(blocks.map(({ kind, id, pmStart, pmEnd }) => [kind, id, pmStart, pmEnd])).toEqual([
    ["paragraph", "block-0", 0, 2],
    ["paragraph", "block-2", 11, 16],
    ["sectionBreak", "block-2-section", 16, 16],
    ["pageBreak", "block-3", 16, 17],
    ["table", "block-4", 17, 25],
  ]);
  // The third argument is the node to start from; ids keep counting from the start of the
  // document.
  expect(toFlowBlocks(doc(...nodes), {}, 3).map(({ id }) => id)).toEqual(["block-3", "block-4"]);
});

describe("list markers", () => {
  // Counting runs on through cells: "I." is followed by "I.a" and "I.b" in a table, then by "II."
  // behind it. Without a numbering, a level whose upper levels were never counted takes 1 for
  // them, as in "1.1.1.", and neither `numId` 0 nor an item in a cell gets a marker.
  test.each([
    [
      "follow the package's numbering, in cells too",
      numbering,
      [item(7, 0), table([item(7, 1), item(7, 1)]), item(7, 0), item(2, 0)],
      ["I.", "I.a", "I.b", "II.", "■"],
    ],
    [
      "of a list that the author has made are his choice, whatever the file has under its number",
      numbering,
      [item(2, 0, { listIsBullet: false }), item(2, 1, { listIsBullet: false }), item(9, 0)],
      ["1.", "1.1.", "1."],
    ],
    [
      "are plain numbers without a numbering, unless they are stored",
      undefined,
      [
        item(2, 0),
        item(2, 1),
        item(2, 1),
        item(2, 0, { listMarker: "iv)" }),
        item(2, 0, { listIsBullet: true }),
        item(2, 1),
        item(3, 2),
        item(0, 0),
        table([item(2, 0)]),
      ],
      ["1.", "1.1.", "1.2.", "iv)", "•", "2.1.", "1.1.1.", undefined, undefined],
    ],
  ])("%s", (_what, definitions, nodes, expected) => {
    expect(markers(toFlowBlocks(doc(...nodes), { numbering: definitions }))).toEqual(expected);
  });
});

describe("while the document is being written", () => {
  /** Ids in tables come from a running counter. */
  const withoutNestedIds = (blocks: readonly FlowBlock[]) =>
    JSON.parse(JSON.stringify(blocks), (_key, value) =>
      Array.isArray(value.blocks)
        ? { ...value, blocks: value.blocks.map((block: object) => ({ ...block, id: "" })) }
        : value,
    );

  test("the kept blocks are those of a full conversion after any change", () => {
    // A fixed seed repeats the same edits in each run, so a failure can be reproduced.
    let seed = 1;
    const random = (limit: number) => {
      // The modulus is prime and the seed starts at 1, so it never becomes 0 and gets stuck. The
      // product stays below 2 ** 53 and is therefore exact. The first call gives 48271, and
      // `random(4)` makes 3 of it.
      seed = (seed * 48271) % 2147483647;
      return seed % limit;
    };
    // Functions, so that each call makes a new node. Text boxes make no block and section ends
    // make two, which keeps the indexes of nodes and blocks apart.
    const kinds = [
      () => paragraph("x".repeat(random(5))),
      () => item(7, random(2)),
      () => table([item(7, random(2))], [paragraph("cell")]),
      () => schema.node("textBox", null, [paragraph()]),
      () => paragraph("end", { sectionBreakType: "nextPage" }),
    ];
    /** As when the author writes in the paragraph, or deletes a line break. */
    const write = (node: Node) => {
      const children = node.children.toSpliced(
        random(node.childCount + 1),
        random(2),
        schema.text("x"),
        schema.node("hardBreak"),
      );
      // The copy keeps type and attributes, so a list item is still one after writing.
      // `Fragment.from` joins neighbouring texts that have the same marks.
      return node.copy(Fragment.from(children));
    };
    // One cache lives through all the steps, so whatever it wrongly keeps from an earlier one
    // shows in a later comparison.
    const cache = new FlowBlockCache();
    let nodes = [paragraph("first")];
    for (let step = 0; step < 160; step++) {
      nodes = nodes.map((node) => (node.isTextblock && random(4) === 0 ? write(node) : node));
      const at = random(nodes.length);
      // Also moves nodes and repeats them, as dragging and copying do.
      const inserted = random(3)
        ? [kinds[random(kinds.length)]?.() ?? paragraph()]
        : nodes.slice(at, at + 2);
      nodes = nodes.toSpliced(random(nodes.length + 1), random(3), ...inserted);
      // With no node left, `random(nodes.length)` would give NaN in the next step.
      if (nodes.length === 0) nodes = [paragraph()];
      const edited = doc(...nodes);
      const kept = cache.update(edited, { numbering });
      expect(withoutNestedIds(kept)).toEqual(withoutNestedIds(toFlowBlocks(edited, { numbering })));
    }
  });

  test("only a changed node or marker makes new blocks", () => {
    const cache = new FlowBlockCache();
    const [before, first, between, second] = [
      paragraph("a"),
      item(7, 0),
      paragraph("b"),
      item(7, 0),
    ];
    const old = cache.update(doc(before, first, between, second), { numbering });
    const next = cache.update(doc(before, item(7, 0), first, between, second), { numbering });
    // The new item turns the marker of `first` from "I." into "II." and that of `second` from
    // "II." into "III.", so both are made anew. `between` only moves, from position 9 to 15, and
    // keeps its object.
    expect(next.map((block) => old.includes(block))).toEqual([true, false, false, true, false]);
  });
});
