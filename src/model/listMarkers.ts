import type { NumberingMap } from "./numberingMap";
import type { Paragraph } from "./paragraph";

/**
 * The last number given at each of a list's nine levels, by `numId`; null where none was given
 * since the last item of a higher level. One such map serves one run of blocks.
 */
export type ListCounters = Map<number, (number | null)[]>;

const LEVELS = 9;

/** The paragraph with its marker as it is shown; one outside lists comes back as it is. */
export function computeListMarker(
  paragraph: Paragraph,
  numbering: NumberingMap | undefined,
  listCounters: ListCounters,
): Paragraph {
  const { listRendering } = paragraph;
  if (!listRendering || !numbering) return paragraph;
  const marker = nextListMarker(listRendering, numbering, listCounters);
  return marker === null
    ? paragraph
    : { ...paragraph, listRendering: { ...listRendering, marker } };
}

/** Counts one more item of a list and gives its marker, or null when the list has no such level. */
export function nextListMarker(
  { numId, level }: Readonly<{ numId: number; level: number }>,
  numbering: NumberingMap,
  listCounters: ListCounters,
): string | null {
  const definition = numId === 0 ? undefined : numbering.getLevel(numId, level);
  if (!definition || level < 0 || level >= LEVELS) return null;

  const counters = listCounters.get(numId) ?? new Array<number | null>(LEVELS).fill(null);
  listCounters.set(numId, counters);
  const last = counters[level] ?? null;
  counters[level] = last === null ? (definition.start ?? 1) : last + 1;
  counters.fill(null, level + 1);

  if (definition.numFmt === "bullet") return convertBulletToUnicode(definition.lvlText);
  let marker = definition.lvlText;
  for (let upper = 0; upper <= level; upper++) {
    marker = marker.replace(`%${upper + 1}`, () =>
      formatNumber(counters[upper] ?? 0, numbering.getLevel(numId, upper)?.numFmt ?? "decimal"),
    );
  }
  return marker;
}

export function formatNumber(value: number, numFmt: string): string {
  switch (numFmt) {
    case "lowerLetter":
      return letter("a", value);
    case "upperLetter":
      return letter("A", value);
    case "lowerRoman":
      return toRoman(value).toLowerCase();
    case "upperRoman":
      return toRoman(value);
    case "bullet":
      return "•";
    default:
      return String(value);
  }
}

/** Begins again with the first letter after the last. */
const letter = (first: string, value: number) =>
  String.fromCharCode(first.charCodeAt(0) + ((value - 1) % 26));

const ROMAN_NUMERALS = [
  [1000, "M"],
  [900, "CM"],
  [500, "D"],
  [400, "CD"],
  [100, "C"],
  [90, "XC"],
  [50, "L"],
  [40, "XL"],
  [10, "X"],
  [9, "IX"],
  [5, "V"],
  [4, "IV"],
  [1, "I"],
] as const;

/** In capitals; "" for 0 and below. */
export function toRoman(value: number): string {
  let rest = value;
  let roman = "";
  for (const [worth, numeral] of ROMAN_NUMERALS) {
    for (; rest >= worth; rest -= worth) roman += numeral;
  }
  return roman;
}

// Lists name their bullets by the codes of symbol fonts, which other fonts show as letters.
const BULLETS = new Map([
  ["\u00b7", "•"],
  ["\uf0b7", "•"],
  ["•", "•"],
  ["o", "○"],
  ["q", "○"],
  ["\uf06f", "○"],
  ["○", "○"],
  ["§", "■"],
  ["n", "■"],
  ["\uf06e", "■"],
  ["\uf0a7", "■"],
  ["■", "■"],
  ["\u00fc", "✓"],
  ["\u00a8", "✓"],
  ["\u00fb", "✓"],
  ["\u00fe", "✓"],
  ["\uf0fc", "✓"],
  ["u", "◆"],
  ["◆", "◆"],
  ["v", "❖"],
  ["●", "●"],
  ["□", "□"],
  ["◇", "◇"],
  ["–", "–"],
  ["—", "—"],
  [">", ">"],
  ["-", "-"],
]);

export function convertBulletToUnicode(bulletChar: string): string {
  const bullet = BULLETS.get(bulletChar.charAt(0));
  if (bullet) return bullet;
  const isUnprintable = /^(\s*$|[\ue000-\uf8ff]|\p{Cc})/u.test(bulletChar);
  return isUnprintable ? "•" : bulletChar;
}
