/*
 * Lists the grounds on which the map's notes can lie and finds one by its stored value. The list
 * serves both as the offer and as the source of the fallback, so its first entry has a double
 * role.
 */
import blueprint from "./backgrounds/blueprint.svg";
import chalkboard from "./backgrounds/chalkboard.svg";
import cork from "./backgrounds/cork.svg";
import desktop from "./backgrounds/desktop.svg";
import grid from "./backgrounds/grid.svg";
import linen from "./backgrounds/linen.svg";
import parchment from "./backgrounds/parchment.svg";
import sky from "./backgrounds/sky.svg";

export interface WorldMapBackground {
  value: string;
  label: string;
  /** Shows under the picture, and in its place when there is none. */
  base: string;
  image?: string;
  /**
   * Left out for light grounds rather than set to false.
   */
  isDark?: true;
}

/** What the notes can lie on, in the order in which it is offered. */
export const WORLD_MAP_BG_OPTIONS: readonly WorldMapBackground[] = [
  { value: "grid", label: "Grid", base: "#f3f4f6", image: grid },
  { value: "cork", label: "Cork", base: "#c2956b", image: cork },
  { value: "desktop", label: "Desktop", base: "#3d2817", image: desktop, isDark: true },
  { value: "sky", label: "Sky", base: "#bae6fd", image: sky },
  { value: "plain", label: "Plain", base: "#ffffff" },
  { value: "parchment", label: "Parchment", base: "#e8d9b0", image: parchment },
  { value: "blueprint", label: "Blueprint", base: "#0c3b6e", image: blueprint, isDark: true },
  { value: "chalkboard", label: "Chalkboard", base: "#1f2a24", image: chalkboard, isDark: true },
  { value: "linen", label: "Linen", base: "#f5f1e8", image: linen },
];

/**
 * An undefined or unknown value gives the first option, now "grid"; putting another entry first
 * changes that default too. The assertion holds as long as the list is not empty.
 */
export const findWorldMapBackground = (value: string | undefined): WorldMapBackground =>
  WORLD_MAP_BG_OPTIONS.find((option) => option.value === value) ?? WORLD_MAP_BG_OPTIONS[0]!;
