/*
 * Checks how paragraphs are shared out among chapters that are given either as a mere count or as
 * a list of word counts. A row builds a document, extracts its paragraphs and compares the chapter
 * numbers in document order.
 */
import { expect, test } from "vitest";
import { row, stateOf } from "../../../editor/schema/testDocs";
import { extractParagraphs, mapChapterDataToParagraphs } from "./paragraphExtents";

const words = (count: number) => " word".repeat(count);

// In the last row the paragraphs end at 2, 20 and 26 words, twice the 13 of the given lengths, so
// chapter 1 is expected to reach to 20.
test.each([
  ["chapters are equal shares of the words", [words(4), words(4), words(2)], 2, [1, 2, 2]],
  ["what ends exactly with a share is in the next", [words(29), words(71)], 100, [30, 100]],
  ["empty paragraphs and tables count", ["", row(words(1), ""), words(9)], 2, [1, 1, 1, 2]],
  ["a text without words is the first chapter", ["", ""], 2, [1, 1]],
  ["without chapters there is nothing", [words(1)], 0, []],
  [
    "chapters of known length begin where they do",
    [words(2), words(8), "", words(3)],
    [10, 3],
    [1, 1, 1, 2],
  ],
  ["and keep their places in a longer book", [words(2), words(18), words(6)], [10, 3], [1, 1, 2]],
])("%s", (_rule, blocks, counts, expected) => {
  const paragraphs = extractParagraphs(stateOf(...blocks).doc);
  // Without fill the array would have only holes, which map skips, and no chapter would be made.
  const wordCounts =
    typeof counts === "number" ? new Array<undefined>(counts).fill(undefined) : counts;
  const chapters = wordCounts.map((wordCount, index) => ({ number: index + 1, wordCount }));
  const placed = mapChapterDataToParagraphs(paragraphs, chapters);
  expect(placed.map(({ number }) => number)).toEqual(expected);
});
