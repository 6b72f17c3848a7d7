/**
 * Finds for a font name from a document the CSS font-family list, an open replacement font and the
 * ratio for single line spacing. resolveFontFamily answers from a cache and asks findFont for a
 * name it has not met. findFont looks for a mapping by the trimmed name in lower case; without one
 * it picks a fallback list by words in the name. Both ways put names through quoteFontName, which
 * other code can use too.
 */
type FontCategory = "sans-serif" | "serif" | "monospace" | "cursive" | "fantasy" | "system-ui";

interface FontMapping {
  /** The open family whose letters are as wide. */
  googleFont: string;
  category: FontCategory;
  fallbackStack: readonly string[];
  /** The height of a single-spaced line over the font size, from the font's own metrics. */
  singleLineRatio: number;
}

/**
 * googleFont is null exactly when hasGoogleEquivalent is false.
 */
export interface ResolvedFont {
  googleFont: string | null;
  /** A font-family list of CSS. */
  cssFallback: string;
  /**
   * The name as it was asked for, with its own case and spaces.
   */
  originalFont: string;
  hasGoogleEquivalent: boolean;
  singleLineRatio: number;
}

/**
 * Used for fonts without a mapping and for mappings that give no ratio, such as MS Mincho.
 */
export const DEFAULT_SINGLE_LINE_RATIO = 1.15;

/**
 * The key is the name as given, so "Calibri" and "CALIBRI" have an entry each, with their own
 * originalFont. Entries stay as long as the module does.
 */
const resolvedFonts = new Map<string, ResolvedFont>();

/** Runs for every run of text, so each name is worked out once. */
export function resolveFontFamily(docxFontName: string): ResolvedFont {
  let font = resolvedFonts.get(docxFontName);
  if (!font) {
    font = findFont(docxFontName);
    resolvedFonts.set(docxFontName, font);
  }
  // Callers asking for the same name share one object, so changing it would change it for them
  // all.
  return font;
}

function findFont(name: string): ResolvedFont {
  const mapping = FONT_MAPPINGS.get(name.trim().toLowerCase());
  if (!mapping) {
    // The document's own font comes first and is used where it is installed. "Calibri Light" has
    // no mapping and no telling word, so it becomes "Calibri Light", Arial, Helvetica, sans-serif.
    return {
      googleFont: null,
      cssFallback: `${quoteFontName(name)}, ${DEFAULT_FALLBACKS[detectFontCategory(name)]}`,
      originalFont: name,
      hasGoogleEquivalent: false,
      singleLineRatio: DEFAULT_SINGLE_LINE_RATIO,
    };
  }
  // The list comes from the mapping, not from the given name: " CALIBRI " yields a list that
  // begins with Calibri.
  return {
    googleFont: mapping.googleFont,
    cssFallback: mapping.fallbackStack.map(quoteFontName).join(", "),
    originalFont: name,
    hasGoogleEquivalent: true,
    singleLineRatio: mapping.singleLineRatio,
  };
}

/** A family name as it may stand in a font-family list. */
export function quoteFontName(name: string): string {
  const isGeneric = Object.hasOwn(DEFAULT_FALLBACKS, name.toLowerCase());
  // Quotes are needed where a space, comma, quote, bracket, semicolon or backslash stands in the
  // name; a comma would otherwise split it in two.
  if (isGeneric || !/[\s,'"();\\]/.test(name)) return name;
  // Quotes and backslashes inside get a backslash, so that they do not end the string: My "Hand"
  // becomes "My \"Hand\"".
  return `"${name.replace(/["\\\n\r\f]/g, "\\$&")}"`;
}

/**
 * Gives only the categories in the keyword list, or sans-serif where no word fits. The list's
 * order matters: a name with both "mono" and "serif" in it is monospace. "Source Code Pro" is
 * monospace because of "code".
 */
export function detectFontCategory(fontName: string): FontCategory {
  const name = fontName.toLowerCase();
  const match = CATEGORY_KEYWORDS.find(([, keywords]) => keywords.test(name));
  return match ? match[0] : "sans-serif";
}

// The first that fits decides.
const CATEGORY_KEYWORDS: readonly (readonly [FontCategory, RegExp])[] = [
  ["monospace", /mono|courier|consolas|console|code|terminal/],
  ["serif", /times|georgia|garamond|palatino|baskerville|bodoni|cambria|mincho|ming|song|serif/],
  ["cursive", /script|cursive|comic|brush|hand/],
];

/** What follows the name of a font that has no mapping. */
export const DEFAULT_FALLBACKS: Readonly<Record<FontCategory, string>> = {
  "sans-serif": "Arial, Helvetica, sans-serif",
  serif: "Times New Roman, Times, serif",
  monospace: "Courier New, Courier, monospace",
  cursive: "cursive",
  fantasy: "fantasy",
  "system-ui": "system-ui, sans-serif",
};

/**
 * The stack must be separated by a comma and one space, or two names stay together as one. This
 * helper and the default ratio are used while the module loads, so both have to stand above
 * FONT_MAPPINGS.
 */
const font = (
  googleFont: string,
  category: FontCategory,
  stack: string,
  singleLineRatio = DEFAULT_SINGLE_LINE_RATIO,
): FontMapping => ({ googleFont, category, fallbackStack: stack.split(", "), singleLineRatio });

/** By the font's name in lower case. */
export const FONT_MAPPINGS: ReadonlyMap<string, FontMapping> = new Map([
  [
    "calibri",
    font("Carlito", "sans-serif", "Calibri, Carlito, Arial, Helvetica, sans-serif", 1.2207),
  ],
  ["cambria", font("Caladea", "serif", "Cambria, Caladea, Georgia, serif", 1.2676)],
  ["arial", font("Arimo", "sans-serif", "Arial, Arimo, Helvetica, sans-serif", 1.1499)],
  ["times new roman", font("Tinos", "serif", "Times New Roman, Tinos, Times, serif", 1.1499)],
  ["courier new", font("Cousine", "monospace", "Courier New, Cousine, Courier, monospace", 1.1328)],
  ["georgia", font("Tinos", "serif", "Georgia, Tinos, Times New Roman, serif", 1.1362)],
  ["verdana", font("Open Sans", "sans-serif", "Verdana, Open Sans, Arial, sans-serif", 1.2153)],
  ["tahoma", font("Open Sans", "sans-serif", "Tahoma, Open Sans, Arial, sans-serif", 1.2075)],
  [
    "trebuchet ms",
    font("Fira Sans", "sans-serif", "Trebuchet MS, Fira Sans, Arial, sans-serif", 1.1431),
  ],
  ["comic sans ms", font("Comic Neue", "cursive", "Comic Sans MS, Comic Neue, cursive", 1.3936)],
  ["impact", font("Anton", "sans-serif", "Impact, Anton, Arial Black, sans-serif", 1.2197)],
  [
    "palatino linotype",
    font(
      "EB Garamond",
      "serif",
      "Palatino Linotype, EB Garamond, Palatino, Georgia, serif",
      1.0259,
    ),
  ],
  [
    "book antiqua",
    font("EB Garamond", "serif", "Book Antiqua, EB Garamond, Palatino, Georgia, serif", 1.0259),
  ],
  ["garamond", font("EB Garamond", "serif", "Garamond, EB Garamond, Georgia, serif", 1.068)],
  [
    "century gothic",
    font("Questrial", "sans-serif", "Century Gothic, Questrial, Arial, sans-serif", 1.1611),
  ],
  [
    "lucida sans",
    font("Open Sans", "sans-serif", "Lucida Sans, Open Sans, Arial, sans-serif", 1.1655),
  ],
  [
    "lucida console",
    font("Cousine", "monospace", "Lucida Console, Cousine, Courier New, monospace", 1.1387),
  ],
  [
    "consolas",
    font(
      "Inconsolata",
      "monospace",
      "Consolas, Inconsolata, Cousine, Courier New, monospace",
      1.1626,
    ),
  ],
  ["ms mincho", font("Noto Serif JP", "serif", "MS Mincho, Noto Serif JP, serif")],
  ["ms gothic", font("Noto Sans JP", "sans-serif", "MS Gothic, Noto Sans JP, sans-serif")],
  ["simhei", font("Noto Sans SC", "sans-serif", "SimHei, Noto Sans SC, sans-serif")],
  ["simsun", font("Noto Serif SC", "serif", "SimSun, Noto Serif SC, serif")],
  ["malgun gothic", font("Noto Sans KR", "sans-serif", "Malgun Gothic, Noto Sans KR, sans-serif")],
]);
