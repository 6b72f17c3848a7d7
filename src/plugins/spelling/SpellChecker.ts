import nspell from "nspell";
import { rankWords } from "./rankWords";

const MAX_SUGGESTIONS = 8;

/** Short forms that the dictionaries leave out. An apostrophe at their edge is no part of the word. */
const SHORT_FORMS = ["c'mon", "d'you", "tis", "twould", "ve"];

/** Any word can be shortened so: "there'd", "Tom'll". */
const SHORTENED_VERB = /(?<=..)['’](?:d|ll|re|ve)$/;

/** Letters and endings, which the dictionaries know too. */
const NO_WORD = /^(?:[^ai]|ll|re)$/i;

/** The words of a dictionary and those of the author. */
export class SpellChecker {
  private readonly dictionary: nspell;
  /** Slurs and the like, which it knows but never suggests. */
  private readonly unsuggested: ReadonlySet<string>;
  private readonly personalWords = new Set<string>();
  /** Those of them that the dictionary does not know by itself. */
  private readonly addedWords = new Set<string>();

  /** Both texts are in the Hunspell format. */
  constructor(aff: string, dic: string) {
    this.dictionary = nspell(aff, dic);
    this.unsuggested = new Set(dic.match(/^[^/\n]+(?=\/.*!)/gm));
    for (const word of SHORT_FORMS) this.dictionary.add(word);
  }

  /** The dictionaries hold no accents: "café" is right because "cafe" is. */
  isCorrect(word: string): boolean {
    if (this.dictionary.correct(word)) return true;
    if (this.personalWords.has(word.replace(/['’]s$/, ""))) return true;
    const plain = word.normalize("NFD").replace(/[\u0300-\u036F]/g, "");
    if (plain !== word && this.dictionary.correct(plain)) return true;
    const whole = word.replace(SHORTENED_VERB, "");
    return whole !== word && this.isCorrect(whole);
  }

  /** The likeliest first. */
  suggest(typed: string): string[] {
    // By their small letters, since "id" and "ID" are one suggestion.
    const suggestions = new Map<string, string>();
    for (const word of rankWords(typed, this.dictionary.suggest(typed), this.personalWords)) {
      const key = word.toLowerCase();
      if (suggestions.has(key) || this.unsuggested.has(key.replace(/s$/, ""))) continue;
      const suggestion = [word, capitalize(word)]
        .map((form) => copyLook(form, typed))
        .find(this.isSuggestion);
      if (suggestion) suggestions.set(key, suggestion);
      if (suggestions.size === MAX_SUGGESTIONS) break;
    }
    return [...suggestions.values()];
  }

  addWords(words: Iterable<string>): void {
    for (const word of words) {
      this.personalWords.add(word);
      if (this.dictionary.correct(word)) continue;
      this.dictionary.add(word);
      this.addedWords.add(word);
    }
  }

  removeWords(words: Iterable<string>): void {
    for (const word of words) {
      this.personalWords.delete(word);
      if (this.addedWords.delete(word)) this.dictionary.remove(word);
    }
    // "Yorick" was right because of "yorick", and may be one of the author's words itself.
    this.addWords(this.personalWords);
  }

  private isSuggestion = (words: string) =>
    words.split(" ").every((word) => !NO_WORD.test(word) && this.dictionary.correct(word));
}

/** A word that begins a sentence, or is shouted, stays so, and its apostrophe stays round. */
function copyLook(plain: string, typed: string): string {
  const word = typed.includes("’") ? plain.replaceAll("'", "’") : plain;
  if (typed === typed.toUpperCase()) return word.toUpperCase();
  return typed[0] === typed[0]?.toLowerCase() ? word : capitalize(word);
}

const capitalize = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1);
