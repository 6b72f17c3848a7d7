export const ALIGNMENT_OPTIONS = [
  { value: "left", label: "Align Left", iconName: "format_align_left", keys: "Mod-l" },
  { value: "center", label: "Center", iconName: "format_align_center", keys: "Mod-e" },
  { value: "right", label: "Align Right", iconName: "format_align_right", keys: "Mod-r" },
  { value: "both", label: "Justify", iconName: "format_align_justify", keys: "Mod-j" },
] as const;

export type Alignment = (typeof ALIGNMENT_OPTIONS)[number]["value"];

export interface LineSpacingOption {
  label: string;
  /** In lines. */
  value: number;
  /** In 240ths of a line, as a paragraph keeps it. */
  twipsValue: number;
}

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
