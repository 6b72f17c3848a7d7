import { expect, test } from "vitest";
import { colorCharacters } from "./characterColor";

test("characters with much the same id have colours that can be told from each other", () => {
  const names = new Map(Array.from({ length: 8 }, (_, index) => [`name ${index}`, `id ${index}`]));
  const hues = [...colorCharacters(names).values()].map((color) =>
    Number.parseInt(color.slice("hsl(".length), 10),
  );
  const sorted = hues.toSorted((one, other) => one - other);
  const distances = sorted.map((hue, index) => (sorted[index + 1] ?? sorted[0]! + 360) - hue);
  expect(Math.min(...distances)).toBeGreaterThanOrEqual(40);
});
