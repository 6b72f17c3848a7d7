/*
 * Checks on a tiny story that findRepeatedPhrases reports one phrase for a repeated gesture.
 */
import { expect, test } from "vitest";
import { findRepeatedPhrases } from "./repeatedPhrases";

test("finds the phrases around a name that a book repeats, once each", async () => {
  const sentences = [
    "The captain shook his head slowly, and old Mr. Pell shook his head.",
    "Later old Pell shook his head slowly, or so it seemed.",
    "Nobody came. At dawn Pell shook his head slowly.",
    "He shook his head slowly. Then Pell shook his head at the boat.",
  ];
  const paragraphs = sentences.map((text) => ({
    text,
    isHeading: false,
    top: 0,
    bottom: 0,
  }));
  // "Pell shook his head slowly" occurs twice, below the least count of 3. "Pell shook his" occurs
  // 4 times but is dropped as alike.
  expect(await findRepeatedPhrases(paragraphs, ["Mr. Pell", "Pell"], () => undefined)).toEqual([
    { phrase: "Pell shook his head", count: 4, context: sentences[0] },
  ]);
});
