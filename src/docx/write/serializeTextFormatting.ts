/*
 * Writes the properties of text as `w:rPr`, for runs, styles and tracked changes. propertyWriter
 * gets RUN_PROPERTIES and the writers below, each of which takes the formatting and gives its own
 * element or empty text. Colours, theme attributes and shading have functions of their own that
 * are exported for other writers.
 */
import type {
  ColorValue,
  FontFamily,
  RunPropertyChange,
  ShadingProperties,
  TextFormatting,
} from "../../model/formatting";
import type { Run } from "../../model/paragraph";
import { RUN_PROPERTIES } from "../../model/read/parseFormatting";
import { propertyWriter } from "./propertyWriter";
import { serializePropertyChange } from "./trackedChangeText";
import {
  element,
  elementOfAttributes,
  elementOfChildren,
  elementOfValue,
  extractRPrInner,
} from "./xmlText";

/** The `w:rPr` of a run, a paragraph mark or a style; nothing when there is nothing to say. */
export const serializeTextFormatting = (formatting: TextFormatting | undefined): string =>
  formatting ? elementOfChildren("w:rPr", [serializeProperties(formatting)]) : "";

/**
 * The arrows matter: serializeFonts, HIGHLIGHTS and others are constants declared further down,
 * and reading them here directly would fail while the module loads.
 */
const serializeProperties = propertyWriter(RUN_PROPERTIES, {
  rFonts: ({ fontFamily }) => serializeFonts(fontFamily),
  color: ({ color }) => serializeColorElement(color),
  // A lacking highlight becomes empty text, which is not in the set either, so it is left out just
  // like an unknown name.
  highlight: ({ highlight = "" }) =>
    elementOfValue("w:highlight", HIGHLIGHTS.has(highlight) ? highlight : undefined),
  u: ({ underline }) => serializeUnderline(underline),
  // Here and for `em`, "none" is expressed by leaving the element out.
  effect: ({ effect }) => elementOfValue("w:effect", effect === "none" ? undefined : effect),
  em: ({ emphasisMark: mark }) => elementOfValue("w:em", mark === "none" ? undefined : mark),
  shd: ({ shading }) => serializeShading(shading),
});

const serializeFonts = (fonts: FontFamily | undefined) =>
  elementOfAttributes("w:rFonts", {
    // Beside a font of the theme its name would say nothing.
    "w:ascii": fonts?.asciiTheme ? undefined : fonts?.ascii,
    "w:hAnsi": fonts?.hAnsiTheme ? undefined : fonts?.hAnsi,
    "w:eastAsia": fonts?.eastAsiaTheme ? undefined : fonts?.eastAsia,
    "w:cs": fonts?.csTheme ? undefined : fonts?.cs,
    "w:asciiTheme": fonts?.asciiTheme,
    "w:hAnsiTheme": fonts?.hAnsiTheme,
    "w:eastAsiaTheme": fonts?.eastAsiaTheme,
    "w:cstheme": fonts?.csTheme,
  });

/** The highlights that the format knows; any other makes the part invalid. */
const HIGHLIGHTS = new Set([
  "black",
  "blue",
  "cyan",
  "darkBlue",
  "darkCyan",
  "darkGray",
  "darkGreen",
  "darkMagenta",
  "darkRed",
  "darkYellow",
  "green",
  "lightGray",
  "magenta",
  "red",
  "white",
  "yellow",
]);

/**
 * "auto" wins over `rgb`. `w:val` has to stay first: a colour from the theme alone then begins
 * with `<w:color w:theme`, which is what addPlainColors searches for, and one with a value of its
 * own does not match.
 */
export const serializeColorElement = (color: ColorValue | undefined) =>
  elementOfAttributes("w:color", {
    "w:val": color?.auto ? "auto" : color?.rgb,
    ...themeColorAttributes(color),
  });

/** Puts a plain colour beside each that comes from the theme alone: the format wants one. */
export const addPlainColors = (xml: string) =>
  xml.replaceAll("<w:color w:theme", '<w:color w:val="auto" w:theme');

/** What an underline and a border say of the theme colour beside their own. */
export const themeColorAttributes = (color: ColorValue | undefined) => ({
  "w:themeColor": color?.themeColor,
  "w:themeTint": color?.themeTint,
  "w:themeShade": color?.themeShade,
});

const serializeUnderline = (underline: TextFormatting["underline"]) =>
  underline
    ? element("w:u", {
        "w:val": underline.style,
        "w:color": underline.color?.rgb,
        ...themeColorAttributes(underline.color),
      })
    : "";

/**
 * The order differs from that of serializeColorElement: here `rgb` comes before "auto". Shading
 * without a pattern is written as "clear", so an object with a fill alone still gets a `w:val`.
 */
export function serializeShading(shading: ShadingProperties | undefined): string {
  if (!shading) return "";
  const { pattern, color, fill } = shading;
  return element("w:shd", {
    "w:val": pattern || "clear",
    "w:color": color?.rgb || (color?.auto && "auto"),
    "w:fill": fill?.rgb || (fill?.auto && "auto"),
    "w:themeFill": fill?.themeColor,
    "w:themeFillTint": fill?.themeTint,
    "w:themeFillShade": fill?.themeShade,
  });
}

export const serializeRunPropertyChange = (change: RunPropertyChange): string =>
  serializePropertyChange("rPr", change, serializeTextFormatting(change.previousFormatting));

/**
 * The changes belong inside the same `w:rPr`, behind the current properties. So the tags around
 * these are taken off first and put on again around both; with neither, the result is empty text.
 */
export const serializeRunProperties = ({
  formatting,
  propertyChanges = [],
}: Pick<Run, "formatting" | "propertyChanges">): string =>
  elementOfChildren("w:rPr", [
    extractRPrInner(serializeTextFormatting(formatting)),
    ...propertyChanges.map(serializeRunPropertyChange),
  ]);
