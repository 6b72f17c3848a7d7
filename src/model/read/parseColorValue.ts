import { definedFields } from "../definedFields";
import type { ColorValue } from "../formatting";
import { textAttribute } from "./readProperties";
import type { XmlElement } from "./xml";

/**
 * A colour goes into styles as it stands: a text that is more than digits or a name, such as an address
 * to load something from, is none.
 */
export const checkedColor = (text: string | undefined): string | undefined =>
  text && /^#?\w+$/.test(text) ? text : undefined;

/** A colour from the texts of its attributes; without any, an empty record. */
export function parseColorValue(texts: {
  rgb?: string;
  themeColor?: string;
  themeTint?: string;
  themeShade?: string;
}): ColorValue {
  const isAuto = texts.rgb === "auto";
  return definedFields<ColorValue>({
    rgb: isAuto ? undefined : checkedColor(texts.rgb),
    auto: isAuto || undefined,
    themeColor: texts.themeColor || undefined,
    themeTint: texts.themeTint || undefined,
    themeShade: texts.themeShade || undefined,
  });
}

/** The colour that an element names with `attribute` and the theme attributes beside it. */
export const colorOf = (element: XmlElement, attribute: "val" | "color"): ColorValue =>
  parseColorValue({
    rgb: textAttribute(element, attribute),
    themeColor: textAttribute(element, "themeColor"),
    themeTint: textAttribute(element, "themeTint"),
    themeShade: textAttribute(element, "themeShade"),
  });

/** The colour of an underline or a border, if it names one; a tint alone is none. */
export const lineColorOf = (element: XmlElement): ColorValue | undefined =>
  textAttribute(element, "color") || textAttribute(element, "themeColor")
    ? colorOf(element, "color")
    : undefined;
