/*
 * Compares one paragraph with variants of it, to show that comment markers and the cutting of runs
 * don't count, while letters and look do. In the first case " ri" and "ngs" are joined to " rings"
 * before comparing.
 */
import { expect, test } from "vitest";
import type { ParagraphContent } from "../../../model/paragraph";
import { documentOf, para, run } from "../../state/convert/testModel";
import { hasSameWords } from "./hasSameWords";

const bold = { bold: true };
const start: ParagraphContent = { type: "commentRangeStart", id: 1 };
const end: ParagraphContent = { type: "commentRangeEnd", id: 1 };

test.each([
  ["a comment", [run("the "), start, run("bell", bold), end, run(" ri"), run("ngs")], true],
  ["another word", [run("the "), run("ball", bold), run(" rings")], false],
  ["another look", [run("the bell rings")], false],
])("%s makes other words or not", (_what, content, isSame) => {
  const before = documentOf([para(run("the "), run("bell", bold), run(" rings"))]);
  expect(hasSameWords(before, documentOf([para(...content)]))).toBe(isSame);
});
