/*
 * Gives placePieces letters in several orders and compares the joined result with the text
 * expected of "a-b-c-".
 */
import { expect, test } from "vitest";
import { placePieces } from "./placePieces";

// Of the file "a-b-c-" the letters are replaced; what stands between them stays.
const places = new Map([
  ["a", { start: 0, end: 1 }],
  ["b", { start: 2, end: 3 }],
  ["c", { start: 4, end: 5 }],
]);

// A dash stays where it was when its letter moves: with "c a b" the c goes first, and its old dash
// ends the text behind that of b.
test.each([
  ["in their order", "a b c", "a-b-c-"],
  ["with a new one among them", "a x b c", "ax-b-c-"],
  ["without one of them", "a c", "a--c-"],
  ["with one moved to the front", "c a b", "ca-b--"],
  ["with one copied before the others", "b a b c", "ba-b-c-"],
  ["with two copied behind the others", "a b c a b", "a-b-cab-"],
])("pieces %s are each written once", (_how, pieces, written) => {
  const span = { start: 0, end: 6, replaced: [...places.values()] };
  const placed = pieces.split(" ").map((text) => ({ text, place: places.get(text) }));
  expect(placePieces("a-b-c-", span, placed).join("")).toBe(written);
});
