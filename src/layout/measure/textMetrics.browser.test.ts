import { expect, test } from "vitest";
import { ptToPx } from "../../model/units";
import { loadFont } from "../../model/webFonts";
import { renderTextRun } from "../paint/runPainting";
import { measureParagraph } from "./measureParagraph";
import {
  buildFontString,
  getFontMetrics,
  measureGap,
  measureTextWidth,
  type RunFontStyle,
  resetCanvasContext,
} from "./textMetrics";

// One has kerning at spaces, the other joins letters.
const styles: RunFontStyle[] = [
  { fontFamily: "Tinos", fontSize: 12, italic: true },
  { fontFamily: "Tinos", fontSize: 12, italic: true, isKerned: true, caps: "all" },
  { fontFamily: "Carlito", fontSize: 11, letterSpacing: 2 },
  { fontFamily: "Carlito", fontSize: 11, caps: "small" },
  { fontFamily: "Tinos", fontSize: 12, superscript: true },
];

/**
 * The box has a size only while it is in the document, so it is read before the removal. Absolute
 * position shrinks the box to its text, and `pre` keeps the spaces.
 */
function paint(text: string, style: RunFontStyle): DOMRect {
  const span = renderTextRun({ kind: "text", text, ...style }, document);
  const page = document.createElement("div");
  page.style.cssText = "position: absolute; white-space: pre; font-kerning: none";
  page.append(span);
  document.body.append(page);
  const box = page.getBoundingClientRect();
  page.remove();
  return box;
}

test.each([
  "And so, “To Avalon!” he cried — that was all; To Ypres?",
  "The office staff afflicted Whitfield with a baffling tariff.",
  "Ελλάδα, Україна, naïve café, 1997…",
])("the words of a line add up to its painted width: %s", async (text) => {
  for (const style of styles) {
    await loadFont(style.fontFamily ?? "");
    await document.fonts.load(buildFontString(style), text);
    resetCanvasContext();
    let width = 0;
    for (const { 0: word, index } of text.matchAll(/\S+ ?/g)) {
      // `measureTextWidth` leaves out the spacing behind a word's last character and `measureGap`
      // puts it back between words. With a spacing of 2, "The office " counts 3 × 2 within "The ",
      // 2 in the gap and 6 × 2 within "office ".
      width += measureTextWidth(word, style) + (index > 0 ? measureGap(text, index, style) : 0);
    }
    // The browser also adds space behind the last letter.
    expect(width + (style.letterSpacing ?? 0)).toBeCloseTo(paint(text, style).width, 1);
  }
});

test("single lines are as high as the font that is there makes them", async () => {
  const style = { fontFamily: "Cambria", fontSize: 100 };
  await loadFont(style.fontFamily);
  await document.fonts.load(buildFontString(style));
  resetCanvasContext();
  const { singleLineRatio } = getFontMetrics(style);
  expect(singleLineRatio * ptToPx(100)).toBeCloseTo(paint("x", style).height, 0);
});

test("lines of small letters hold as much as those of letters three times as large", async () => {
  await useTinos();
  // `slice` cuts the fraction off, so the words start at letter 0 to 7 and are 9 to 2 letters
  // long, in the same order on every run.
  const words = Array.from({ length: 2000 }, (_, index) => "wonderful".slice((index * Math.E) % 8));
  const breakLines = (fontSize: number, width: number) => {
    const runs = [{ kind: "text", text: words.join(" "), fontFamily: "Tinos", fontSize } as const];
    const { lines } = measureParagraph({ kind: "paragraph", id: "0", runs }, width);
    return lines.map(({ toChar }) => toChar);
  };
  expect(breakLines(11, 400)).toEqual(breakLines(33, 1200));
});

test("a page number stays behind its tab, which a long title leaves the next line", async () => {
  await useTinos();
  const font = { fontFamily: "Tinos", fontSize: 11 };
  const text = (content: string) => ({ kind: "text", text: content, ...font }) as const;
  const runs = [text("The Long Road to the Sea"), { kind: "tab", ...font } as const, text("1258")];
  const tabs = [{ val: "end", pos: 2700 } as const];
  const { lines } = measureParagraph({ kind: "paragraph", id: "0", runs, attrs: { tabs } }, 180);
  // The first line ends in run 0, the title, and the second in run 2, so the tab has moved down
  // together with the number.
  expect(lines.map(({ toRun }) => toRun)).toEqual([0, 2]);
});

async function useTinos(): Promise<void> {
  await loadFont("Tinos");
  await document.fonts.load(buildFontString({ fontFamily: "Tinos" }));
  resetCanvasContext();
}
