import { escapeRegExp } from "../../../model/escapeRegExp";

export interface FindOptions {
  matchCase: boolean;
  /** Letters of the English alphabet, digits and the underscore make a word. */
  matchWholeWord: boolean;
}

export const createDefaultFindOptions = (): FindOptions => ({
  matchCase: false,
  matchWholeWord: false,
});

type FindAll = (content: string) => { start: number; end: number }[];

/** Where the text stands in `content`, from left to right; `end` is behind its last letter. */
export const findAllMatches = (content: string, searchText: string, options: FindOptions) =>
  createFinder(searchText, options)(content);

/** The same for whoever looks through many contents. */
export function createFinder(searchText: string, options: FindOptions): FindAll {
  const [first, ...others] = createPatterns(searchText, options);
  return (content) => {
    if (!content || !first) return [];
    return Array.from(content.matchAll(first)).flatMap(({ index, 0: text }) => {
      let end = index + text.length;
      for (const pattern of others) {
        pattern.lastIndex = end;
        if (!pattern.test(content)) return [];
        end = pattern.lastIndex;
      }
      return { start: index, end };
    });
  };
}

/** Characters that one key stands for. */
const ALIKE = ["'‘’", '"“”', "-\u2011", " \u00a0"];

/** A selected paragraph can be looked for as well, and the browser takes no pattern of some thousand letters. */
const LETTERS_PER_PATTERN = 500;

/**
 * Patterns that find the text as it is written, one behind the other: none of its characters has a meaning of
 * its own.
 */
function createPatterns(searchText: string, { matchCase, matchWholeWord }: FindOptions): RegExp[] {
  const letters = Array.from(searchText, (letter) => {
    const alike = ALIKE.find((characters) => characters.includes(letter));
    return alike ? `[${alike}]` : escapeRegExp(letter);
  });
  const edge = matchWholeWord ? "\\b" : "";
  const patterns: RegExp[] = [];
  for (let start = 0; start < letters.length; start += LETTERS_PER_PATTERN) {
    const end = start + LETTERS_PER_PATTERN;
    const literal = letters.slice(start, end).join(SOFT_HYPHEN);
    const pattern =
      (start === 0 ? edge : SOFT_HYPHEN) + literal + (end >= letters.length ? edge : "");
    patterns.push(new RegExp(pattern, (start === 0 ? "g" : "y") + (matchCase ? "" : "i")));
  }
  return patterns;
}

/** Not seen within a line. */
const SOFT_HYPHEN = "\u00ad?";
