/*
 * Checks which styles are offered for choice and how formatting is put together from layers:
 * document defaults at the bottom, then a style, then what a run says itself. One resolver with a
 * few small styles serves the tests of the layers, while the list of styles has its own. The table
 * at the end tries the merging of two run formattings without any resolver.
 */
import { expect, test } from "vitest";
import type { TextFormatting } from "../../../model/formatting";
import type { Style } from "../../../model/styleDefinitions";
import { createStyleResolver, mergeTextFormatting, resolveTextFormatting } from "./styleResolver";

const style = (styleId: string, more: Partial<Style> = {}): Style => ({
  styleId,
  type: "paragraph",
  ...more,
});

test("styles are offered by priority, then by name, and only when they are to be seen", () => {
  const { styles } = {
    styles: [
      style("none"),
      style("last", { uiPriority: 100 }),
      style("h", { uiPriority: 1, name: "Heading" }),
      style("c", { uiPriority: 1, name: "Caption" }),
      style("hidden", { hidden: true }),
      style("semi", { semiHidden: true }),
      style("Grid", { type: "table" }),
    ],
  };
  const resolver = createStyleResolver({ styles });
  const ids = (list: readonly Style[]) => list.map(({ styleId }) => styleId).join(" ");
  // `c` and `h` share priority 1, so their names decide, Caption before Heading. `none` has no
  // priority and comes between 1 and 100. The hidden, the semi-hidden and the table style are
  // missing.
  expect(ids(resolver.getParagraphStyles())).toBe("c h none last");
  expect(ids(resolver.getTableStyles())).toBe("Grid");
});

/**
 * `Body` meets the defaults in each way that matters: a zero over 160, a border on another side,
 * an empty list of tabs, and a colour of another kind.
 */
const resolver = createStyleResolver({
  docDefaults: {
    rPr: { fontSize: 22, color: { themeColor: "text1" } },
    pPr: {
      spaceAfter: 160,
      borders: { top: { style: "single" } },
      tabs: [{ position: 1, alignment: "left" }],
    },
  },
  styles: [
    style("Normal"),
    style("Body", {
      pPr: { spaceAfter: 0, borders: { bottom: { style: "double" } }, tabs: [] },
      rPr: { color: { rgb: "FF0000" } },
    }),
    style("Strong", { type: "character", rPr: { bold: true } }),
    style("Plain", { type: "character", rPr: {} }),
  ],
});

test("a style lies over the defaults, and an unknown one stands for the default style", () => {
  // The zero counts as a value and wins, and the borders are joined side by side. The empty list
  // of tabs leaves the default tab in place, and the colour is replaced as a whole, so
  // `themeColor` is gone.
  expect(resolver.resolveParagraphStyle("Body")).toEqual({
    paragraphFormatting: {
      spaceAfter: 0,
      borders: { top: { style: "single" }, bottom: { style: "double" } },
      tabs: [{ position: 1, alignment: "left" }],
    },
    runFormatting: { fontSize: 22, color: { rgb: "FF0000" } },
  });
  expect(resolver.resolveParagraphStyle("unknown")).toEqual(resolver.resolveParagraphStyle());
  // Without any definitions there are no defaults either, so even a named style gives an empty
  // result.
  expect(createStyleResolver().resolveParagraphStyle("Body")).toEqual({});
  // Just what the style says itself, without the font size of the defaults. A style whose record
  // is empty gives `undefined`, not an empty record.
  expect(resolver.getRunStyleOwnProperties("Strong")).toEqual({ bold: true });
  expect(resolver.getRunStyleOwnProperties("Plain")).toBeUndefined();
  // Size and colour come from the defaults, bold from the style and italic from the run. The
  // `styleId` has done its work and is not in the result.
  expect(resolveTextFormatting({ styleId: "Strong", italic: true }, resolver)).toEqual({
    fontSize: 22,
    color: { themeColor: "text1" },
    bold: true,
    italic: true,
  });
});

// The columns are the base, what lies over it, and the result. An underline replaces the one
// beneath with its colour, but fonts are merged script by script, so Arial stays beside SimSun. An
// automatic colour does not displace a chosen one. `styleId` and `hidden` are not carried onto a
// base, yet with no base the overlay comes back with its `styleId`.
test.each<[string, TextFormatting | undefined, TextFormatting | undefined, unknown]>([
  ["off over on", { bold: true }, { bold: false }, { bold: false }],
  [
    "records as a whole",
    { underline: { style: "double", color: { rgb: "1" } } },
    { underline: { style: "single" } },
    { underline: { style: "single" } },
  ],
  [
    "a font for other scripts",
    { fontFamily: { ascii: "Arial", eastAsia: "Batang" } },
    { fontFamily: { eastAsia: "SimSun" } },
    { fontFamily: { ascii: "Arial", eastAsia: "SimSun" } },
  ],
  ["no colour chosen", { color: { rgb: "1" } }, { color: { auto: true } }, { color: { rgb: "1" } }],
  ["what the page does not show", { spacing: 1 }, { styleId: "A", hidden: true }, { spacing: 1 }],
  ["nothing beneath", undefined, { styleId: "A" }, { styleId: "A" }],
])("the formatting of a run over what it inherits: %s", (_what, base, overlay, merged) =>
  expect(mergeTextFormatting(base, overlay)).toEqual(merged),
);
