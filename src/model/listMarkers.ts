import { LIST_LEVELS } from "./numberingDefinitions";
import type { NumberingMap } from "./numberingMap";
import { spellOut, toOrdinal } from "./numberWords";
import type { Paragraph } from "./paragraph";

/** How far the lists have been counted. One such record serves one run of blocks. */
export interface ListCounters {
  /**
   * The last number given at each of nine levels, by the definition that lists share; null where none
   * was given since the last item of a higher level.
   */
  numbers: Map<number, (number | null)[]>;
  /** Levels of lists that start anew, once they have. */
  restarted: Set<string>;
}

export const createListCounters = (): ListCounters => ({
  numbers: new Map(),
  restarted: new Set(),
});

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
  { numbers, restarted }: ListCounters,
): string | null {
  const definition = numId === 0 ? undefined : numbering.getLevel(numId, level);
  const sequence = numbering.getSequence(numId);
  if (!definition || !sequence || level < 0 || level >= LIST_LEVELS) return null;

  const { definitionId, restarts } = sequence;
  const counters = numbers.get(definitionId) ?? new Array<number | null>(LIST_LEVELS).fill(null);
  numbers.set(definitionId, counters);
  const place = `${numId} ${level}`;
  const isRestart = restarts.includes(level) && !restarted.has(place);
  if (isRestart) restarted.add(place);
  const last = isRestart ? null : (counters[level] ?? null);
  counters[level] = last === null ? (definition.start ?? 1) : last + 1;
  for (let lower = level + 1; lower < LIST_LEVELS; lower++) {
    if (counters[lower] === null) continue; // as are nearly all, at every item of the book
    // Chapters may count on from part to part.
    const { lvlRestart = LIST_LEVELS } = numbering.getLevel(numId, lower) ?? {};
    if (level < lvlRestart) counters[lower] = null;
  }
  // Where items above are missing, they count as if they were there.
  for (let upper = 0; upper < level; upper++) {
    counters[upper] ??= numbering.getLevel(numId, upper)?.start ?? 1;
  }

  if (definition.numFmt === "bullet") return convertBulletToUnicode(definition.lvlText);
  let marker = definition.lvlText;
  for (let upper = 0; upper <= level; upper++) {
    const { numFmt = "decimal" } = numbering.getLevel(numId, upper) ?? {};
    // Under "Part II" a section can be 2.1.
    const shownFormat = definition.isLgl ? "decimal" : numFmt;
    marker = marker.replace(`%${upper + 1}`, () => formatNumber(counters[upper] ?? 0, shownFormat));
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
    case "decimalZero":
      return String(value).padStart(2, "0");
    case "ordinal":
      return toOrdinal(value);
    case "cardinalText":
    case "ordinalText":
      return spellOut(value, numFmt === "ordinalText");
    case "bullet":
      return "•";
    case "none":
      return "";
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
