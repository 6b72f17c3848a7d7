export const COLOR_SLOTS = [
  "dk1",
  "lt1",
  "dk2",
  "lt2",
  "accent1",
  "accent2",
  "accent3",
  "accent4",
  "accent5",
  "accent6",
  "hlink",
  "folHlink",
] as const;
export type ColorSlot = (typeof COLOR_SLOTS)[number];

/** Hex digits without "#". */
export type ColorScheme = Readonly<Record<ColorSlot, string>>;

/** Typeface names, "" where the theme gives none. */
export type ThemeFont = Readonly<{
  latin: string;
  ea: string;
  cs: string;
  /** By script tag as the theme writes it, such as Jpan. */
  fonts: ReadonlyMap<string, string>;
}>;

export type Theme = Readonly<{
  name: string;
  colorScheme: ColorScheme;
  fontScheme: Readonly<{ majorFont: ThemeFont; minorFont: ThemeFont }>;
}>;
