/*
 * Checks the length conversions with worked numbers, several of them at the edge where rounding
 * tips over.
 */
import { expect, test } from "vitest";
import {
  eighthsToPixels,
  emuToPixels,
  formatPx,
  halfPointsToPixels,
  pixelsToEmu,
  pixelsToTwips,
  roundPixels,
  twipsToPixels,
} from "./units";

// 4762 EMU come to 4762 × 96 / 914400 = 0.49995 pixels and round to 0; 4763 come to 0.50005 and
// round to 1.
test.each([
  ["twips", twipsToPixels(1440), 96],
  ["twips that do not divide", twipsToPixels(100), 6.666666666666667],
  ["pixels to twips", pixelsToTwips(0.1), 1.5],
  ["half-points", halfPointsToPixels(24), 16],
  ["eighths of a point", eighthsToPixels(6), 1],
  ["EMU just below half a pixel", emuToPixels(4762), 0],
  ["EMU just above half a pixel", emuToPixels(4763), 1],
  ["no EMU", emuToPixels(undefined), 0],
  ["half a pixel to EMU", pixelsToEmu(0.5), 4763],
  ["a negative half", roundPixels(-2.5, 0), -2],
])("converts %s", (_what, actual, expected) => expect(actual).toBe(expected));

test.each([
  [3, "3px"],
  [twipsToPixels(100), "6.67px"],
  [-0.004, "0px"],
])("writes %d as %s", (pixels, text) => expect(formatPx(pixels)).toBe(text));
