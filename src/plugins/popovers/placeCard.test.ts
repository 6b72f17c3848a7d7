/*
 * Checks `placeCard` on plain numbers, with a window size passed in place of the real one.
 */
import { expect, test } from "vitest";
import { placeCard } from "./placeCard";

// The low word, for one, leaves 600 − 16 − 528 = 56 below, too little for 200, so the card's top
// is 500 − 8 − 200 = 292.
test.each([
  ["below the word", { left: 100, top: 50, bottom: 70 }, { left: 100, top: 78, maxHeight: 506 }],
  [
    "above a low word",
    { left: 100, top: 500, bottom: 520 },
    { left: 100, top: 292, maxHeight: 476 },
  ],
  [
    "inside the right edge",
    { left: 700, top: 50, bottom: 70 },
    { left: 484, top: 78, maxHeight: 506 },
  ],
  [
    "where most of it fits",
    { left: 0, top: 150, bottom: 420 },
    { left: 16, top: 428, maxHeight: 156 },
  ],
])("the card stands %s", (_where, word, place) => {
  const windowSize = { width: 800, height: 600 };
  expect(placeCard(word, { width: 300, height: 200 }, windowSize)).toEqual(place);
});

test("in a narrow window the left margin counts", () => {
  const word = { left: 100, top: 50, bottom: 70 };
  // 250 − 300 − 16 is −66, so the margin wins.
  expect(placeCard(word, { width: 300, height: 200 }, { width: 250, height: 600 }).left).toBe(16);
});
