import { HIGHLIGHT_COLORS, resolveHighlightToCss } from "../../../model/colors";
import { halfPointsToPoints } from "../../../model/units";
import { createMarkExtension } from "../base/extension";
import { type MarkAttrs, markAttrs } from "../base/markAttrs";
import { readDataAttrs } from "../base/readDataAttrs";
import { specAttrs } from "../base/specAttrs";
import { quoteFontName } from "./fontMapping";
import { textToStyle, toCssText } from "./formattingToCss";
import { removeMark, setMark } from "./markCommands";
import { classRule, styleRule } from "./markRules";

export const TextColorExtension = createMarkExtension({
  name: "textColor",
  schemaMarkName: "textColor",
  markSpec: {
    attrs: specAttrs<MarkAttrs["textColor"]>({
      rgb: null,
      themeColor: null,
      themeTint: null,
      themeShade: null,
    }),
    parseDOM: [
      // Has a class because the browser rewrites the colour in the style.
      classRule("span.docx-text-color", (element) =>
        readDataAttrs(element, ["rgb", "themeColor", "themeTint", "themeShade"]),
      ),
      styleRule(readTextColor),
    ],
    toDOM(mark) {
      const attrs = markAttrs<"textColor">(mark);
      // The mark holds null for a missing field where the formatting type wants undefined.
      const style = textToStyle({
        color: {
          rgb: attrs.rgb ?? undefined,
          themeColor: attrs.themeColor ?? undefined,
          themeTint: attrs.themeTint ?? undefined,
          themeShade: attrs.themeShade ?? undefined,
        },
      });
      // The style shows the worked-out colour, while the data attributes keep the fields it came
      // from for the next parse.
      return [
        "span",
        {
          class: "docx-text-color",
          "data-rgb": attrs.rgb,
          "data-theme-color": attrs.themeColor,
          "data-theme-tint": attrs.themeTint,
          "data-theme-shade": attrs.themeShade,
          style: toCssText(style),
        },
        0,
      ];
    },
  },
  onSchemaReady: ({ schema: { marks } }) => ({
    commands: {
      // A colour with neither rgb nor theme colour, such as an automatic one, takes the mark off.
      setTextColor: (color: Partial<MarkAttrs["textColor"]>) =>
        color.rgb || color.themeColor
          ? setMark(marks.textColor, color)
          : removeMark(marks.textColor),
      clearTextColor: () => removeMark(marks.textColor),
    },
  }),
});

/**
 * Has to stay a function declaration: the extension above passes it on while the module loads,
 * before a const down here would have its value. The same goes for readHighlight, readFontSize and
 * readFontFamily.
 */
function readTextColor(element: HTMLElement) {
  // The style itself gives every colour as rgb(), also the page's plain black on foreign text.
  const written = element.getAttribute("style") ?? "";
  // The property must stand at the start or after a semicolon, so that background-color does not
  // match. "color: #1a2b3c" gives 1A2B3C; a colour written as a name or as rgb() gives null.
  const digits = /(?:^|;)\s*color\s*:[^;]*#([\da-f]{6}|[\da-f]{3})\b/i.exec(written)?.[1];
  return digits ? { rgb: digits.toUpperCase() } : null;
}

/**
 * For the mark tag a null from readHighlight still accepts the element, so one without a
 * background gets the default yellow. For the style rule null means no highlight.
 */
export const HighlightExtension = createMarkExtension({
  name: "highlight",
  schemaMarkName: "highlight",
  markSpec: {
    attrs: specAttrs<MarkAttrs["highlight"]>({ color: "yellow" }),
    parseDOM: [
      { tag: "mark", getAttrs: readHighlight },
      // The background of a paragraph or a cell is no highlight.
      styleRule((element) => (INLINE_TAGS.test(element.tagName) ? readHighlight(element) : null)),
    ],
    toDOM(mark) {
      const { color } = markAttrs<"highlight">(mark);
      // Names from the table and six bare digits go through resolveHighlightToCss. Other values,
      // such as the "#ffcc00" that readHighlight makes, are CSS already.
      const isStored = HIGHLIGHT_COLORS.has(color) || /^[\da-f]{6}$/i.test(color);
      const background = isStored ? resolveHighlightToCss(color) : color;
      return ["mark", { style: `background-color: ${background}` }, 0];
    },
  },
  onSchemaReady: ({ schema: { marks } }) => ({
    commands: {
      setHighlight: (color?: string) =>
        color && color !== "none"
          ? setMark(marks.highlight, { color })
          : removeMark(marks.highlight),
      clearHighlight: () => removeMark(marks.highlight),
    },
  }),
});

/**
 * HTML elements give their tagName in capitals, hence the i flag.
 */
const INLINE_TAGS = /^(a|b|code|em|font|i|ins|s|small|span|strong|sub|sup|u)$/i;

function readHighlight({ style }: HTMLElement) {
  const color = style.backgroundColor;
  if (NO_HIGHLIGHT.test(color)) return null;
  // The browser reports a solid colour as rgb(255, 204, 0), which becomes #ffcc00; the padding
  // keeps a 0 two digits long. Colours in another form are kept as they are.
  const channels = /^rgb\((\d+), (\d+), (\d+)\)$/.exec(color)?.slice(1);
  if (!channels) return { color };
  const digits = channels.map((channel) => Number(channel).toString(16).padStart(2, "0"));
  return { color: `#${digits.join("")}` };
}
// White is the paper's: browsers add it to all that is copied from a page.
const NO_HIGHLIGHT =
  /^(|transparent|inherit|initial|unset|white|rgb\(255, 255, 255\)|rgba\(.*, 0\))$/;

export const FontSizeExtension = createMarkExtension({
  name: "fontSize",
  schemaMarkName: "fontSize",
  markSpec: {
    attrs: specAttrs<MarkAttrs["fontSize"]>({ size: 24 }),
    parseDOM: [styleRule(readFontSize)],
    toDOM(mark) {
      // The size is in half-points: 24 gives 12pt with a line height of 13.80pt.
      const points = halfPointsToPoints(markAttrs<"fontSize">(mark).size);
      const style = `font-size: ${points}pt; line-height: ${(points * 1.15).toFixed(2)}pt`;
      return ["span", { style }, 0];
    },
  },
  onSchemaReady: ({ schema: { marks } }) => ({
    commands: {
      setFontSize: (size: number) => setMark(marks.fontSize, { size }),
      clearFontSize: () => removeMark(marks.fontSize),
    },
  }),
});

function readFontSize({ style }: HTMLElement) {
  // Only px and pt are understood; em, percentages and words like "large" give no mark.
  const [, number, unit] = /^([\d.]+)(px|pt)$/.exec(style.fontSize) ?? [];
  if (!number) return null;
  // A pixel is three quarters of a point, so 16px is 12pt and size 24. Rounding gives whole
  // half-points: 15px is 11.25pt and becomes 23.
  const points = Number(number) * (unit === "px" ? 0.75 : 1);
  return { size: Math.round(points * 2) };
}

export const FontFamilyExtension = createMarkExtension({
  name: "fontFamily",
  schemaMarkName: "fontFamily",
  markSpec: {
    attrs: specAttrs<MarkAttrs["fontFamily"]>({ ascii: null, hAnsi: null, asciiTheme: null }),
    parseDOM: [styleRule(readFontFamily)],
    toDOM(mark) {
      const { ascii, hAnsi } = markAttrs<"fontFamily">(mark);
      // A font known only by its theme has no name to show, so its span gets no style.
      const name = ascii || hAnsi;
      return [
        "span",
        { style: name ? `font-family: ${quoteFontName(name)}, sans-serif` : null },
        0,
      ];
    },
  },
  onSchemaReady: ({ schema: { marks } }) => ({
    commands: {
      setFontFamily: (name: string) => setMark(marks.fontFamily, { ascii: name, hAnsi: name }),
      clearFontFamily: () => removeMark(marks.fontFamily),
    },
  }),
});

function readFontFamily({ style }: HTMLElement) {
  // Takes the first family of the list without its quotes: "Courier New", monospace gives Courier
  // New. An empty or inherited family gives no mark.
  const ascii = style.fontFamily.split(",")[0]?.replace(/['"]/g, "").trim();
  return ascii && !/^(inherit|initial|unset)$/.test(ascii) ? { ascii } : null;
}
