/*
 * Checks page sizes and margins worked out from a section's twips, 15 to the pixel.
 */
import { expect, test } from "vitest";
import { getMargins, getPageSize } from "./pageGeometry";

test("a section's lengths become whole pixels, and missing ones the usual", () => {
  expect(getPageSize()).toEqual({ w: 816, h: 1056 });
  expect(getPageSize({ pageWidth: 11906, pageHeight: 16838 })).toEqual({ w: 794, h: 1123 });
  expect(getPageSize({ pageWidth: 1, pageHeight: 1 })).toEqual({ w: 96, h: 96 });
  // The gutter joins the left margin, 0 + 360 / 15 = 24, and the top loses its sign.
  expect(
    getMargins({
      marginTop: -720,
      marginLeft: 0,
      marginRight: 1701,
      headerDistance: 709,
      gutter: 360,
    }),
  ).toEqual({ top: 48, right: 113, bottom: 96, left: 24, header: 47, footer: 48 });
});
