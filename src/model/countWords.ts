/** The words of a text: what stands between white space, and each Chinese or Japanese character. */
export function countWords(text: string): number {
  // Runs over whole books: a pattern would make a string of every word.
  let count = 0;
  let isInWord = false;
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    if (code >= 0x3040 && code < 0xa000) return countEastAsianWords(text);
    const isSpace = isWhiteSpace(code);
    if (isInWord && isSpace) count++;
    isInWord = !isSpace;
  }
  return isInWord ? count + 1 : count;
}

const CHARACTER = "[\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}]";
/** Between the characters a word begins with its first letter: “OK” is one, and 。 is none. */
const EAST_ASIAN_WORD = new RegExp(`${CHARACTER}|[\\p{L}\\p{N}](?:(?!${CHARACTER})\\S)*`, "gu");

const countEastAsianWords = (text: string) => text.match(EAST_ASIAN_WORD)?.length ?? 0;

const isWhiteSpace = (code: number) =>
  code <= 0x20 ||
  code === 0xa0 ||
  (code >= 0x2000 && code <= 0x200a) ||
  [0x1680, 0x2028, 0x2029, 0x202f, 0x205f, 0x3000, 0xfeff].includes(code);
