/*
 * Supplies the alignment and line spacing choices and the starting state of a list as plain data.
 * The alignment table is built once, when the module loads, and its literal values form the
 * `Alignment` type, so a new row widens that type too.
 */
import { describeShortcut } from "../../../ui/shortcuts";

export const ALIGNMENT_OPTIONS = [
  alignment("left", "Align Left", "format_align_left", "Mod-l"),
  alignment("center", "Center", "format_align_center", "Mod-e"),
  alignment("right", "Align Right", "format_align_right", "Mod-r"),
  alignment("both", "Justify", "format_align_justify", "Mod-j"),
] as const;

/**
 * Must stay a function declaration: hoisting lets the table above call it while the module loads.
 * `Value` keeps a literal such as "both" from widening to string.
 */
function alignment<Value extends string>(
  value: Value,
  label: string,
  iconName: string,
  keys: string,
) {
  return { value, label, iconName, keys, shortcut: describeShortcut(keys) };
}

export type Alignment = (typeof ALIGNMENT_OPTIONS)[number]["value"];

export interface LineSpacingOption {
  label: string;
  /** In lines. */
  value: number;
  /** In 240ths of a line, as a paragraph keeps it. */
  twipsValue: number;
}

/**
 * The two numbers of a row must agree: 1.15 × 240 = 276.
 */
export const DEFAULT_OPTIONS: readonly LineSpacingOption[] = [
  { label: "Single", value: 1, twipsValue: 240 },
  { label: "1.15", value: 1.15, twipsValue: 276 },
  { label: "1.5", value: 1.5, twipsValue: 360 },
  { label: "Double", value: 2, twipsValue: 480 },
];

/** The list around the selection. */
export interface ListState {
  type: "none" | "bullet" | "numbered";
  /** 0 is the outermost. */
  level: number;
  isInList: boolean;
  numId?: number;
}

export const createDefaultListState = (): ListState => ({
  type: "none",
  level: 0,
  isInList: false,
});
