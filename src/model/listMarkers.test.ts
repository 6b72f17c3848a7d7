/*
 * Checks list markers from numbering XML through to the strings shown. One shared set of
 * definitions goes through parseNumbering, and the table of cases feeds its lists item by item to
 * nextListMarker, with counters that carry over from item to item. Separate tables pin down
 * formatNumber and convertBulletToUnicode on their own, and the last test compares a parsed level
 * with the whole record expected of it.
 */
import { expect, test } from "vitest";
import {
  convertBulletToUnicode,
  createListCounters,
  formatNumber,
  nextListMarker,
} from "./listMarkers";
import { parseNumbering } from "./read/parseNumbering";

/**
 * `more` goes in as raw XML after the pattern, so a case can add a start, a restart rule or
 * w:isLgl to its level.
 */
const level = (ilvl: number, numFmt: string, text: string, more = "") =>
  `<w:lvl w:ilvl="${ilvl}"><w:numFmt w:val="${numFmt}"/><w:lvlText w:val="${text}"/>${more}</w:lvl>`;

/**
 * The levels of definition 0 stand out of order on purpose, since they are found by w:ilvl and not
 * by place. Lists 1 and 2 share that definition, list 3 reaches its levels through the style link
 * "Outline", and list 4 names a definition that does not exist.
 */
const numbering = parseNumbering(`<w:numbering>
  <w:abstractNum w:abstractNumId="0">
    ${level(2, "upperRoman", "%1-%1-%3)")}
    ${level(0, "decimal", "%1.")}
    ${level(1, "lowerLetter", "%1.%2.", `<w:start w:val="26"/>`)}
    ${level(9, "decimal", "too deep")}
  </w:abstractNum>
  <w:abstractNum w:abstractNumId="1"><w:numStyleLink w:val="Outline"/></w:abstractNum>
  <w:abstractNum w:abstractNumId="2">
    <w:styleLink w:val="Outline"/>${level(0, "bullet", "\uf0b7")}${level(1, "decimal", "%2")}
  </w:abstractNum>
  <w:abstractNum w:abstractNumId="3">
    ${level(0, "upperRoman", "Part %1")}
    ${level(1, "decimal", "Chapter %2", `<w:lvlRestart w:val="0"/>`)}
    ${level(2, "decimal", "%1.%2.%3", "<w:isLgl/>")}
  </w:abstractNum>
  <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>
  <w:num w:numId="2"><w:abstractNumId w:val="0"/>
    <w:lvlOverride w:ilvl="0"><w:startOverride w:val="3"/></w:lvlOverride>
    <w:lvlOverride w:ilvl="1">${level(1, "decimal", "(%2)")}</w:lvlOverride>
  </w:num>
  <w:num w:numId="3"><w:abstractNumId w:val="1"/></w:num>
  <w:num w:numId="4"><w:abstractNumId w:val="99"/></w:num>
  <w:num w:numId="6"><w:abstractNumId w:val="3"/></w:num>
</w:numbering>`);

// Each row is a series, and order matters. In the first, level 1 starts at 26, which gives "z"; 27
// wraps round to "a"; the next item of level 0 clears the count, so "z" comes again. In the row
// with two lists, list 2 starts at 3 once, list 1 goes on with 4 and list 2 with 5, because both
// count in one definition.
test.each<[string, [numId: number, level: number][], (string | null)[]]>([
  [
    "deeper levels begin again under each higher item",
    [
      [1, 0],
      [1, 1],
      [1, 1],
      [1, 0],
      [1, 1],
    ],
    ["1.", "1.z.", "1.a.", "2.", "2.z."],
  ],
  [
    "an item that is missing above counts as if it were there",
    [
      [1, 1],
      [1, 0],
    ],
    ["1.z.", "2."],
  ],
  ["only the first of two equal placeholders is filled", [[1, 2]], ["1-%1-I)"]],
  [
    "lists of one definition count on, and one with a start of its own begins there once",
    [
      [1, 0],
      [2, 0],
      [1, 0],
      [2, 0],
      [2, 1],
    ],
    ["1.", "3.", "4.", "5.", "(1)"],
  ],
  [
    "a linked style lends its levels, and its bullets count too",
    [
      [3, 0],
      [3, 1],
      [3, 1],
      [3, 0],
      [3, 1],
    ],
    ["•", "1", "2", "•", "1"],
  ],
  [
    "chapters can count on from part to part, and sections show all numbers as digits",
    [
      [6, 0],
      [6, 1],
      [6, 2],
      [6, 0],
      [6, 1],
      [6, 2],
    ],
    ["Part I", "Chapter 1", "1.1.1", "Part II", "Chapter 2", "2.2.1"],
  ],
  [
    "no list, no marker",
    [
      [0, 0],
      [1, 9],
      [4, 0],
      [5, 0],
    ],
    [null, null, null, null],
  ],
])("%s", (_what, items, markers) => {
  // nextListMarker changes the counters it is given, so each row needs new ones; shared counters
  // would let one row's numbers run on into the next.
  const counters = createListCounters();
  expect(
    items.map(([numId, level]) => nextListMarker({ numId, level }, numbering, counters)),
  ).toEqual(markers);
});

// 112 takes "th" although it ends in 2, because its tens digit is 1, while 1023 takes "rd". A
// format without a case of its own, such as thaiCounting, falls back to digits.
test.each([
  [14, "upperRoman", "XIV"],
  [1949, "lowerRoman", "mcmxlix"],
  [27, "upperLetter", "A"],
  [7, "decimalZero", "07"],
  [112, "ordinal", "112th"],
  [1023, "ordinal", "1023rd"],
  [21, "cardinalText", "Twenty-one"],
  [30, "ordinalText", "Thirtieth"],
  [1112, "ordinalText", "One thousand one hundred twelfth"],
  [7, "none", ""],
  [7, "thaiCounting", "7"],
])("%d as %s is %s", (value, numFmt, text) => expect(formatNumber(value, numFmt)).toBe(text));

// The table of bullets is asked for the first character only, so "->" becomes "-". What it lacks
// stays whole if it is printable, as "★ " does with its space; blanks, control characters and
// private-use codes become "•".
test.each([
  ["\uf0b7", "•"],
  ["o", "○"],
  ["\u00d8", "\u00d8"],
  ["->", "-"],
  [" ", "•"],
  ["\uf0d8", "•"],
  ["\u0007", "•"],
  ["★ ", "★ "],
])("the bullet %j is shown as %s", (stored, shown) =>
  expect(convertBulletToUnicode(stored)).toBe(shown),
);

test("a level keeps its indents, tab stops and the look of its marker", () => {
  const { definitions } = parseNumbering(`<w:numbering><w:abstractNum w:abstractNumId="5">
    <w:multiLevelType w:val="multilevel"/>
    <w:lvl w:ilvl="0">
      <w:pPr><w:ind w:left="720" w:hanging="360" w:firstLine="720"/><w:jc w:val="both"/>
        <w:tabs><w:tab w:val="start" w:pos="9" w:leader="wave"/></w:tabs></w:pPr>
      <w:rPr><w:color w:val="FF0000" w:themeColor="accent1"/><w:rFonts w:ascii="Symbol"/><w:u/></w:rPr>
      <w:suff w:val="space"/><w:isLgl w:val="0"/>
    </w:lvl></w:abstractNum><w:num w:numId="1"/></w:numbering>`);
  // A hanging indent wins over a first-line one and is kept as a negative number, here -360. The
  // theme colour displaces the RGB value, the unknown leader "wave" is dropped, a missing format
  // becomes "decimal", and the w:num that names no definition leaves nums empty.
  expect(definitions).toEqual({
    abstractNums: [
      {
        abstractNumId: 5,
        multiLevelType: "multilevel",
        levels: [
          {
            ilvl: 0,
            numFmt: "decimal",
            lvlText: "",
            suffix: "space",
            isLgl: false,
            pPr: {
              indentLeft: 720,
              indentFirstLine: -360,
              hangingIndent: true,
              tabs: [{ position: 9, alignment: "left" }],
            },
            rPr: { color: { themeColor: "accent1" }, fontFamily: { ascii: "Symbol" } },
          },
        ],
      },
    ],
    nums: [],
  });
});
