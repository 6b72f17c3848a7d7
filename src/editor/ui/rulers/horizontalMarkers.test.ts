/*
 * Checks findDraggedValue against one fixed line, with pointer positions inside the bounds of the
 * markers and far beyond them.
 */
import { expect, test } from "vitest";
import { findDraggedValue } from "./horizontalMarkers";

// The text goes from 1440 to 10800; the paragraph begins at 2160.
const line = {
  pageWidth: 12240,
  marginLeft: 1080,
  gutter: 360,
  marginRight: 1440,
  indentLeft: 720,
  indentRight: 0,
};

// The first row also covers rounding: 1360.5 less the gutter of 360 is 1000.5, which becomes 1001.
test.each([
  ["leftMargin", 1360.5, 1001],
  ["leftMargin", -50, 0],
  ["leftMargin", 99999, 9720],
  ["rightMargin", 99999, 0],
  ["rightMargin", 0, 10080],
  ["firstLineIndent", 1800, -360],
  ["firstLineIndent", 0, -720],
  ["leftIndent", 0, 0],
  ["leftIndent", 99999, 8640],
  ["rightIndent", 10000, 800],
  ["rightIndent", 0, 7920],
] as const)("%s at %d is %d", (marker, at, value) => {
  expect(findDraggedValue(marker, at, line)).toBe(value);
});

// Here textRoom is 11160 - 1080 - 10500 = -420, below the lower bound of 0.
test("without room between its bounds, a marker takes the lower one", () => {
  expect(findDraggedValue("leftIndent", 5000, { ...line, marginRight: 10500 })).toBe(0);
});
