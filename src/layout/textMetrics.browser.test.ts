/*
 * Checks in a real browser that words measured one by one on the canvas, with the kerning between
 * them, add up to the width the page gives the whole line.
 */
import { expect, test } from "vitest";
import { loadFont } from "../model/webFonts";
import {
  buildFontString,
  measureKerning,
  measureTextWidth,
  resetCanvasContext,
} from "./textMetrics";

// One has kerning at spaces, the other joins letters.
const styles = [
  { fontFamily: "Tinos", fontSize: 12, italic: true },
  { fontFamily: "Carlito", fontSize: 11 },
];

const painted = (text: string, font: string) => {
  const span = document.createElement("span");
  span.style.cssText = `position: absolute; white-space: pre; font: ${font}`;
  span.textContent = text;
  document.body.append(span);
  const { width } = span.getBoundingClientRect();
  span.remove();
  return width;
};

test.each([
  "And so, “To Avalon!” he cried — that was all; To Ypres?",
  "The office staff afflicted Whitfield with a baffling tariff.",
  "Ελλάδα, Україна, naïve café, 1997…",
])("the words of a line add up to its painted width: %s", async (text) => {
  for (const style of styles) {
    await loadFont(style.fontFamily);
    await document.fonts.load(buildFontString(style), text);
    // Widths measured before the font arrived would otherwise stay in the cache.
    resetCanvasContext();
    let width = 0;
    // Each word takes its space along: "The office" gives "The " and "office", with kerning looked
    // up at index 4.
    for (const { 0: word, index } of text.matchAll(/\S+ ?/g)) {
      width += measureTextWidth(word, style) + (index > 0 ? measureKerning(text, index, style) : 0);
    }
    expect(width).toBeCloseTo(painted(text, buildFontString(style)), 1);
  }
});
