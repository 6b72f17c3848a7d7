/*
 * Checks where paragraphs break into lines and how wide, high and shifted those lines become.
 * Small builders make the runs and blocks, `measureParagraph` measures them, and the results are
 * compared either as numbers or as strings that `showLine` cuts from the runs. The canvas stub has
 * to be in place first, because widths such as 80 or 150 are chosen for characters of 10 pixels.
 * The last test compares two measures of the same content instead of fixed results, so that reused
 * lines cannot differ from fresh ones.
 */
import { beforeAll, expect, test } from "vitest";
import { roundPixels } from "../../model/units";
import type { FlowParagraphAttrs, FlowRun, ImageFlowRun, ParagraphBlock } from "../flow/flowBlock";
import type { MeasuredLine } from "./blockMeasure";
import { measureParagraph } from "./measureParagraph";
import { stubCanvas } from "./stubCanvas";

beforeAll(stubCanvas);

/**
 * `attrs` is spread last, so a test can override any default. At 200 pixels the picture is far
 * higher than a line of text and decides the height of its line.
 */
const picture = (attrs: Partial<ImageFlowRun>): FlowRun => ({
  kind: "image",
  src: "",
  width: 30,
  height: 200,
  ...attrs,
});
const lineBreak: FlowRun = { kind: "lineBreak" };
const tab: FlowRun = { kind: "tab" };
/**
 * The empty fallback is measured as "1", so this field takes 10 pixels.
 */
const field: FlowRun = { kind: "field", fieldType: "PAGE", fallback: "" };

/**
 * `attrs` and the runs that are no strings go into the block as the same objects, not as copies;
 * the last test depends on this.
 */
const paragraph = (runs: (string | FlowRun)[], attrs: FlowParagraphAttrs = {}): ParagraphBlock => ({
  kind: "paragraph",
  id: "",
  runs: runs.map((run) => (typeof run === "string" ? { kind: "text", text: run } : run)),
  attrs,
});

/** The content of a line, with "*" for a run that is no text. */
function showLine({ runs }: ParagraphBlock, { fromRun, fromChar, toRun, toChar }: MeasuredLine) {
  // `toChar` is exclusive, and a line within a single run is cut at both ends. A line break ends
  // its line at character 0, so its "*" is cut away and "a" with a break behind it shows as "a|".
  const shown = runs.map((run, index) => {
    const text = run.kind === "text" ? run.text : "*";
    return text.slice(index === fromRun ? fromChar : 0, index === toRun ? toChar : undefined);
  });
  // The runs are picked only after the mapping, which needs their index in the paragraph. A line
  // that starts behind the last run gives an empty string.
  return shown.slice(fromRun, toRun + 1).join("|");
}

// Every character is 10 pixels wide.
test.each<[string, (string | FlowRun)[], number, string[]]>([
  ["after spaces and hyphens", ["a well-known man"], 80, ["a well-", "known ", "man"]],
  ["where the space behind a word has no room", ["abcd efgh  i"], 40, ["abcd ", "efgh  ", "i"]],
  [
    "behind dashes and before them",
    ["ab\u2014cd \u2014\u201ce\u201d"],
    45,
    ["ab\u2014", "cd ", "\u2014\u201ce\u201d"],
  ],
  [
    "at no sign that closes a word",
    ["ab c?\u201d d\u2026, 1/2"],
    40,
    ["ab ", "c?\u201d ", "d\u2026, ", "1/2"],
  ],
  ["behind no slash", ["a either/or"], 90, ["a ", "either/or"]],
  [
    "between Chinese characters",
    ["\u4e00\u4e8c\u3002\u4e09"],
    25,
    ["\u4e00", "\u4e8c\u3002", "\u4e09"],
  ],
  ["inside a word that is longer than the line", ["a bcdefgh i"], 30, ["a ", "bcd", "efg", "h i"]],
  ["inside such a word in several runs", ["a bcd", "e", "fgh i"], 30, ["a ", "bcd", "e|fg", "h i"]],
  ["with at least one character on a line", ["abc"], 5, ["a", "b", "c"]],
  [
    "never between the halves of a character",
    ["\u{1f600}\u{1f600}"],
    5,
    ["\u{1f600}", "\u{1f600}"],
  ],
  ["between the words of two runs", ["a b", "c?", "\u201d d"], 45, ["a ", "b|c?|\u201d ", "d"]],
  [
    "at a line break, with an empty line behind the last",
    ["a", lineBreak, "b", lineBreak],
    80,
    ["a|", "b|", ""],
  ],
  [
    "before a tab, a field or a picture without room",
    ["abc", tab, "d", tab, "e ", field, picture({})],
    60,
    ["abc|*|d", "*|e ", "*|*"],
  ],
  [
    "around a picture that stands between the lines",
    ["a", picture({ displayMode: "block" }), "b"],
    80,
    ["a", "*", "b"],
  ],
  [
    "beside nothing but text: floating pictures take no room",
    ["ab", picture({ wrapType: "square", width: 500, position: {} }), "c"],
    30,
    ["ab|*|c"],
  ],
])("lines end %s", (_where, runs, width, expected) => {
  // For example, "a bcdefgh i" at 30 pixels: "bcdefgh " is wider than a whole line, so it leaves
  // "a " behind and is cut into "bcd" and "efg"; "h", its space and "i" then fill exactly 30.
  const block = paragraph(runs);
  const { lines } = measureParagraph(block, width);
  expect(lines.map((line) => showLine(block, line))).toEqual(expected);
});

// The rest of the word is measured only at its first run, and only until it exceeds the column of
// 100 pixels. Walking to the end of the word from each run would take some 450 million steps.
test("a word of very many runs is measured in no time", { timeout: 3000 }, () => {
  const { lines } = measureParagraph(paragraph(Array(30_000).fill("a")), 100);
  expect(lines).toHaveLength(3000);
});

test.each<[string, FlowParagraphAttrs, number[]]>([
  ["a first-line indent", { indent: { left: 20, firstLine: 40, right: 10 } }, [80, 120]],
  ["a hanging indent", { indent: { left: 40, hanging: 20 } }, [130, 110]],
  ["a list marker", { listMarker: "1.", indent: { left: 40, hanging: 40 } }, [110, 110]],
  ["a marker in the margin", { listMarker: "1.", indent: { hanging: 40 } }, [150, 150]],
  ["a marker with a space behind it", { listMarker: "1.", markerSuffix: "space" }, [120, 150]],
  [
    "a marker wider than its indent, which leads to the next stop",
    { listMarker: "viii.", indent: { left: 40, hanging: 40 } },
    [54, 110],
  ],
])("the first line has its own width with %s", (_what, attrs, expected) => {
  // One endless word is cut at any character, so each full line shows its room to the nearest ten
  // below. With the first-line indent that room is 150 - 60 - 10 = 80, then 150 - 20 - 10 = 120.
  const block = paragraph(["a".repeat(100)], attrs);
  const widths = measureParagraph(block, 150)
    .lines.slice(0, 2)
    .map(({ width }) => width);
  // Only whole characters fit: a room of 54 pixels holds five of them, which makes 50.
  expect(widths).toEqual(expected.map((width) => Math.floor((width + 0.5) / 10) * 10));
});

test.each<[string, FlowRun, FlowParagraphAttrs, string[]]>([
  ["to a stop beyond its edge", tab, { tabs: [{ val: "end", pos: 3000 }] }, ["title|*|17"]],
  ["to a default stop", tab, {}, ["title", "*|17"]],
  ["to a default stop of its document", tab, { tabInterval: 1050 }, ["title|*|17"]],
  ["to the edge itself", { kind: "tab", position: { val: "end" } }, {}, ["title|*|17"]],
])("a line with a tab %s", (_where, run, attrs, expected) => {
  const block = paragraph(["title", run, "17"], attrs);
  // "title" takes 50 pixels and "17" takes 20, so a tab of 20 just fills the line. The interval of
  // 1050 twips is 70 pixels and gives exactly that.
  const { lines } = measureParagraph(block, 90);
  expect(lines.map((line) => showLine(block, line))).toEqual(expected);
});

test("text stands on both sides of an object in the middle, at one height", () => {
  // 80 characters are 800 pixels: 120 on each side of the object, then 300 and 260 below it. The
  // part on the right has height 0, so the height of the shared row counts once.
  const block = paragraph(["a ".repeat(40)]);
  const middle = { left: 120, right: 180 };
  const { lines } = measureParagraph(block, 300, {
    floatingZones: [{ topY: 0, bottomY: 15, leftMargin: 0, rightMargin: 0, middle }],
  });
  const places = lines.map((line) => [line.width, line.leftOffset, Math.round(line.lineHeight)]);
  expect(places).toEqual([
    [120, undefined, 16],
    [120, 180, 0],
    [300, undefined, 16],
    [260, undefined, 16],
  ]);
});

test("text flows beside floating objects, or goes on below those that leave no room", () => {
  // The zone ends 30 pixels below the top of the paragraph, as 50 - 20. Lines starting at 0 and
  // 16.27 are narrowed, the third at 32.53 is not. It is 160 wide in a room of 150 because its
  // last space may reach over the margin.
  const block = paragraph(["a ".repeat(20)]);
  const measure = (leftMargin: number, topY = 0) =>
    measureParagraph(block, 150, {
      floatingZones: [{ topY, bottomY: 50, leftMargin, rightMargin: 0 }],
      paragraphYOffset: 20,
    }).lines.map((line) => [line.width, line.leftOffset, line.spaceAbove]);
  expect(measure(30)).toEqual([
    [120, 30, undefined],
    [120, 30, undefined],
    [160, undefined, undefined],
  ]);
  // 20 + 16.27 is 36.27, which is more than 35.
  expect(measure(30, 35)).toEqual(measure(30)); // the first line reaches down to it
  // Only 40 pixels are left beside the object, so the first line moves down by the 30 that remain
  // of the zone.
  expect(measure(110)).toEqual([
    [160, undefined, 30],
    [160, undefined, undefined],
    [80, undefined, undefined],
  ]);
});

test.each([
  ["on the line", {}],
  ["between the lines", { displayMode: "block" } as const],
])("a picture %s goes below floating objects that leave it no room", (_where, attrs) => {
  // The text takes the first line, so the picture is looked for on the second.
  const measure = (width: number) => {
    const block = paragraph(["a", picture({ width, height: 20, ...attrs })]);
    const floatingZones = [{ topY: 0, bottomY: 50, leftMargin: 60, rightMargin: 0 }];
    const line = measureParagraph(block, 150, { floatingZones }).lines[1];
    return [line?.leftOffset, Math.round(line?.spaceAbove ?? 0)];
  };
  // The zone leaves 150 - 60 = 90 pixels. Half a pixel is taken off a picture's width before it is
  // compared, so 90 fits and 91 does not. The latter moves down by 50 - 16.27, about 34.
  expect(measure(90)).toEqual([60, 0]);
  expect(measure(91)).toEqual([undefined, 34]);
  // Even a picture wider than the whole column goes below the object and no further.
  expect(measure(400)).toEqual([undefined, 34]);
});

test.each([
  ["ends above", 20, undefined],
  ["would lie over", 60, 80],
])("a picture that %s a floating object further down", (_what, height, spaceAbove) => {
  // 100 pixels do not fit into the 90 beside the object. Whether that matters depends on the
  // height: from 0 to 20 the picture stays clear of the zone at 30, from 0 to 60 it does not and
  // starts at 80.
  const block = paragraph([picture({ width: 100, height })]);
  const floatingZones = [{ topY: 30, bottomY: 80, leftMargin: 60, rightMargin: 0 }];
  const { lines } = measureParagraph(block, 150, { floatingZones });
  expect(lines[0]?.spaceAbove).toBe(spaceAbove);
});

// 10 points are 13.33 pixels; a single line of Calibri is 1.2207 times as high, 1.15 without a font.
// Lines are whole twips high, of which 15 are a pixel.
test.each<[string, (string | FlowRun)[], FlowParagraphAttrs, number[], number]>([
  ["of text", ["a"], { spacing: { before: 10, after: 20 } }, [16.27], 46.27],
  [
    "of text with one and a half spacing",
    ["a"],
    { spacing: { line: 1.5, lineUnit: "multiplier" } },
    [24.4],
    24.4,
  ],
  [
    "with spacing that is no whole twip",
    ["a"],
    { spacing: { line: 1.15, lineUnit: "multiplier" } },
    [18.67],
    18.67,
  ],
  [
    "of an exact height",
    ["a"],
    { spacing: { line: 12, lineUnit: "px", lineRule: "exact" } },
    [12],
    12,
  ],
  [
    "of a least height",
    ["a"],
    { spacing: { line: 10, lineUnit: "px", lineRule: "atLeast" } },
    [16.27],
    16.27,
  ],
  ["with a large word", ["a", { kind: "text", text: "b", fontSize: 22 }], {}, [35.8], 35.8],
  [
    "of small text with a tab",
    [{ kind: "text", text: "a", fontSize: 5 }, tab],
    { defaultFontSize: 22 },
    [8.13],
    8.13,
  ],
  ["of nothing but a tab", [tab], { defaultFontSize: 22 }, [35.8], 35.8],
  ["behind a line break", ["a", lineBreak], { defaultFontSize: 22 }, [16.27, 35.8], 52.07],
  ["with a picture on the text's line", ["a", picture({})], {}, [202.67], 202.67],
  ["of nothing but a picture", [picture({})], {}, [200], 200],
  ["of a picture between lines", [picture({ displayMode: "block" })], {}, [212, 16.27], 228.27],
  ["of an empty paragraph", [], { defaultFontSize: 22, spacing: { before: 10 } }, [35.8], 35.8],
  ["of an empty paragraph with a font", [""], { defaultFontFamily: "Unknown" }, [15.33], 15.33],
])("the height of a line %s", (_what, runs, attrs, expectedLines, expectedTotal) => {
  // At 1000 pixels nothing wraps, so a second line comes only from a line break or from a picture
  // between the lines. A total such as 46.27 is 10 + 16.27 + 20, but an empty paragraph leaves its
  // spacing out.
  const { lines, totalHeight } = measureParagraph(paragraph(runs, attrs), 1000);
  expect(lines.map(({ lineHeight }) => roundPixels(lineHeight))).toEqual(expectedLines);
  expect(roundPixels(totalHeight)).toBe(expectedTotal);
});

test("after any edit a long paragraph is measured as if it were new", () => {
  // A fixed seed gives the same edits on every run, so a failure can be repeated.
  let seed = 1;
  const random = (limit: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % limit;
  };
  // One object for all edits: it is what `renewLines` receives along with the runs, while a spread
  // copy below has the same content but is unknown to it.
  const attrs: FlowParagraphAttrs = {
    indent: { left: 20, firstLine: 30 },
    tabs: [{ val: "center", pos: 900 }],
  };
  // Repeated up to three times, or not at all, these give empty runs, words that go on across
  // runs, and words longer than the 100 pixels of a line.
  const texts = ["a bc ", "d", "e-", "fghijk", "lmnopqrstuvwxyz "];
  // Functions rather than runs, so that each insertion is a new object with its own random length.
  const kinds: (() => FlowRun)[] = [
    ...texts.map((text) => () => ({ kind: "text", text: text.repeat(random(4)) }) as const),
    () => ({ ...lineBreak }),
    () => ({ ...tab }),
  ];
  let runs: FlowRun[] = Array.from({ length: 200 }, () => kinds[0]!());
  for (let edit = 0; edit < 1000; edit++) {
    const inserted = Array.from({ length: random(4) }, () => kinds[random(kinds.length)]!());
    // Up to three runs are removed and up to three inserted, anywhere including the very end. The
    // other run objects stay the same from one edit to the next.
    runs = runs.toSpliced(random(runs.length + 1), random(4), ...inserted);
    expect(measureParagraph(paragraph(runs, attrs), 100)).toEqual(
      measureParagraph(paragraph(runs, { ...attrs }), 100),
    );
  }
});
