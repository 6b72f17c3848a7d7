import { expect, test } from "vitest";
import { getMargins, getPageSize } from "./pageGeometry";

test("a page has whole pixels, its text the lengths of print, and what is missing is as usual", () => {
  expect(getPageSize()).toEqual({ w: 816, h: 1056 });
  expect(getPageSize({ pageWidth: 1, pageHeight: 1 })).toEqual({ w: 96, h: 96 });
  const a4 = { pageWidth: 11906, pageHeight: 16838 };
  expect(getPageSize(a4)).toEqual({ w: 794, h: 1123 });
  const section = { ...a4, marginTop: -720, marginLeft: 0, headerDistance: 705, gutter: 360 };
  const { right, bottom, ...others } = getMargins({ ...section, marginRight: 1701 });
  expect(others).toEqual({ top: 48, left: 24, header: 47, footer: 48 });
  expect((794 - 24 - right) * 15).toBeCloseTo(11906 - 360 - 1701);
  expect((1123 - 48 - bottom) * 15).toBeCloseTo(16838 - 720 - 1440);
});
