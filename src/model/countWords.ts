/** The words of a text: what stands between white space. */
export function countWords(text: string): number {
  // Runs over whole books: a pattern would make a string of every word.
  let count = 0;
  let isInWord = false;
  for (let index = 0; index < text.length; index++) {
    const isSpace = isWhiteSpace(text.charCodeAt(index));
    if (isInWord && isSpace) count++;
    isInWord = !isSpace;
  }
  return isInWord ? count + 1 : count;
}

export const isWhiteSpace = (code: number) =>
  code <= 0x20 ||
  code === 0xa0 ||
  (code >= 0x2000 && code <= 0x200a) ||
  [0x1680, 0x2028, 0x2029, 0x202f, 0x205f, 0x3000, 0xfeff].includes(code);
