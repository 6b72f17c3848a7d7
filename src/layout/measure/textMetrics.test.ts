/*
 * Checks the arithmetic of the text metrics on a stubbed canvas, where the expected widths come to
 * 10 pixels per UTF-16 unit.
 */
import { beforeAll, expect, test } from "vitest";
import { stubCanvas } from "./stubCanvas";
import {
  buildFontString,
  findCharacterAtX,
  getFontMetrics,
  measureRun,
  measureTextWidth,
} from "./textMetrics";

beforeAll(stubCanvas);

test("letter spacing stands between characters, and a surrogate pair is one", () => {
  const style = { letterSpacing: 1 };
  expect(measureTextWidth("abc", style)).toBe(32);
  // The pair is 20 wide plus 1 of spacing, its second half 0, and the last character gets no
  // spacing: 11 + 21 + 0 + 10 = 42.
  expect(measureRun("a\u{1f600}c", style)).toEqual({ width: 42, charWidths: [11, 21, 0, 10] });
});

test("a style without a font is 10 points of Calibri", () => {
  expect(buildFontString({ bold: true, italic: true, fontSize: 12 })).toMatch(
    /^italic bold 16px Calibri, /,
  );
  const { ascent, descent, singleLineRatio } = getFontMetrics({});
  expect([ascent, descent, singleLineRatio]).toEqual([
    ((10 * 96) / 72) * 0.8,
    ((10 * 96) / 72) * 0.2,
    1.2207,
  ]);
});

// The middle of a character still belongs to its left edge.
test.each([
  ["left of the text", -3, 0],
  ["on the left half of a character", 5, 0],
  ["on its right half", 6, 1],
  ["behind the text", 25, 2],
])("a place %s", (_where, x, index) => expect(findCharacterAtX(x, [10, 10])).toBe(index));
