/*
 * Checks the CSS made for runs and paragraphs, the fill of shadings and the lookup of fonts. Each
 * table row holds an input and the exact result, so the order of declarations and the rounding of
 * numbers are tested too.
 */
import { expect, test } from "vitest";
import type {
  ParagraphFormatting,
  ShadingProperties,
  TextFormatting,
} from "../../../model/formatting";
import { resolveFontFamily } from "./fontMapping";
import { paragraphToStyle, resolveShadingFill, textToStyle, toCssText } from "./formattingToCss";

// Sizes are half-points, so 21 is 10.5pt. The highlight wins over the shading, and an automatic
// colour is black. Position 6 is 3pt or 4px, with a minus because a raise moves the text up;
// spacing 20 is one point or 1.33px.
test.each<[string, TextFormatting, string]>([
  [
    "font, size and colours",
    {
      fontFamily: { hAnsi: "Calibri" },
      fontSize: 21,
      bold: true,
      color: { auto: true },
      highlight: "yellow",
      shading: { fill: { rgb: "FF0000" } },
    },
    "font-family: Calibri, Carlito, Arial, Helvetica, sans-serif; font-size: 10.5pt; " +
      "font-weight: bold; color: #000000; background-color: #FFFF00",
  ],
  ["a theme font without a name", { fontFamily: { asciiTheme: "minorHAnsi" } }, ""],
  [
    "two lines",
    { underline: { style: "wave", color: { rgb: "ff0000" } }, strike: true, doubleStrike: true },
    "text-decoration: underline line-through; text-decoration-style: wavy; " +
      "text-decoration-color: #FF0000",
  ],
  ["superscript", { vertAlign: "superscript" }, "vertical-align: super; font-size: 0.83em"],
  [
    "a raise",
    { position: 6, spacing: 20 },
    "position: relative; top: -4px; letter-spacing: 1.33px",
  ],
  ["hidden text", { scale: 80, hidden: true }, "transform: scaleX(0.8); display: none"],
  [
    "an outline with a shadow",
    { outline: true, shadow: true },
    "-webkit-text-stroke: 1px currentColor; -webkit-text-fill-color: transparent; " +
      "text-shadow: 1px 1px 2px rgba(0,0,0,0.3)",
  ],
])("a run with %s", (_what, formatting, css) => {
  expect(toCssText(textToStyle(formatting))).toBe(css);
});

// Without a rule line spacing counts in 240ths of a line, so 360 is 1.5; with one it is in twips,
// so 300 is 15pt or 20px. A hanging indent comes out negative whichever sign it has: 360 twips are
// 24px. Border sizes are eighths of a point, so 12 is 2px, and neither "nil" nor "between" draws a
// line.
test.each<[string, ParagraphFormatting, string]>([
  [
    "lines of one and a half",
    { alignment: "both", lineSpacing: 360 },
    "text-align: justify; line-height: 1.5",
  ],
  [
    "lines of at least 20px",
    { lineSpacing: 300, lineSpacingRule: "atLeast" },
    "min-height: 20px; line-height: 20px",
  ],
  ["exact lines", { lineSpacing: 240, lineSpacingRule: "exact" }, "line-height: 16px"],
  [
    "a hanging indent as read",
    { indentFirstLine: -360, hangingIndent: true },
    "text-indent: -24px",
  ],
  [
    "a hanging indent as set here",
    { indentFirstLine: 360, hangingIndent: true },
    "text-indent: -24px",
  ],
  [
    "borders",
    {
      borders: {
        top: { style: "triple", size: 12 },
        left: { style: "nil" },
        between: { style: "single" },
      },
    },
    "border-top-width: 2px; border-top-style: double; border-top-color: #000000",
  ],
])("a paragraph with %s", (_what, formatting, css) => {
  expect(toCssText(paragraphToStyle(formatting))).toBe(css);
});

// A clear pattern shows its fill and "nil" shows nothing. With an automatic fill, pct25 gives the
// pattern's colour, and a white fill counts as none, also in small letters.
test.each<[ShadingProperties, string]>([
  [{ fill: { rgb: "FFFF00" }, pattern: "clear" }, "#FFFF00"],
  [{ fill: { rgb: "FFFF00" }, pattern: "nil" }, ""],
  [{ fill: { auto: true }, color: { rgb: "808080" }, pattern: "pct25" }, "#808080"],
  [{ fill: { rgb: "ffffff" }, color: { rgb: "808080" }, pattern: "clear" }, ""],
])("the shading %j fills with '%s'", (shading, color) => {
  expect(resolveShadingFill(shading)).toBe(color);
});

// "Calibri Light" must not borrow the mapping or the ratio of Calibri. Names from a mapping are
// quoted one by one, while the ready-made fallback lists are added as they stand, which is why
// Courier New is quoted in one row and bare in another.
test.each([
  [" CALIBRI ", "Calibri, Carlito, Arial, Helvetica, sans-serif", 1.2207],
  ["Lucida Console", '"Lucida Console", Cousine, "Courier New", monospace', 1.1387],
  ["Calibri Light", '"Calibri Light", Arial, Helvetica, sans-serif', 1.15],
  ["Source Code Pro", '"Source Code Pro", Courier New, Courier, monospace', 1.15],
  ['My "Hand"', '"My \\"Hand\\"", cursive', 1.15],
])("the font %s", (name, cssFallback, singleLineRatio) => {
  // toMatchObject compares only the fields named here.
  expect(resolveFontFamily(name)).toMatchObject({
    originalFont: name,
    cssFallback,
    singleLineRatio,
  });
});
