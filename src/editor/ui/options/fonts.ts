export interface FontOption {
  /** What is shown, and what is applied to the text. */
  name: string;
  /** Draws the entry in its own face. */
  fontFamily: string;
  category: (typeof FONT_GROUPS)[number]["category"];
}

export const FONT_GROUPS = [
  { category: "sans-serif", label: "Sans Serif" },
  { category: "serif", label: "Serif" },
  { category: "monospace", label: "Monospace" },
] as const;

export const DEFAULT_FONTS: readonly FontOption[] = [
  { name: "Arial", fontFamily: "Arial, Helvetica, sans-serif", category: "sans-serif" },
  { name: "Calibri", fontFamily: '"Calibri", Arial, sans-serif', category: "sans-serif" },
  { name: "Helvetica", fontFamily: "Helvetica, Arial, sans-serif", category: "sans-serif" },
  { name: "Verdana", fontFamily: "Verdana, Geneva, sans-serif", category: "sans-serif" },
  { name: "Open Sans", fontFamily: '"Open Sans", sans-serif', category: "sans-serif" },
  { name: "Roboto", fontFamily: "Roboto, sans-serif", category: "sans-serif" },
  { name: "Times New Roman", fontFamily: '"Times New Roman", Times, serif', category: "serif" },
  { name: "Georgia", fontFamily: "Georgia, serif", category: "serif" },
  { name: "Cambria", fontFamily: "Cambria, Georgia, serif", category: "serif" },
  { name: "Garamond", fontFamily: "Garamond, serif", category: "serif" },
  { name: "Courier New", fontFamily: '"Courier New", Courier, monospace', category: "monospace" },
  { name: "Consolas", fontFamily: "Consolas, monospace", category: "monospace" },
];

/** What a picker shows for a font's name or a whole list of families. */
export function displayFontName(value: string, fonts: readonly FontOption[]): string {
  const name = value.toLowerCase();
  const font = fonts.find((each) => each.fontFamily === value || each.name.toLowerCase() === name);
  return font?.name ?? value;
}

/** The first family of a list such as `"Times New Roman", Times, serif`. */
export const firstFontFamily = (fontFamily: string) =>
  (fontFamily.split(",")[0] ?? "").trim().replace(/^["']|["']$/g, "");
