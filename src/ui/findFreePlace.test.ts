/*
 * Checks where a window of 300 by 100 at (500, 100) is put, given the boxes that are already
 * there.
 */
import { expect, test } from "vitest";
import { findFreePlace } from "./findFreePlace";

const area = { width: 1000, height: 600 };
const window = { left: 500, top: 100, width: 300, height: 100 };

// The gap of 8 px is part of the results: 700 - 8 - 300 = 392 before the panel, 50 + 80 + 8 = 138
// below the card.
test.each([
  ["where nothing else is", [], [500, 100]],
  ["before a panel at the right", [{ left: 700, top: 0, width: 300, height: 600 }], [392, 100]],
  ["below a card", [{ left: 600, top: 50, width: 200, height: 80 }], [500, 138]],
  [
    "beside a window, away from the panel",
    [
      { left: 500, top: 100, width: 300, height: 500 },
      { left: 800, top: 0, width: 200, height: 600 },
    ],
    [192, 100],
  ],
  ["where it was, if all is full", [{ left: 0, top: 0, ...area }], [500, 100]],
])("a window opens %s", (_where, taken, expected) => {
  const { left, top } = findFreePlace(window, taken, area);
  expect([left, top]).toEqual(expected);
});
