/*
 * Tests how colours of text, highlights and themes become CSS colours. The expected values tie the
 * parts together: the arithmetic must survive a round trip, and the tints offered by the picker
 * must come out of `resolveColor` unchanged.
 */
import { expect, test } from "vitest";
import { hexToRgb, hslToRgb, rgbToHsl } from "./colorArithmetic";
import { resolveColor, resolveHighlightColor, resolveHighlightToCss } from "./colors";
import type { ColorValue } from "./formatting";
import { parseTheme } from "./read/parseTheme";
import { generateThemeTintShadeMatrix } from "./themeColorMatrix";

// A tint byte tells how much of the colour stays: "BF" is 191/255, about 0.75, so black goes a
// quarter of the way to white and becomes 404040. Where tint and shade are both given, the tint
// wins, and an unreadable byte changes nothing.
test.each<[string, ColorValue | undefined, string]>([
  ["none", undefined, "#000000"],
  ["a plain one", { rgb: "ff0000" }, "#FF0000"],
  ["an automatic one beside a theme colour", { auto: true, themeColor: "accent1" }, "#000000"],
  ["a theme colour under another name", { themeColor: "Text2" }, "#44546A"],
  ["the theme's, not the copy beside it", { rgb: "ABCDEF", themeColor: "accent1" }, "#4472C4"],
  ["the copy when the theme has none", { rgb: "ff0000", themeColor: "constructor" }, "#FF0000"],
  ["a tint of black, as quotations have it", { themeColor: "text1", themeTint: "BF" }, "#404040"],
  ["a strong tint", { themeColor: "accent1", themeTint: "33", themeShade: "BF" }, "#DAE3F3"],
  ["a tint that keeps all", { themeColor: "accent1", themeTint: "FF" }, "#4472C4"],
  ["a shade", { themeColor: "accent1", themeShade: "BF" }, "#2F5496"],
  ["an unreadable shade", { themeColor: "accent1", themeShade: "zz" }, "#4472C4"],
])("the colour of %s", (_what, color, css) => expect(resolveColor(color)).toBe(css));

test("a highlight is a name or, in the editor, a colour of its own", () => {
  // Every plain object inherits `constructor`, so a careless lookup in a table of names would find
  // it.
  const highlights = ["yellow", "darkGray", "none", "", "FF00AA", "#123456", "constructor"];
  expect(highlights.map(resolveHighlightToCss)).toEqual([
    "#FFFF00",
    "#A9A9A9",
    "transparent",
    "transparent",
    "#FF00AA",
    "#123456",
    "#constructor",
  ]);
  // This one knows names only and gives an empty string for the rest.
  expect(highlights.map(resolveHighlightColor)).toEqual(["#FFFF00", "#A9A9A9", "", "", "", "", ""]);
});

test("colours survive the way through hue, saturation and lightness", () => {
  // A5A5A5 has no hue, and FF00FF takes the branch that adds 6: its hue is (5 / 6) * 360 = 300.
  for (const hex of ["4472C4", "ED7D31", "A5A5A5", "FFC000", "70AD47", "954F72", "FF00FF"]) {
    const rgb = hexToRgb(hex);
    const { hue, saturation, lightness } = rgbToHsl(rgb.red, rgb.green, rgb.blue);
    expect(hslToRgb(hue, saturation, lightness)).toEqual(rgb);
  }
});

test("each colour of the picker is painted as it was picked", () => {
  const rows = generateThemeTintShadeMatrix();
  const accent1 = rows.map((row) => row[4]);
  expect(accent1.map((cell) => cell?.hex)).toEqual([
    "4472C4",
    "DAE3F3",
    "B4C7E7",
    "8FAADC",
    "2F5597",
    "203864",
  ]);
  expect(accent1[1]).toMatchObject({ label: "Accent 1, Lighter 80%", tint: "33" });
  // The plain row and the three tints; the two darker rows stay out, as no shade is passed on.
  for (const { hex, themeSlot, tint } of rows.slice(0, 4).flat()) {
    expect(resolveColor({ themeColor: themeSlot, themeTint: tint })).toBe(`#${hex}`);
  }
});

test("a theme keeps the defaults for what it leaves out", () => {
  const theme = parseTheme(`<a:theme><a:themeElements>
    <a:clrScheme>
      <a:dk1><a:sysClr val="windowText" lastClr="1F1F1F"/></a:dk1>
      <a:lt1><a:sysClr val="highlight"/></a:lt1>
      <a:accent1><a:srgbClr val="123456"/></a:accent1>
      <a:accent2><a:schemeClr val="dk1"/></a:accent2>
    </a:clrScheme>
    <a:fontScheme>
      <a:minorFont><a:latin typeface="Cambria"/><a:font script="Jpan" typeface="Mincho"/></a:minorFont>
    </a:fontScheme>
  </a:themeElements></a:theme>`);
  // `accent2` only refers to another colour and so keeps its default, instead of taking over
  // 1F1F1F from `dk1`.
  expect(theme).toMatchObject({
    name: "Office Theme",
    colorScheme: { dk1: "1F1F1F", lt1: "0078D7", accent1: "123456", accent2: "ED7D31" },
    fontScheme: {
      majorFont: { latin: "Calibri Light" },
      minorFont: { latin: "Cambria", ea: "", fonts: new Map([["Jpan", "Mincho"]]) },
    },
  });
});
