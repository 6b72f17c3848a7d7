import type { Node } from "prosemirror-model";
import { collectDocTextRange, type FlattenedText, getHitRange } from "../overlays/text/flattenText";
import type { TextRange } from "../overlays/text/textChange";
import { wholeWords } from "../overlays/text/wholeWords";
import { spellCheckService } from "./spellCheckService";

export interface Misspelling extends TextRange {
  word: string;
}

// The dictionaries know words in Latin letters only. An accent may be a character of its own.
const LETTERS =
  "[A-Za-z\\u00C0-\\u00D6\\u00D8-\\u00F6\\u00F8-\\u024F\\u0300-\\u036F\\u1E00-\\u1EFF]+";
const WORD_RE = new RegExp(wholeWords(`${LETTERS}(?:['’]${LETTERS})?`), "g");

/** Flattening and splitting so many takes a few milliseconds. */
const BLOCKS_AT_ONCE = 80;

/** In the order of the text. The author can write on while a whole book is checked. */
export async function extractWordsAsync(doc: Node): Promise<Misspelling[]> {
  const misspellings: Misspelling[][] = [];
  for (let start = 0; start < doc.childCount; start += BLOCKS_AT_ONCE) {
    const end = start + BLOCKS_AT_ONCE - 1;
    misspellings.push(await extractWordsFromRangeAsync(doc, start, end));
  }
  return misspellings.flat();
}

/** Those of the top-level blocks with these indices, both included. */
export const extractWordsFromRangeAsync = (doc: Node, fromBlockIdx: number, toBlockIdx: number) =>
  findMisspellings(collectDocTextRange(doc, fromBlockIdx, toBlockIdx));

export async function findMisspellings({
  combined,
  posMap,
}: FlattenedText): Promise<Misspelling[]> {
  const hits = [...combined.matchAll(WORD_RE)].filter(([word]) => word.length > 1);
  const words = [...new Set(hits.map(([word]) => word))];
  const results = await spellCheckService.checkBulk(words);
  const wrongWords = new Set(words.filter((_word, index) => !results[index]));
  return hits
    .filter(([word]) => wrongWords.has(word))
    .map(({ 0: word, index }) => ({ ...getHitRange(posMap, index, index + word.length), word }));
}
