import { ensureHexPrefix, resolveColor, resolveHighlightColor } from "../../../model/colors";
import type { ColorValue } from "../../../model/formatting";
import type { Theme } from "../../../model/theme";

/** "highlight" knows colours by name as well, and none at all. */
export type ColorMode = "text" | "highlight" | "border";

export const STANDARD_COLORS = [
  { name: "Dark Red", hex: "C00000" },
  { name: "Red", hex: "FF0000" },
  { name: "Orange", hex: "FFC000" },
  { name: "Yellow", hex: "FFFF00" },
  { name: "Light Green", hex: "92D050" },
  { name: "Green", hex: "00B050" },
  { name: "Light Blue", hex: "00B0F0" },
  { name: "Blue", hex: "0070C0" },
  { name: "Dark Blue", hex: "002060" },
  { name: "Purple", hex: "7030A0" },
] as const;

/** Which picked colours a DOCX knows by name. Some of the names are painted in a slightly other colour. */
export const HIGHLIGHT_HEX_TO_NAME: ReadonlyMap<string, string> = new Map([
  ["FFFF00", "yellow"],
  ["00FF00", "green"],
  ["00FFFF", "cyan"],
  ["FF00FF", "magenta"],
  ["0000FF", "blue"],
  ["FF0000", "red"],
  ["00008B", "darkBlue"],
  ["008080", "darkCyan"],
  ["008000", "darkGreen"],
  ["800080", "darkMagenta"],
  ["8B0000", "darkRed"],
  ["808000", "darkYellow"],
  ["808080", "darkGray"],
  ["C0C0C0", "lightGray"],
  ["000000", "black"],
  ["FFFFFF", "white"],
]);

const SIX_DIGITS = /^[\dA-F]{6}$/i;

export const isHexColor = (text: string) => SIX_DIGITS.test(text);

export const withoutHash = (color: string) => color.replace(/^#/, "");

/** Null for a colour that has no name. */
export const mapHexToHighlightName = (color: string) =>
  HIGHLIGHT_HEX_TO_NAME.get(withoutHash(color).toUpperCase()) ?? null;

const LIGHT_LUMA = 230;

/** Whether a colour needs an outline to be seen on white. */
export function isLightColor(color: string): boolean {
  const hex = withoutHash(color);
  if (!isHexColor(hex)) return false;
  const [red, green, blue] = [0, 2, 4].map((start) =>
    Number.parseInt(hex.slice(start, start + 2), 16),
  );
  return (299 * (red ?? 0) + 587 * (green ?? 0) + 114 * (blue ?? 0)) / 1000 > LIGHT_LUMA;
}

/** Whether `value` is the colour of a cell, whatever the two are called. */
export function isSelectedCell(
  value: ColorValue | string | undefined,
  cellHex: string,
  theme?: Theme | null,
): boolean {
  if (!value) return false;
  const color = typeof value === "string" ? value : resolveColor(value, theme);
  return withoutHash(color).toUpperCase() === cellHex.toUpperCase();
}

/** What a picker shows as its present colour: CSS. */
export function resolveCurrentColor(
  value: ColorValue | string | undefined,
  mode: ColorMode,
  theme?: Theme | null,
): string {
  if (!value) return mode === "highlight" ? "transparent" : "#000000";
  if (typeof value !== "string") return resolveColor(value, theme);
  if (mode !== "highlight") return ensureHexPrefix(value);
  return (
    resolveHighlightColor(value) || (value === "none" ? "transparent" : ensureHexPrefix(value))
  );
}
