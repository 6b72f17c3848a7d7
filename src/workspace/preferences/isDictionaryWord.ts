// Whatever spell checking finds can be added, so accents may stand anywhere and be characters of their own.
const LETTERS = "[A-Za-z\\u00C0-\\u024F\\u0300-\\u036F\\u1E00-\\u1EFF]+";
const DICT_WORD_RE = new RegExp(`^${LETTERS}(?:['’]${LETTERS})?$`);

/** Whether the personal dictionary takes it. */
export const isDictionaryWord = (word: string) => word.length > 1 && DICT_WORD_RE.test(word);
