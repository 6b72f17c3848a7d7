/*
 * Reads a theme's colours and fonts, and finds the typeface that a font reference stands for.
 * `parseTheme` fills gaps as it goes: colours slot by slot, the major and minor fonts each as a
 * group. The lookup functions at the end take the finished theme, or none at all, and apply the
 * last fallbacks, so an empty typeface in the record is not yet an error.
 */
import { DEFAULT_THEME_COLORS } from "../colors";
import { COLOR_SLOTS, type ColorScheme, type Theme, type ThemeFont } from "../theme";
import { checkedColor } from "./parseColorValue";
import {
  findChild,
  findChildren,
  getAttribute,
  getChildElements,
  parseXmlDocument,
  type XmlElement,
} from "./xml";

const DEFAULT_MAJOR_FONT = "Calibri Light";
const DEFAULT_MINOR_FONT = "Calibri";
/**
 * These objects are handed out as they are, so themes that fall back on them share the same maps.
 * Changing one would change the defaults for all later readings.
 */
const DEFAULT_FONTS: Theme["fontScheme"] = {
  majorFont: { latin: DEFAULT_MAJOR_FONT, ea: "", cs: "", fonts: new Map() },
  minorFont: { latin: DEFAULT_MINOR_FONT, ea: "", cs: "", fonts: new Map() },
};

export const DEFAULT_THEME: Theme = {
  name: "Office Theme",
  colorScheme: DEFAULT_THEME_COLORS,
  fontScheme: DEFAULT_FONTS,
};

/** Reads the theme part. What is missing or unreadable comes from `DEFAULT_THEME`. */
export function parseTheme(themeXml: string | undefined): Theme {
  const root = themeXml ? parseXmlDocument(themeXml) : undefined;
  if (!root) return DEFAULT_THEME;
  const elements = findChild(root, "themeElements");
  return {
    name: getAttribute(root, "a", "name") ?? DEFAULT_THEME.name,
    colorScheme: parseColorScheme(findChild(elements, "clrScheme")),
    fontScheme: parseFontScheme(findChild(elements, "fontScheme")),
  };
}

function parseColorScheme(clrScheme: XmlElement | undefined): ColorScheme {
  // A copy, since the loop writes into it and the defaults are shared.
  const colors = { ...DEFAULT_THEME_COLORS };
  for (const slot of COLOR_SLOTS) {
    // The slot element wraps the element that holds the colour, and its first child decides. A
    // missing slot or an unsupported kind of colour keeps the default.
    const [color] = getChildElements(findChild(clrScheme, slot));
    colors[slot] = parseColorElement(color) || colors[slot];
  }
  return colors;
}

const SYSTEM_COLORS = new Map([
  ["windowText", "000000"],
  ["menuText", "000000"],
  ["captionText", "000000"],
  ["btnText", "000000"],
  ["window", "FFFFFF"],
  ["menu", "FFFFFF"],
  ["btnFace", "FFFFFF"],
  ["btnHighlight", "FFFFFF"],
  ["highlight", "0078D7"],
  ["highlightText", "FFFFFF"],
  ["grayText", "808080"],
]);

function parseColorElement(color: XmlElement | undefined): string | undefined {
  const value = checkedColor(getAttribute(color, "a", "val"));
  switch (color?.localName) {
    case "srgbClr":
      return value;
    case "sysClr":
      // The colour stored in `lastClr` wins over the fixed table. A name that the table lacks
      // gives undefined, so the slot keeps its default.
      return checkedColor(getAttribute(color, "a", "lastClr")) || SYSTEM_COLORS.get(value ?? "");
    default:
      return undefined;
  }
}

function parseFontScheme(fontScheme: XmlElement | undefined): Theme["fontScheme"] {
  const majorFont = findChild(fontScheme, "majorFont");
  const minorFont = findChild(fontScheme, "minorFont");
  return {
    majorFont: majorFont ? parseThemeFonts(majorFont) : DEFAULT_FONTS.majorFont,
    minorFont: minorFont ? parseThemeFonts(minorFont) : DEFAULT_FONTS.minorFont,
  };
}

function parseThemeFonts(fonts: XmlElement): ThemeFont {
  const typeface = (name: string) => getAttribute(findChild(fonts, name), "a", "typeface") ?? "";
  const byScript = new Map<string, string>();
  for (const font of findChildren(fonts, "font")) {
    const script = getAttribute(font, "a", "script");
    const name = getAttribute(font, "a", "typeface");
    // Entries without a script or typeface are skipped; of two entries for one script the later
    // wins.
    if (script && name) byScript.set(script, name);
  }
  return { latin: typeface("latin"), ea: typeface("ea"), cs: typeface("cs"), fonts: byScript };
}

/** `script` is "latin", "ea", "cs" or a script tag of the theme. */
export const getMajorFont = (theme: Theme | undefined, script = "latin") =>
  typefaceFor(theme?.fontScheme.majorFont, script, DEFAULT_MAJOR_FONT);
export const getMinorFont = (theme: Theme | undefined, script = "latin") =>
  typefaceFor(theme?.fontScheme.minorFont, script, DEFAULT_MINOR_FONT);

function typefaceFor(font: ThemeFont | undefined, script: string, defaultFont: string): string {
  if (!font) return defaultFont;
  // These two are answered even when "", without falling back on the Latin typeface, so callers
  // must expect an empty name. Any other script without an entry of its own gets the Latin
  // typeface, then the default.
  if (script === "ea" || script === "cs") return font[script];
  return font.fonts.get(script) || font.latin || defaultFont;
}

/** The typeface behind a reference such as "majorHAnsi" or "minorEastAsia"; may be "". */
export function resolveThemeFontRef(
  theme: Theme | undefined,
  reference: string | undefined,
): string {
  if (!reference) return DEFAULT_MINOR_FONT;
  const name = reference.toLowerCase();
  // "minorEastAsia" gives "ea", "majorBidi" gives "cs", and "minorHAnsi" or "minorAscii" match
  // neither test and give "latin". Whatever does not contain "major" counts as minor.
  const script = name.includes("eastasia") ? "ea" : /bidi|cs/.test(name) ? "cs" : "latin";
  return name.includes("major") ? getMajorFont(theme, script) : getMinorFont(theme, script);
}
