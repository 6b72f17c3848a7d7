import { applyShade, applyTint, parseModifierValue } from "./colorArithmetic";
import type { ColorValue } from "./formatting";
import type { ColorScheme, ColorSlot, Theme } from "./theme";

export const DEFAULT_THEME_COLORS: ColorScheme = {
  dk1: "000000",
  lt1: "FFFFFF",
  dk2: "44546A",
  lt2: "E7E6E6",
  accent1: "4472C4",
  accent2: "ED7D31",
  accent3: "A5A5A5",
  accent4: "FFC000",
  accent5: "5B9BD5",
  accent6: "70AD47",
  hlink: "0563C1",
  folHlink: "954F72",
};

/** The names under which files speak of a theme colour. */
export const THEME_COLOR_ALIASES: ReadonlyMap<string, ColorSlot> = new Map([
  ["dk1", "dk1"],
  ["dark1", "dk1"],
  ["text1", "dk1"],
  ["tx1", "dk1"],
  ["lt1", "lt1"],
  ["light1", "lt1"],
  ["background1", "lt1"],
  ["bg1", "lt1"],
  ["dk2", "dk2"],
  ["dark2", "dk2"],
  ["text2", "dk2"],
  ["tx2", "dk2"],
  ["lt2", "lt2"],
  ["light2", "lt2"],
  ["background2", "lt2"],
  ["bg2", "lt2"],
  ["accent1", "accent1"],
  ["accent2", "accent2"],
  ["accent3", "accent3"],
  ["accent4", "accent4"],
  ["accent5", "accent5"],
  ["accent6", "accent6"],
  ["hlink", "hlink"],
  ["hyperlink", "hlink"],
  ["folHlink", "folHlink"],
  ["followedHyperlink", "folHlink"],
]);

export const HIGHLIGHT_COLORS: ReadonlyMap<string, string> = new Map([
  ["black", "000000"],
  ["blue", "0000FF"],
  ["cyan", "00FFFF"],
  ["darkBlue", "00008B"],
  ["darkCyan", "008B8B"],
  ["darkGray", "A9A9A9"],
  ["darkGreen", "006400"],
  ["darkMagenta", "8B008B"],
  ["darkRed", "8B0000"],
  ["darkYellow", "808000"],
  ["green", "00FF00"],
  ["lightGray", "D3D3D3"],
  ["magenta", "FF00FF"],
  ["red", "FF0000"],
  ["white", "FFFFFF"],
  ["yellow", "FFFF00"],
  ["none", ""],
]);

/** The colour as CSS. An automatic or missing colour is `defaultColor`. */
export function resolveColor(
  color: ColorValue | null | undefined,
  theme?: Theme | null,
  defaultColor = "000000",
): string {
  return `#${resolveHex(color, theme, defaultColor).replace(/^#/, "").toUpperCase()}`;
}

function resolveHex(
  color: ColorValue | null | undefined,
  theme: Theme | null | undefined,
  defaultColor: string,
): string {
  if (!color || color.auto) return defaultColor;
  if (!color.themeColor) return color.rgb || defaultColor;

  const slot = resolveThemeColorSlot(color.themeColor);
  const hex = slot ? getThemeColorValue(theme, slot) : color.rgb || defaultColor;
  // A stored tint is the share of the colour that stays: "FF" leaves it, "00" makes it white.
  if (color.themeTint) return applyTint(hex, 1 - parseModifierValue(color.themeTint));
  if (color.themeShade) return applyShade(hex, parseModifierValue(color.themeShade));
  return hex;
}

export function resolveThemeColorSlot(name: string | undefined): ColorSlot | undefined {
  if (!name) return undefined;
  return THEME_COLOR_ALIASES.get(name) ?? THEME_COLOR_ALIASES.get(name.toLowerCase());
}

/** Hexadecimal digits; black for a name that is no theme colour. */
export function getThemeColorValue(theme: Theme | null | undefined, name: string): string {
  const slot = THEME_COLOR_ALIASES.get(name);
  if (!slot) return "000000";
  return theme?.colorScheme[slot] || DEFAULT_THEME_COLORS[slot];
}

/** A background as CSS; "" when there is none. */
export function resolveShadingColor(
  color: ColorValue | null | undefined,
  theme?: Theme | null,
): string {
  if (!color) return "";
  return color.auto ? "transparent" : resolveColor(color, theme);
}

/** The CSS colour of a highlight's name; "" for "none" and for what is no such name. */
export function resolveHighlightColor(name: string | undefined): string {
  const hex = HIGHLIGHT_COLORS.get(name ?? "");
  return hex ? ensureHexPrefix(hex) : "";
}

/** Like `resolveHighlightColor`, but also takes the hexadecimal digits of a colour of one's own. */
export function resolveHighlightToCss(highlight: string): string {
  const hex = HIGHLIGHT_COLORS.get(highlight) ?? highlight;
  return hex ? ensureHexPrefix(hex) : "transparent";
}

export const ensureHexPrefix = (hex: string) => (hex.startsWith("#") ? hex : `#${hex}`);
