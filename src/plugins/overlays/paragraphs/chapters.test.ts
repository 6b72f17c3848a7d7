import { expect, test } from "vitest";
import { row, stateOf } from "../../../editor/schema/testDocs";
import { extractParagraphs, mapChapterDataToParagraphs } from "./paragraphExtents";

const words = (count: number) => " word".repeat(count);

test.each([
  ["chapters are equal shares of the words", [words(4), words(4), words(2)], 2, [1, 2, 2]],
  ["what ends exactly with a share is in the next", [words(29), words(71)], 100, [30, 100]],
  ["empty paragraphs and tables count", ["", row(words(1), ""), words(9)], 2, [1, 1, 1, 2]],
  ["a text without words is the first chapter", ["", ""], 2, [1, 1]],
  ["without chapters there is nothing", [words(1)], 0, []],
])("%s", (_rule, blocks, count, expected) => {
  const paragraphs = extractParagraphs(stateOf(...blocks).doc);
  const chapters = Array.from({ length: count }, (_, index) => index + 1);
  expect(mapChapterDataToParagraphs(paragraphs, chapters)).toEqual(expected);
});
