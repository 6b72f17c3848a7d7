/*
 * Gives a component the author's own words, rendering it again when the kept list changes,
 * together with the operations that change the list and then announce it.
 */
import { useEffect, useSyncExternalStore } from "react";
import { emitPersonalDictionaryChanged, personalDictionary } from "./personalDictionary";
import { spellCheckService } from "./spellCheckService";

/** The author's own words, and what can be done with them. */
export function usePersonalDictionary() {
  const { subscribe, getSnapshot } = personalDictionary;
  const { value: words, isKept } = useSyncExternalStore(subscribe, getSnapshot);
  // The void keeps the promise from React, which expects an effect to return nothing or a cleanup
  // function.
  useEffect(() => void personalDictionary.load(), []);
  return { words, isKept, ...operations };
}

/**
 * Made once outside the hook, so the functions stay the same from one render to the next.
 */
const operations = {
  add(text: string): void {
    const word = text.trim();
    // Text such as " a " is too short once trimmed, and a word already listed changes and
    // announces nothing.
    if (word.length < 2 || spellCheckService.getPersonalDictionary().includes(word)) return;
    spellCheckService.addToPersonalDictionary(word);
    // Told after the change, so that listeners who read the list find the new word in it.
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
