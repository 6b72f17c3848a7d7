/*
 * Pins the edge cases behind the pickers: stepping font sizes, comparing colours, naming fonts,
 * listing styles and labelling zooms. The helpers are called directly with plain values, so
 * nothing is rendered and the tests share no state. Sizes, fonts and zooms run against the default
 * lists, so a change to those lists can move the expected results.
 */
import { expect, test } from "vitest";
import type { Style } from "../../../model/styleDefinitions";
import { isLightColor, isSelectedCell, mapHexToHighlightName, resolveCurrentColor } from "./colors";
import { DEFAULT_SIZES, getNextSize, getPrevSize } from "./fontSizes";
import { DEFAULT_FONTS, displayFontName, firstFontFamily } from "./fonts";
import { getStylePreviewCSS, listStyleOptions } from "./styles";
import { DEFAULT_ZOOM_LEVELS, labelZoom } from "./zoomLevels";

// 10.5 lies between two entries, 72 is the last entry, and 400 is the maximum, where a step up
// changes nothing.
test.each([
  [1, 1, 8],
  [8, 7, 9],
  [10.5, 10, 11],
  [72, 48, 73],
  [100, 72, 101],
  [400, 72, 400],
])("from %s points one steps down to %s and up to %s", (size, smaller, larger) => {
  expect(getPrevSize(size, DEFAULT_SIZES, 1)).toBe(smaller);
  expect(getNextSize(size, DEFAULT_SIZES, 400)).toBe(larger);
});

test("colours are compared by how they look, not by how they are written", () => {
  // The weighted brightness must exceed 230: E7E6E6 comes to 230.299, E6E6E6 to exactly 230 and
  // FFFF00 to 225.93. "FFF" is not six digits, so it counts as not light.
  expect(["#FFFFFF", "E7E6E6", "E6E6E6", "FFFF00", "FFF"].map(isLightColor)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  expect(isSelectedCell("#ff0000", "FF0000")).toBe(true);
  expect(isSelectedCell({ themeColor: "accent1" }, "4472C4")).toBe(true);
  expect(isSelectedCell(undefined, "000000")).toBe(false);
  expect(["#ffff00", "008080", "008B8B", "none"].map(mapHexToHighlightName)).toEqual([
    "yellow",
    "darkCyan",
    null,
    null,
  ]);
  expect(
    ["yellow", "none", "123456", ""].map((value) => resolveCurrentColor(value, "highlight")),
  ).toEqual(["#FFFF00", "transparent", "#123456", "transparent"]);
});

test.each([
  ["times new roman", "Times New Roman"],
  ['"Times New Roman", Times, serif', "Times New Roman"],
  ["Book Antiqua", "Book Antiqua"],
])("the font %s is shown as %s", (value, shown) => {
  expect(displayFontName(value, DEFAULT_FONTS)).toBe(shown);
  expect(firstFontFamily(value).toLowerCase()).toBe(shown.toLowerCase());
});

test("the styles of a document are offered by their rank, looking as they do", () => {
  const paragraph = (styleId: string, style: Partial<Style> = {}): Style => ({
    type: "paragraph",
    styleId,
    ...style,
  });
  // Emphasis drops out as a character style and "constructor" as semi-hidden without `qFormat`,
  // while the hidden Subtitle stays because it has `qFormat`. Quote brings no `uiPriority`, so it
  // ranks 99 and comes last.
  const options = listStyleOptions([
    paragraph("Quote", { rPr: { fontSize: 60 } }),
    paragraph("constructor", { semiHidden: true }),
    paragraph("Heading1", { uiPriority: 9, rPr: { bold: false, color: { themeColor: "dk2" } } }),
    { type: "character", styleId: "Emphasis", qFormat: true },
    paragraph("Subtitle", { uiPriority: 1, hidden: true, qFormat: true }),
  ]);
  // Quote's 60 half-points are 30 points, cut to 20. Heading1 has no `rgb`, so the heading colour
  // steps in. Its `bold: false` wins over the bold default, and `toEqual` ignores the undefined
  // `fontWeight`.
  expect(options.map((style) => [style.name, getStylePreviewCSS(style)])).toEqual([
    ["Subtitle", { fontSize: 18, lineHeight: 1.3, color: "#666666" }],
    ["Heading1", { fontSize: 24, lineHeight: 1.3, color: "#4a6c8c" }],
    ["Quote", { fontSize: 20, lineHeight: 1.3 }],
  ]);
  expect(
    listStyleOptions([])
      .map(({ name }) => name)
      .slice(0, 2),
  ).toEqual(["Normal text", "Title"]);
});

test("a zoom that is nearly one of the levels has its name", () => {
  const zooms = [0.7499, 0.9, 1.0004, 1.25].map((zoom) => labelZoom(zoom, DEFAULT_ZOOM_LEVELS));
  expect(zooms).toEqual(["75%", "90%", "100%", "125%"]);
});
