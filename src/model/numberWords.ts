/**
 * Writes whole numbers as English words or as digits with an ordinal ending. Words are built by
 * recursion from the largest unit down, with the ordinal form handed on only to the last part;
 * numbers outside the range for words fall back to digits. Each row here holds the cardinal and
 * the ordinal, and its index is the number itself.
 */
const ONES = [
  ["", ""],
  ["one", "first"],
  ["two", "second"],
  ["three", "third"],
  ["four", "fourth"],
  ["five", "fifth"],
  ["six", "sixth"],
  ["seven", "seventh"],
  ["eight", "eighth"],
  ["nine", "ninth"],
  ["ten", "tenth"],
  ["eleven", "eleventh"],
  ["twelve", "twelfth"],
  ["thirteen", "thirteenth"],
  ["fourteen", "fourteenth"],
  ["fifteen", "fifteenth"],
  ["sixteen", "sixteenth"],
  ["seventeen", "seventeenth"],
  ["eighteen", "eighteenth"],
  ["nineteen", "nineteenth"],
] as const;
/**
 * Begins at twenty, so the index is the tens digit less 2.
 */
const TENS = "twenty thirty forty fifty sixty seventy eighty ninety".split(" ");
const MOST = 9999;

/** "Twenty-one", or "Twenty-first" as an ordinal; digits where nobody would read the words. */
export function spellOut(value: number, isOrdinal: boolean): string {
  if (value < 1 || value > MOST) return isOrdinal ? toOrdinal(value) : String(value);
  const words = spell(value, isOrdinal ? 1 : 0);
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** Only the last word of an ordinal is one. */
function spell(value: number, form: 0 | 1): string {
  // The larger unit must come first. 1112 as an ordinal splits into "one thousand" and 112, then
  // "one hundred" and 12, which ends it with "twelfth".
  for (const [worth, name] of [
    [1000, "thousand"],
    [100, "hundred"],
  ] as const) {
    if (value < worth) continue;
    const rest = value % worth;
    const words = `${spell(Math.floor(value / worth), 0)} ${name}`;
    // With nothing left over, the unit itself takes the ending: 2000 gives "two thousandth".
    return rest ? `${words} ${spell(rest, form)}` : words + (form ? "th" : "");
  }
  if (value < ONES.length) return ONES[value]?.[form] ?? "";
  const tens = TENS[Math.floor(value / 10) - 2] ?? "";
  if (value % 10) return `${tens}-${spell(value % 10, form)}`;
  return form ? tens.replace(/y$/, "ieth") : tens;
}

/** "21st". */
export function toOrdinal(value: number): string {
  // Looks at the tens digit, so 11 to 13 and 112 alike take "th".
  const isTeen = Math.floor(value / 10) % 10 === 1;
  // Index 0 gives an empty string and 4 to 9 give undefined; both fall through to "th".
  return `${value}${(!isTeen && ["", "st", "nd", "rd"][value % 10]) || "th"}`;
}
