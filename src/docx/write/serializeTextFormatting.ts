import type {
  ColorValue,
  RunPropertyChange,
  ShadingProperties,
  TextFormatting,
} from "../../model/formatting";
import type { Run } from "../../model/paragraph";
import { serializePropertyChange } from "./trackedChangeText";
import {
  element,
  elementOfAttributes,
  elementOfChildren,
  elementOfFlag,
  elementOfValue,
  extractRPrInner,
} from "./xmlText";

/** The `w:rPr` of a run, a paragraph mark or a style; nothing when there is nothing to say. */
export function serializeTextFormatting(formatting: TextFormatting | undefined): string {
  if (!formatting) return "";
  const { fontFamily, highlight = "", effect, emphasisMark } = formatting;
  return elementOfChildren("w:rPr", [
    elementOfValue("w:rStyle", formatting.styleId),
    elementOfAttributes("w:rFonts", {
      // Beside a font of the theme its name would say nothing.
      "w:ascii": fontFamily?.asciiTheme ? undefined : fontFamily?.ascii,
      "w:hAnsi": fontFamily?.hAnsiTheme ? undefined : fontFamily?.hAnsi,
      "w:eastAsia": fontFamily?.eastAsiaTheme ? undefined : fontFamily?.eastAsia,
      "w:cs": fontFamily?.csTheme ? undefined : fontFamily?.cs,
      "w:asciiTheme": fontFamily?.asciiTheme,
      "w:hAnsiTheme": fontFamily?.hAnsiTheme,
      "w:eastAsiaTheme": fontFamily?.eastAsiaTheme,
      "w:cstheme": fontFamily?.csTheme,
    }),
    elementOfFlag("w:b", formatting.bold),
    elementOfFlag("w:bCs", formatting.boldCs),
    elementOfFlag("w:i", formatting.italic),
    elementOfFlag("w:iCs", formatting.italicCs),
    elementOfFlag("w:caps", formatting.allCaps),
    elementOfFlag("w:smallCaps", formatting.smallCaps),
    elementOfFlag("w:strike", formatting.strike),
    elementOfFlag("w:dstrike", formatting.doubleStrike),
    elementOfFlag("w:outline", formatting.outline),
    elementOfFlag("w:shadow", formatting.shadow),
    elementOfFlag("w:emboss", formatting.emboss),
    elementOfFlag("w:imprint", formatting.imprint),
    elementOfFlag("w:vanish", formatting.hidden),
    serializeColorElement(formatting.color),
    elementOfValue("w:spacing", formatting.spacing),
    elementOfValue("w:w", formatting.scale),
    elementOfValue("w:kern", formatting.kerning),
    elementOfValue("w:position", formatting.position),
    elementOfValue("w:sz", formatting.fontSize),
    elementOfValue("w:szCs", formatting.fontSizeCs),
    elementOfValue("w:highlight", HIGHLIGHTS.has(highlight) ? highlight : undefined),
    serializeUnderline(formatting.underline),
    elementOfValue("w:effect", effect === "none" ? undefined : effect),
    elementOfValue("w:em", emphasisMark === "none" ? undefined : emphasisMark),
    serializeShading(formatting.shading),
    elementOfValue("w:vertAlign", formatting.vertAlign),
    elementOfFlag("w:rtl", formatting.rtl),
    elementOfFlag("w:cs", formatting.cs),
  ]);
}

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

export const serializeRunProperties = ({
  formatting,
  propertyChanges = [],
}: Pick<Run, "formatting" | "propertyChanges">): string =>
  elementOfChildren("w:rPr", [
    extractRPrInner(serializeTextFormatting(formatting)),
    ...propertyChanges.map(serializeRunPropertyChange),
  ]);
