/*
 * Runs the scale search against made-up engines, simple functions from scales to a page count.
 * search() records each layout asked for, so the tests can check the order and number of trials as
 * well as the result.
 */
import { expect, test } from "vitest";
import { type CalibrationScales, findCalibrationScales } from "./findCalibrationScales";

/** Searches the scales for an engine that fills `fill(scales)` pages; `trials` are all it laid out. */
async function search(target: number, fill: (scales: CalibrationScales) => number) {
  const trials: string[] = [];
  const best = await findCalibrationScales(async (scales) => {
    trials.push(`${scales.widthScale} ${scales.verticalScale}`);
    return fill(scales) - target;
  });
  return { best, trials };
}

test("ends with the first scales that fit", async () => {
  const { best, trials } = await search(12, ({ widthScale }) => (widthScale === 1 ? 12 : 13));
  expect(best).toEqual({ widthScale: 1, verticalScale: 1 });
  expect(trials).toEqual(["0.8 0.8", "0.9 0.9", "1 1"]);
});

// Scales of 0.8 and 0.9 give 308 and 389 pages, so a target of 333 is met only by the finer lists.
test("finds the page count of a long book among steps of several pages", async () => {
  const fill = ({ widthScale, verticalScale }: CalibrationScales) =>
    Math.ceil(480 * widthScale * verticalScale);
  for (const target of [333, 601, 1207]) {
    expect(fill((await search(target, fill)).best)).toBe(target);
  }
});

// Every layout is one page off, and an equal distance does not replace the best, so 0.8 stays the
// centre of all later lists. The closest one starts at 0.8 - 6 * 0.003125 = 0.78125, rounded to
// 0.7813.
test("takes the first of the nearest when nothing fits, and tries nothing twice", async () => {
  const { best, trials } = await search(10, ({ widthScale }) => (widthScale < 1 ? 11 : 9));
  expect(best).toEqual({ widthScale: 0.8, verticalScale: 0.8 });
  expect(new Set(trials).size).toBe(trials.length);
  expect(trials).toContain("0.65 0.68"); // width and height apart,
  expect(trials).toContain("0.8 0.95"); // the height alone,
  expect(trials).toContain("0.7813 0.8188"); // and then ever closer
});
