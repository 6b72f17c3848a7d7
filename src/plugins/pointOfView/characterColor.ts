import { remember } from "../../model/remember";
import { type CharacterNames, NOBODY } from "./countMentions";

/** Less far apart, in degrees, the eye takes one colour for another. */
const DISTINCT_HUES = 20;

/**
 * A colour for each character, by its id: that of the id itself, unless one before it has nearly the same. So
 * nobody's colour changes when somebody joins them.
 */
export const colorCharacters = remember((names: CharacterNames): ReadonlyMap<string, string> => {
  const hues: number[] = [];
  const isTaken = (hue: number) =>
    hues.some((other) => Math.abs(((hue - other + 540) % 360) - 180) < DISTINCT_HUES);
  const ids = new Set(names.values());
  ids.delete(NOBODY);
  return new Map(
    [...ids].map((id) => {
      const own = hueOf(id);
      const hue = isTaken(own) ? findWidestGap(hues) : own;
      hues.push(hue);
      return [id, hue === own ? stringToColor(id) : toColor(hue)];
    }),
  );
});

/** The hue in its middle. */
function findWidestGap(hues: readonly number[]): number {
  const sorted = hues.toSorted((one, other) => one - other);
  const gaps = sorted.map((from, index) => ({
    from,
    width: (sorted[index + 1] ?? sorted[0]! + 360) - from,
  }));
  const { from, width } = gaps.reduce((widest, gap) => (gap.width > widest.width ? gap : widest));
  return Math.round(from + width / 2) % 360;
}

/** Always the same colour for the same text. Saturation and lightness are percentages. */
export const stringToColor = (text: string, saturation?: number, lightness?: number): string =>
  toColor(hueOf(text), saturation, lightness);

const toColor = (hue: number, saturation = 70, lightness = 60) =>
  `hsl(${hue}, ${saturation}%, ${lightness}%)`;

function hueOf(text: string): number {
  let hash = 0;
  for (let index = 0; index < text.length; index++) {
    hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  }
  return ((hash % 360) + 360) % 360;
}

/** For a colour of `stringToColor`; any other gives a grey. */
export function colorWithAlpha(color: string, alpha: number): string {
  const parts = /^hsl\((\d+), (\d+)%, (\d+)%\)$/.exec(color);
  if (!parts) return `rgba(128, 128, 128, ${alpha})`;
  const [, hue, saturation, lightness] = parts;
  return `hsla(${hue}, ${saturation}%, ${lightness}%, ${alpha})`;
}
