import { expect, test } from "vitest";
import { docxOf } from "../serviceFixture";
import { analyzeText } from "./analyzeText";

test.each([
  ["a script without capitals", "张伟说：“你好。”张伟笑了。张伟走了。", /capitals/],
  ["a text that names nobody", "It rained. Then it rained again.", /nobody/],
  ["a story", "“Yes,” said Anna. Then Anna left. Nobody saw Anna.", undefined],
])("says why it finds no names in %s", async (_kind, text, reason) => {
  const work = { takeTurns: () => undefined, onStep: () => undefined };
  const { noNames } = (await analyzeText(await docxOf(text), [], work)).results;
  expect(noNames).toEqual(reason && expect.stringMatching(reason));
});
