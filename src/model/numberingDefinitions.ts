import type { ParagraphFormatting, TextFormatting } from "./formatting";

/** How many a list has; the first one is 0. */
export const LIST_LEVELS = 9;

export type ListLevel = Readonly<{
  ilvl: number;
  numFmt: string;
  /** The marker's pattern, with %1 to %9 for the numbers of the levels; or the bullet. */
  lvlText: string;
  start?: number;
  lvlJc?: "left" | "center" | "right";
  suffix?: "tab" | "space" | "nothing";
  isLgl?: boolean;
  lvlRestart?: number;
  legacy?: Readonly<{ legacy: boolean; legacySpace?: number; legacyIndent?: number }>;
  pPr?: ParagraphFormatting;
  rPr?: TextFormatting;
}>;

export type AbstractNumbering = Readonly<{
  abstractNumId: number;
  levels: readonly ListLevel[];
  multiLevelType?: "hybridMultilevel" | "multilevel" | "singleLevel";
  name?: string;
  numStyleLink?: string;
  styleLink?: string;
}>;

export type LevelOverride = Readonly<{ ilvl: number; startOverride?: number; lvl?: ListLevel }>;

export type NumberingInstance = Readonly<{
  numId: number;
  abstractNumId: number;
  levelOverrides?: readonly LevelOverride[];
}>;

export type NumberingDefinitions = Readonly<{
  abstractNums: readonly AbstractNumbering[];
  nums: readonly NumberingInstance[];
}>;
