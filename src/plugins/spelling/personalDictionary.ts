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

const listeners = new Set<() => void>();

/** Gives back the function that ends it. */
export function onPersonalDictionaryChanged(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function emitPersonalDictionaryChanged(): void {
  for (const listener of listeners) listener();
}
