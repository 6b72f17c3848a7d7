/*
 * Runs placeBlocks over the six characters "a-b-c-" with lists of letters as blocks, and joins
 * what it returns to compare it with the text that a save should leave.
 */
import { expect, test } from "vitest";
import type { SourceNode } from "../../model/source";
import { placeBlocks } from "./placeBlocks";

// Of the file "a-b-c-" the letters are replaced; what stands between them stays.
const places = new Map<string, SourceNode>([
  ["a", { type: "paragraph", start: 0, end: 1 }],
  ["b", { type: "paragraph", start: 2, end: 3 }],
  ["c", { type: "paragraph", start: 4, end: 5 }],
]);
const content = [...places.values()];
const body = {
  type: "wrapper",
  start: 0,
  contentStart: 0,
  contentEnd: 6,
  end: 6,
  content,
} as const;

test.each([
  ["in their order", "a b c", "a-b-c-"],
  ["with a new one among them", "a x b c", "ax-b-c-"],
  ["without one of them", "a c", "a--c-"],
  ["with one moved to the front", "c a b", "ca-b--"],
  ["with one copied before the others", "b a b c", "ba-b-c-"],
  ["with two copied behind the others", "a b c a b", "a-b-cab-"],
])("blocks %s are each written once", (_how, blocks, written) => {
  // placeBlocks finds a place by object identity, so these must be the very objects in `content`;
  // "x" has none and follows the block before it.
  const placed = blocks.split(" ").map((text) => ({ xml: text, place: places.get(text) }));
  expect(placeBlocks("a-b-c-", body, placed).join("")).toBe(written);
});
