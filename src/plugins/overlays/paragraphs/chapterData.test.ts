/*
 * Checks which chapter record the paragraphs of a small document are given. Both tables build a
 * document with stateOf, extract its paragraphs, map the records onto them and compare the chapter
 * numbers in document order. The first covers division by words, the second matching by headings.
 */
import { expect, test } from "vitest";
import { p, row, stateOf } from "../../../editor/schema/testDocs";
import { mapChapterDataToParagraphs } from "./chapterData";
import { extractParagraphs } from "./paragraphExtents";

const words = (count: number) => " word".repeat(count);

// In the first row the paragraphs end at 4, 8 and 10 words: floor(4 * 2 / 10) is index 0, floor(8
// * 2 / 10) is 1, and the last comes to 2, which is capped at 1.
test.each([
  ["chapters are equal shares of the words", [words(4), words(4), words(2)], 2, [1, 2, 2]],
  ["what ends exactly with a share is in the next", [words(29), words(71)], 100, [30, 100]],
  ["empty paragraphs and tables count", ["", row(words(1), ""), words(9)], 2, [1, 1, 1, 2]],
  ["a text without words is the first chapter", ["", ""], 2, [1, 1]],
  ["without chapters there is nothing", [words(1)], 0, []],
])("%s", (_rule, blocks, count, expected) => {
  const paragraphs = extractParagraphs(stateOf(...blocks).doc);
  const chapters = Array.from({ length: count }, (_, index) => ({ number: index + 1, title: "" }));
  const placed = mapChapterDataToParagraphs(paragraphs, chapters);
  expect(placed.map((chapter) => chapter?.number)).toEqual(expected);
});

// Rain is added where no title was removed, so it gets no record; Midday replaces Noon one for one
// and keeps record 2.
test.each([
  [
    "however long the book is by now",
    ["# Dawn", words(9), words(900), "# Noon", words(5)],
    "11122",
  ],
  [
    "under a title that is new",
    ["# Dawn", words(2), "# Midday", words(5), "# Dusk", "x"],
    "112233",
  ],
  ["but one that is new has none", ["# Dawn", "x", "# Rain", "x", "# Noon", "x"], "11--22"],
  ["and one that is gone takes nothing with it", ["# Noon", "x", "# Dusk", "x"], "2233"],
  [
    "where a part's title belongs to the next one",
    ["# Part One", "# Dawn", "x", "# Noon", "x"],
    "11122",
  ],
  ["and no headings are left, they are shares", ["x", "x", "x"], "233"],
])("chapters are held by their titles, %s", (_rule, blocks, expected) => {
  const heading = (text: string) => p({ styleId: "Heading1" }, text.slice(2));
  const { doc } = stateOf(...blocks.map((text) => (text.startsWith("# ") ? heading(text) : text)));
  // A record matches a heading by the end of its title, so the digit in front does no harm and
  // serves as the expected number.
  const chapters = ["1 Dawn", "2 Noon", "3 Dusk"].map((title) => ({ title, number: title[0] }));
  const placed = mapChapterDataToParagraphs(extractParagraphs(doc), chapters);
  expect(placed.map((chapter) => chapter?.number ?? "-").join("")).toBe(expected);
});
