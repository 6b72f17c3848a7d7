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

/** Where the text stands in `content`, from left to right; `end` is behind its last letter. */
export function findAllMatches(
  content: string,
  searchText: string,
  options: FindOptions,
): { start: number; end: number }[] {
  if (!content || !searchText) return [];
  return Array.from(content.matchAll(createPattern(searchText, options)), ({ index, 0: text }) => ({
    start: index,
    end: index + text.length,
  }));
}

/** Characters that one key stands for. */
const ALIKE = ["'‘’", '"“”', "-\u2011", " \u00a0"];

/** Finds the text as it is written: none of its characters has a meaning of its own. */
function createPattern(searchText: string, { matchCase, matchWholeWord }: FindOptions) {
  const letters = Array.from(searchText, (letter) => {
    const alike = ALIKE.find((characters) => characters.includes(letter));
    return alike ? `[${alike}]` : escapeRegExp(letter);
  });
  const literal = letters.join("\u00ad?"); // soft hyphens are not seen within a line
  return new RegExp(matchWholeWord ? `\\b${literal}\\b` : literal, matchCase ? "g" : "gi");
}
