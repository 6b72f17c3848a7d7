/*
 * Runs single sentences through `countMentions` and compares ids, counts and their order.
 */
import { expect, test } from "vitest";
import { countMentions } from "./countMentions";

/**
 * "anna" also begins "anna maria", which must win where both fit.
 */
const NAMES = new Map([
  ["anna", "a"],
  ["anna maria", "am"],
  ["will", "w"],
  ["o'neill", "o"],
]);

test.each([
  [
    "Bo and Anna, Will, Anna",
    [
      ["a", 2],
      ["w", 1],
    ],
  ],
  [
    "Anna Maria will ask Will",
    [
      ["am", 1],
      ["w", 1],
    ],
  ],
  [
    "O’Neill met ANNA",
    [
      ["o", 1],
      ["a", 1],
    ],
  ],
  ["Annabel, nobody else", undefined],
])("%s", (text, counts) => {
  // Spreading the map makes the order of first mention count too.
  const found = countMentions([text], NAMES).get(0);
  expect(found && [...found]).toEqual(counts);
});
