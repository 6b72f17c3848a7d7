import { escapeRegExp } from "../../../model/escapeRegExp";

// Letters, digits and accents of the scripts that part their words, as ranges: Unicode classes would
// take several times as long, and this runs over whole books.
const LATIN =
  "\\w\\u00AA\\u00B5\\u00BA\\u00C0-\\u00D6\\u00D8-\\u00F6\\u00F8-\\u036F\\u1E00-\\u1EFF";
const GREEK_AND_CYRILLIC = "\\u0370-\\u037D\\u0386\\u0388-\\u052F\\u1F00-\\u1FFC";
const ARMENIAN_AND_HEBREW = "\\u0531-\\u0556\\u0561-\\u0587\\u0591-\\u05BD\\u05D0-\\u05EA";
const ARABIC = "\\u0610-\\u061A\\u0620-\\u0669\\u066E-\\u06D3\\u06D5-\\u06DC\\u06DF-\\u06FF";
const INDIC = "\\u0900-\\u0963\\u0966-\\u096F\\u0971-\\u0DF3";

/** What words are made of, for use between the brackets of a pattern. */
const WORD_CHARACTERS = LATIN + GREEK_AND_CYRILLIC + ARMENIAN_AND_HEBREW + ARABIC + INDIC;

const WORD_CHARACTER = new RegExp(`^[${WORD_CHARACTERS}]`);

export const startsWithWord = (text: string): boolean => WORD_CHARACTER.test(text);

/** The pattern's source, found only where no letter, digit or underscore stands next to it. */
export const wholeWords = (source: string): string =>
  `(?<![${WORD_CHARACTERS}])(?:${source})(?![${WORD_CHARACTERS}])`;

/**
 * Finds any of the names, the longest one that fits, whatever the letter case and the shape of
 * apostrophes and spaces. Null without names; single letters are none.
 */
export function buildNamePattern(names: Iterable<string>): RegExp | null {
  const sources = [...new Set(names)]
    .filter((name) => name.length >= 2)
    .sort((a, b) => b.length - a.length)
    .map((name) => escapeRegExp(name).replace(/['’]/g, "['’]").replaceAll(" ", "[ \\u00A0]"));
  return sources.length > 0 ? new RegExp(wholeWords(sources.join("|")), "gi") : null;
}

/** The same for all ways in which the pattern finds a name: looks up what a hit stands for. */
export const toNameKey = (name: string): string =>
  name.toLowerCase().replaceAll("’", "'").replaceAll("\u00A0", " ");

/** "will" and "rose" are not Will and Rose. */
export function isLowerCase(text: string): boolean {
  const first = text.charAt(0);
  return first === first.toLowerCase() && first !== first.toUpperCase();
}
