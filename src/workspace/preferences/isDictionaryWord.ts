// Whatever spell checking finds can be added, so accents may stand anywhere and be characters of their own.
const LETTERS = "[A-Za-z\\u00C0-\\u024F\\u0300-\\u036F\\u1E00-\\u1EFF]+";
const DICT_WORD_RE = new RegExp(`^${LETTERS}(?:['’]${LETTERS})?$`);

/** Whether the personal dictionary takes it. */
export const isDictionaryWord = (word: string) => word.length > 1 && DICT_WORD_RE.test(word);

const REASONS: readonly [RegExp, string][] = [
  [/\s/, "Add one word at a time."],
  [
    /(?!\p{Script=Latin})\p{L}/u,
    "Only words in Latin letters are checked, so this one is never underlined.",
  ],
  [/\p{Pd}/u, "The parts of such a word are checked one by one. Add the part that is underlined."],
];

/** Why a word that the author has typed can't be added; null as long as it can. */
export function explainRefusal(word: string): string | null {
  if (word.length < 2 || isDictionaryWord(word)) return null;
  const reason = REASONS.find(([pattern]) => pattern.test(word))?.[1];
  return reason ?? "A word has only letters, and an apostrophe between them.";
}
