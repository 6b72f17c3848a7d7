import { Listeners } from "../../model/Listeners";
import { KeptValue } from "../../services/KeptValue";

/** In the order in which the author added them. */
export const personalDictionary = new KeptValue<readonly string[]>(
  "quilldesk-spellcheck-personal-dictionary",
  (words) => (Array.isArray(words) ? words.filter((word) => typeof word === "string") : []),
);

/** What is there so far, until the dictionary has been loaded. */
export const loadPersonalDictionary = () => personalDictionary.getSnapshot().value;

export const savePersonalDictionary = (words: readonly string[]): void =>
  personalDictionary.change(() => words);

const listeners = new Listeners();

/** Gives back the function that ends it. */
export const onPersonalDictionaryChanged = listeners.add;

export const emitPersonalDictionaryChanged = () => listeners.tell();
