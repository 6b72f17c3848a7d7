import { type Language, namesOfTimesAndLanguages } from "../text/languages";
import { isCapitalized, type Word } from "../text/words";

interface Uses {
  small: number;
  /** Capitalized, whether as a name or because a sentence begins. */
  large: number;
  /** Of these, the ones with nothing but a space before them: there no sentence begins. */
  amidSentence: number;
  /** Others with a comma before them. Only of words that are never small do they tell anything: "Yes, Sir." */
  afterComma: number;
  afterPronoun: number;
}

const UNUSED: Uses = { small: 0, large: 0, amidSentence: 0, afterComma: 0, afterPronoun: 0 };

/** “No,” Anna said. */
const AFTER_COMMA = /^["'”’“»]?,["'”’“»]? $/;

/** "Mr", "Dr", "St": their point ends no sentence. */
const ABBREVIATION = /^[^aeiou]+$/;

/** How a book uses its words, by which its names and verbs are told without a dictionary. */
export class WordUses {
  readonly #language: Language;
  readonly #neverNames: ReadonlySet<string>;
  readonly #uses = new Map<string, Uses>();

  constructor(language: Language) {
    this.#language = language;
    this.#neverNames = new Set([
      ...namesOfTimesAndLanguages(language),
      ...language.pronouns,
      ...language.determiners,
      ...language.placePrepositions,
      ...language.titles,
      ...language.womensTitles,
    ]);
  }

  add(words: readonly Word[]) {
    let before = "";
    for (const word of words) {
      const key = word.text.toLowerCase();
      const uses = this.#uses.get(key) ?? { ...UNUSED };
      this.#uses.set(key, uses);
      if (word.text === key) uses.small++;
      else if (isCapitalized(word)) {
        uses.large++;
        if (word.gap === " " || (word.gap === ". " && this.#isTitle(before))) uses.amidSentence++;
        else if (AFTER_COMMA.test(word.gap)) uses.afterComma++;
      }
      if (this.#language.pronouns.has(before) && word.gap === " ") uses.afterPronoun++;
      before = key;
    }
  }

  #isTitle = (key: string) =>
    this.#language.titles.has(key) || this.#language.womensTitles.has(key);

  /** Whether a word is written small as often as capitalized. */
  isMostlySmall(key: string): boolean {
    const { small, large } = this.#uses.get(key) ?? UNUSED;
    return small > 0 && small >= large;
  }

  /** Names are hardly ever written small, and don't only begin sentences. */
  isName(words: readonly Word[], index: number): boolean {
    const word = words[index];
    if (!word || !isCapitalized(word)) return false;
    const key = word.text.toLowerCase();
    if (this.#neverNames.has(key)) return false;
    const { small, large, afterComma, ...uses } = this.#uses.get(key) ?? UNUSED;
    const amidSentence = uses.amidSentence + (small === 0 ? afterComma : 0);
    const next = words[index + 1];
    const nextKey = next?.gap === " " ? next.text.toLowerCase() : "";
    const { afterNames, neverAfterNames } = this.#language;
    const isAmidSentence =
      word.gap === " " ||
      (word.gap === ". " && ABBREVIATION.test(words[index - 1]?.text.toLowerCase() ?? ""));
    if (small > 0 && !isAmidSentence && neverAfterNames?.has(nextKey)) return false;
    if (large > 2 * small) {
      if (large > 1) return amidSentence > 0.1 * large;
      // "Tobias Brock" may be named once.
      return amidSentence > 0 && next?.gap === " " && isCapitalized(next);
    }
    // Will, Rose, New York: a word like others, and a name where it could as well be written small.
    if (!this.#isAlsoName(key)) return false;
    if (isAmidSentence || next?.gap !== " ") return true;
    return isCapitalized(next) || this.isVerb(nextKey) || afterNames?.test(nextKey) === true;
  }

  /**
   * "Will you", "Rose petals": the beginnings of sentences that have a name's word, but not the name.
   * None where a verb may go unnoticed.
   */
  phrasesWithoutName = (words: readonly Word[]): string[] =>
    words.flatMap((word, index) => {
      const next = words[index + 1];
      const isPhrase =
        this.#language.afterNames &&
        next?.gap === " " &&
        isCapitalized(word) &&
        this.#isAlsoName(word.text.toLowerCase()) &&
        !this.isName(words, index);
      return isPhrase ? `${word.text} ${next.text}` : [];
    });

  #isAlsoName(key: string): boolean {
    const { large, amidSentence } = this.#uses.get(key) ?? UNUSED;
    return amidSentence >= Math.max(2, 0.2 * large) && !this.#language.capitalizesNouns;
  }

  /** What "he" and "she" do, people do under their names too. */
  isVerb(key: string): boolean {
    if (this.#language.verbs.has(key)) return true;
    const { small, large, afterPronoun } = this.#uses.get(key) ?? UNUSED;
    return small > large && afterPronoun > Math.max(1, 0.05 * small);
  }
}
