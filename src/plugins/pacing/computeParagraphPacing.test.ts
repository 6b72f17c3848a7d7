/*
 * Feeds unordered and partly repeated chapter points to `normalizePacingData` and checks the list
 * it returns.
 */
import { expect, test } from "vitest";
import { normalizePacingData } from "./computeParagraphPacing";

test("every chapter has a pace: the last one given, or that of the chapter before", () => {
  // Chapter 1 comes twice and 30 wins; 3 and 4 are missing and take 20.
  const given = [
    [5, 90],
    [1, 10],
    [2, 20],
    [1, 30],
  ].map(([chapter = 0, pacing = 0]) => ({ chapter, pacing }));
  const paces = normalizePacingData(given).map(({ chapter, pacing }) => `${chapter}: ${pacing}`);
  expect(paces).toEqual(["1: 30", "2: 20", "3: 20", "4: 20", "5: 90"]);
});
