import { Listeners } from "../../model/Listeners";

const PERSONAL_DICT_KEY = "quilldesk-spellcheck-personal-dictionary";

/** In the order in which the author added them. */
export function loadPersonalDictionary(): string[] {
  try {
    const words: unknown = JSON.parse(localStorage.getItem(PERSONAL_DICT_KEY) || "[]");
    return Array.isArray(words) ? words.filter((word) => typeof word === "string") : [];
  } catch {
    return []; // no storage, or no JSON in it
  }
}

export function savePersonalDictionary(words: readonly string[]): void {
  try {
    localStorage.setItem(PERSONAL_DICT_KEY, JSON.stringify(words));
  } catch {
    // The storage is full or closed: the words are right until the page closes.
  }
}

const listeners = new Listeners();

/** Gives back the function that ends it. */
export const onPersonalDictionaryChanged = listeners.add;

export const emitPersonalDictionaryChanged = () => listeners.tell();
