/*
 * Checks that `colorCharacters` keeps hues apart and does not change a colour once given, using
 * ids whose own hues lie close together.
 */
import { expect, test } from "vitest";
import { colorCharacters, stringToColor } from "./characterColor";

const colorsOf = (ids: readonly string[]) => [
  ...colorCharacters(new Map(ids.map((id) => [`name of ${id}`, id]))).values(),
];

test("characters with much the same id have colours that can be told from each other", () => {
  // These ids differ in the last digit only, so their own hues are neighbours. Halving the widest
  // gap spreads all eight 45 degrees apart.
  const hues = colorsOf(Array.from({ length: 8 }, (_, index) => `id ${index}`)).map((color) =>
    Number.parseInt(color.slice("hsl(".length), 10),
  );
  const sorted = hues.toSorted((one, other) => one - other);
  // Hues form a circle: the last is measured to the first, one turn further on.
  const distances = sorted.map((hue, index) => (sorted[index + 1] ?? sorted[0]! + 360) - hue);
  expect(Math.min(...distances)).toBeGreaterThanOrEqual(40);
});

test("a character keeps the colour of its id, whoever joins the others", () => {
  const ids = ["zoe", "id 1", "id 2", "adam", "bell"];
  const colors = colorsOf(ids);
  // Each id is coloured once as the last of a shorter list and must get the same colour in the
  // full one.
  expect(ids.map((_, index) => colorsOf(ids.slice(0, index + 1)).at(-1))).toEqual(colors);
  expect(ids.filter((id, index) => colors[index] !== stringToColor(id))).toEqual(["id 2"]);
});
