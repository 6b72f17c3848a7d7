import nspell from "nspell";

const MAX_SUGGESTIONS = 8;

/** The words of a dictionary and those of the author. */
export class SpellChecker {
  private readonly dictionary: nspell;
  private readonly personalWords = new Set<string>();
  /** Those of them that the dictionary does not know by itself. */
  private readonly addedWords = new Set<string>();

  /** Both texts are in the Hunspell format. */
  constructor(aff: string, dic: string) {
    this.dictionary = nspell(aff, dic);
  }

  /** The dictionaries hold no accents: "café" is right because "cafe" is. */
  isCorrect(word: string): boolean {
    if (this.dictionary.correct(word)) return true;
    if (this.personalWords.has(word.replace(/['’]s$/, ""))) return true;
    const plain = word.normalize("NFD").replace(/[\u0300-\u036F]/g, "");
    return plain !== word && this.dictionary.correct(plain);
  }

  suggest = (word: string): string[] => this.dictionary.suggest(word).slice(0, MAX_SUGGESTIONS);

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
}
