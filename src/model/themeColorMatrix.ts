import { applyShade, applyTint } from "./colorArithmetic";
import { DEFAULT_THEME_COLORS } from "./colors";
import type { ColorScheme, ColorSlot } from "./theme";

/** One colour that a picker offers; `tint` or `shade` is what a `ColorValue` stores for it. */
export type ThemeMatrixCell = Readonly<{
  /** Without "#". */
  hex: string;
  themeSlot: ColorSlot;
  label: string;
  tint?: string;
  shade?: string;
}>;

export const THEME_MATRIX_COLUMNS: readonly Readonly<{ slot: ColorSlot; name: string }>[] = [
  { slot: "lt1", name: "Background 1" },
  { slot: "dk1", name: "Text 1" },
  { slot: "lt2", name: "Background 2" },
  { slot: "dk2", name: "Text 2" },
  { slot: "accent1", name: "Accent 1" },
  { slot: "accent2", name: "Accent 2" },
  { slot: "accent3", name: "Accent 3" },
  { slot: "accent4", name: "Accent 4" },
  { slot: "accent5", name: "Accent 5" },
  { slot: "accent6", name: "Accent 6" },
];

// A stored tint names the share of the colour that stays, so 80% lighter is 20% of 255, "33".
export const THEME_MATRIX_ROWS = [
  { type: "base", value: 0, hexValue: "", labelSuffix: "" },
  { type: "tint", value: 0.8, hexValue: "33", labelSuffix: ", Lighter 80%" },
  { type: "tint", value: 0.6, hexValue: "66", labelSuffix: ", Lighter 60%" },
  { type: "tint", value: 0.4, hexValue: "99", labelSuffix: ", Lighter 40%" },
  { type: "shade", value: 0.75, hexValue: "BF", labelSuffix: ", Darker 25%" },
  { type: "shade", value: 0.5, hexValue: "80", labelSuffix: ", Darker 50%" },
] as const;

/** The rows of the picker, from the plain theme colours down to the darkest. */
export function generateThemeTintShadeMatrix(
  colorScheme: ColorScheme = DEFAULT_THEME_COLORS,
): readonly (readonly ThemeMatrixCell[])[] {
  return THEME_MATRIX_ROWS.map((row) =>
    THEME_MATRIX_COLUMNS.map(({ slot, name }) => {
      const base = colorScheme[slot] || DEFAULT_THEME_COLORS[slot];
      const cell = { themeSlot: slot, label: name + row.labelSuffix };
      if (row.type === "tint") {
        return { ...cell, hex: applyTint(base, row.value), tint: row.hexValue };
      }
      if (row.type === "shade") {
        return { ...cell, hex: applyShade(base, row.value), shade: row.hexValue };
      }
      return { ...cell, hex: base.toUpperCase() };
    }),
  );
}
