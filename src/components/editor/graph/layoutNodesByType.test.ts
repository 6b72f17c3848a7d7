/*
 * Sends raw nodes through `readNodes` into the layout and looks at the places that come back by
 * id: that notes keep clear of each other, and that a lone note has a fixed place. The last cases
 * check the camera for given notes.
 */
import { expect, test } from "vitest";
import { computeFitTransform } from "./computeFitTransform";
import { layoutNodesByType } from "./layoutNodesByType";
import { NODE_TYPES } from "./nodeTypes";
import { NODE_HEIGHT, NODE_WIDTH } from "./noteSize";
import { readNodes } from "./readStory";

const layOut = (counts: number[]) => {
  const nodes = counts.flatMap((count, type) =>
    Array.from({ length: count }, (_, at) => ({
      id: `note ${type}/${at}`,
      type: NODE_TYPES[type],
    })),
  );
  return [...layoutNodesByType(readNodes(nodes), 900, 620).values()];
};

test.each([
  [[14, 7, 6, 4, 4]],
  [[1, 1, 1, 1, 1]],
  [[3, 0, 0, 0, 90]],
  [[0, 40, 0, 2, 1]],
  [[311, 107, 63, 57, 62]],
])("no notes overlap in groups of %j", (counts) => {
  const places = layOut(counts);
  const overlaps = places.filter((a, index) =>
    places
      .slice(index + 1)
      .some((b) => Math.abs(a.x - b.x) < NODE_WIDTH && Math.abs(a.y - b.y) < NODE_HEIGHT),
  );
  expect(places).toHaveLength(counts.reduce((sum, count) => sum + count));
  expect(overlaps).toEqual([]);
});

// The seed of "aaaaaaa" is above 2^31, so the signed shift leaves a remainder of -14 and y is (-14
// - 8) * 1.5 = -33.
test.each([
  ["abc", 10.5, -6],
  ["aaaaaaa", 12, -33],
])("%s always lies at the same place", (id, x, y) => {
  // A single grid sits at the top of the circle, at y = -0.32 * 1000 = -320; the rest is jitter.
  // For "abc" the seed is 96354, and 96354 % 17 = 15 gives x = (15 - 8) * 1.5 = 10.5.
  const place = layoutNodesByType(readNodes([{ id, type: "Item" }]), 1000, 1000).get(id)!;
  expect(place.x).toBeCloseTo(x);
  expect(place.y).toBeCloseTo(-320 + y);
});

test.each([
  ["one note", [{ x: 100, y: 50 }], { k: 0.92, x: 508, y: 354 }],
  [
    "notes that are too far apart",
    [{ x: -20000, y: 0 }, { x: 20000 }, { x: 20000, y: 0 }],
    { k: 0.14, x: 600, y: 400 },
  ],
  ["no notes", [], null],
])("the camera shows %s", (_what, notes, camera) => {
  expect(computeFitTransform(notes, 1200, 800)).toEqual(camera);
});
