export interface Word {
  /** As written, without an ending such as "’s" or "’ll". */
  text: string;
  /** What stands between the word before and this one. */
  gap: string;
  /** Whether it is written with "’s" or the like. */
  hasEnding: boolean;
  /** Where it begins in the paragraph. */
  start: number;
}

// "O’Neil" is one word; "d’Artagnan" and "l’Angleterre" are two.
const WORD =
  /((?:[DO]['’](?=\p{Lu}))?\p{L}[\p{L}\p{M}\p{N}]*(?:-\p{L}[\p{L}\p{M}]*)*)(['’]\p{Ll}+)?/gu;

export function readWords(paragraph: string): Word[] {
  const words: Word[] = [];
  let end = 0;
  for (const match of paragraph.matchAll(WORD)) {
    const [whole, text = "", ending] = match;
    // "Mr." stands before a fixed space in well-set books.
    const gap = paragraph.slice(end, match.index).replace(/[\u00A0\u202F]/g, " ");
    words.push({ text, gap, hasEnding: ending !== undefined, start: match.index });
    end = match.index + whole.length;
  }
  return words;
}

/** Written large throughout it may be anything: a shout, a heading, "I". */
export const isCapitalized = ({ text }: Word): boolean =>
  /^\p{Lu}/u.test(text) && text !== text.toUpperCase();
