import type { Node } from "prosemirror-model";
import { remember } from "../../../model/remember";
import { getBlockText } from "./flattenText";

/** What stands between white space. */
export const countWords = remember((paragraph: Node) => countInText(getBlockText(paragraph)));

// Runs over whole books: a pattern would make a string of every word.
function countInText(text: string): number {
  let count = 0;
  let isInWord = false;
  for (let index = 0; index < text.length; index++) {
    const isSpace = isWhiteSpace(text.charCodeAt(index));
    if (isInWord && isSpace) count++;
    isInWord = !isSpace;
  }
  return isInWord ? count + 1 : count;
}

/** Also what stands for a line break, a tab or a picture. */
const isWhiteSpace = (code: number) =>
  code <= 0x20 ||
  code === 0xa0 ||
  (code >= 0x2000 && code <= 0x200a) ||
  [0x1680, 0x2028, 0x2029, 0x202f, 0x205f, 0x3000, 0xfeff, 0xfffc].includes(code);
