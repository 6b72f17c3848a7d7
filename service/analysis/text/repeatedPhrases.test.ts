import { expect, test } from "vitest";
import { findRepeatedPhrases } from "./repeatedPhrases";

test("finds the phrases that a book repeats, once each", async () => {
  const sentences = [
    "The captain shook his head slowly and said nothing.",
    "Later the old woman shook his head slowly, or so it seemed.",
    "Nobody came. At dawn he shook his head slowly.",
    "His head hurt. Slowly the boat turned.",
  ];
  const paragraphs = sentences.map((text) => ({
    text,
    isHeading: false,
    top: 0,
    bottom: 0,
  }));
  expect(await findRepeatedPhrases(paragraphs, () => undefined)).toEqual([
    {
      phrase: "shook his head slowly",
      count: 3,
      context: "The captain shook his head slowly and said nothing.",
    },
  ]);
});
