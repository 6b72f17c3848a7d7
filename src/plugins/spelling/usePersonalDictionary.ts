import { useEffect, useState } from "react";
import { emitPersonalDictionaryChanged, onPersonalDictionaryChanged } from "./personalDictionary";
import { spellCheckService } from "./spellCheckService";

/** The author's own words, and what can be done with them. */
export function usePersonalDictionary() {
  const [words, setWords] = useState(spellCheckService.getPersonalDictionary);
  useEffect(
    () => onPersonalDictionaryChanged(() => setWords(spellCheckService.getPersonalDictionary())),
    [],
  );
  return { words, ...operations };
}

const operations = {
  add(text: string): void {
    const word = text.trim();
    if (word.length < 2 || spellCheckService.getPersonalDictionary().includes(word)) return;
    spellCheckService.addToPersonalDictionary(word);
    emitPersonalDictionaryChanged();
  },
  remove(word: string): void {
    spellCheckService.removeFromPersonalDictionary(word);
    emitPersonalDictionaryChanged();
  },
  clear(): void {
    spellCheckService.clearPersonalDictionary();
    emitPersonalDictionaryChanged();
  },
};
