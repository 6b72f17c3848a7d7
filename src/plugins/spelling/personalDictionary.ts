import { Listeners } from "../../model/Listeners";
import { keepStored, readStored } from "../../services/pageStorage";

const PERSONAL_DICT_KEY = "quilldesk-spellcheck-personal-dictionary";

/** In the order in which the author added them. */
export function loadPersonalDictionary(): string[] {
  const words = readStored(PERSONAL_DICT_KEY);
  return Array.isArray(words) ? words.filter((word) => typeof word === "string") : [];
}

export const savePersonalDictionary = (words: readonly string[]) =>
  keepStored(PERSONAL_DICT_KEY, words);

const listeners = new Listeners();

/** Gives back the function that ends it. */
export const onPersonalDictionaryChanged = listeners.add;

export const emitPersonalDictionaryChanged = () => listeners.tell();
