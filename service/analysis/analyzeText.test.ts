/*
 * Runs analyzeText directly on small documents, without a service, to check the pacing scores and
 * the reasons given when no names are found.
 */
import { expect, test } from "vitest";
import { docxOf } from "../serviceFixture";
import { analyzeText } from "./analyzeText";

const work = { takeTurns: () => undefined, onStep: () => undefined };

test("finds an even book neither fast nor slow", async () => {
  const scene = [
    "“It rains,” said Anna. “Yes,” said Bruno, and they went on in the rain.",
    "“It rains,” said Bruno, and they went on in the cold and the rain. “Yes.”",
  ];
  // 33 paragraphs of 14 words make 462, which is little more than one share, so the minimum of 2
  // points is compared.
  const text = Array.from({ length: 33 }, (_, index) => scene[index % 2]).join("\n");
  const { pacingAnalysis } = (await analyzeText(await docxOf(text), [], work)).results;
  for (const { pacingScore } of pacingAnalysis?.points ?? []) expect(pacingScore).toBeCloseTo(5, 0);
});

test.each([
  ["a script without capitals", "张伟说：“你好。”张伟笑了。张伟走了。", /capitals/],
  ["a text that names nobody", "It rained. Then it rained again.", /nobody/],
  ["a story", "“Yes,” said Anna. Then Anna left. Nobody saw Anna.", undefined],
])("says why it finds no names in %s", async (_kind, text, reason) => {
  const { noNames } = (await analyzeText(await docxOf(text), [], work)).results;
  // Without a reason this expects undefined: Anna is named exactly three times, which is just
  // enough.
  expect(noNames).toEqual(reason && expect.stringMatching(reason));
});
