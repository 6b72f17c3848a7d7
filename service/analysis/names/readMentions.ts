import type { Language } from "../text/languages";
import { isCapitalized, type Word } from "../text/words";
import type { WordUses } from "./WordUses";

/** A name as it stands in the text, with what its neighbours tell about it. */
export interface Mention {
  /** As written, such as "Mrs." or "Lady"; "" without one. */
  title: string;
  name: string;
  /** The index of the paragraph in the manuscript, and where the name begins in it. */
  paragraph: number;
  start: number;
  hasDeterminer: boolean;
  /** "Emma’s" */
  hasEnding: boolean;
  /** Somebody of this name does, owns or is told something. */
  actsLikePerson: boolean;
  /** "said" or the like stands beside it. */
  speaks: boolean;
  /** "in", "to", "the river" or the like stands before it. */
  isWhere: boolean;
}

const NEXT_WORD = /^\s$/;
const AFTER_TITLE = /^\.?\s$/;
const PARTICLE = /^(de|la|du|des|von|van|der|den|di|da|del|della|le|dos|af|zu)$/;
/** "The land of Goshen", "la ville de Dieppe". */
const LINK = /^(of|de|d|du|del|di|do|da|von|van|av|af)$/;
const ABBREVIATION = /^(St|Ste|Mt)$/;
const MOST_WORDS = 4;

export function readMentions(
  { paragraph, words }: { paragraph: number; words: readonly Word[] },
  language: Language,
  uses: WordUses,
): Mention[] {
  const mentions: Mention[] = [];
  for (let index = 0; index < words.length; index++) {
    const first = skipTitles(words, index, language);
    // "Miss de Bourgh"
    const main = first > index ? skipParticles(words, first) : first;
    if (!uses.isName(words, main)) continue;
    const last = endOfName(words, main, language, uses);
    const written = titleAsWritten(words, index, first);
    // "Madame Lenoir" at the beginning of a sentence is "madame Lenoir".
    const isSmall = !language.capitalizesTitles && uses.isMostlySmall(written.toLowerCase());
    const name = words.slice(first, last + 1).map((word) => word.text);
    mentions.push({
      title: isSmall ? written.toLowerCase() : written,
      name: name.join(" "),
      paragraph,
      start: words[index]!.start,
      hasEnding: words[last]!.hasEnding,
      ...readClues(words, { from: index, to: last }, language, uses),
    });
    index = last;
  }
  return mentions;
}

type Clues = Pick<Mention, "hasDeterminer" | "speaks" | "actsLikePerson" | "isWhere">;

function readClues(
  words: readonly Word[],
  { from, to }: { from: number; to: number },
  language: Language,
  uses: WordUses,
): Clues {
  const { determiners, verbs, placePrepositions, rulers } = language;
  const before = keyBefore(words, from);
  const after = NEXT_WORD.test(words[to + 1]?.gap ?? "") ? keyOf(words[to + 1]) : "";
  const { hasEnding } = words[to]!;
  const speaks = verbs.has(before) || verbs.has(after);
  // "Yes, Emma, …"
  const isCalled =
    /^[,“"‘„«]/.test(words[from]!.gap.trim()) && /^[,.!?]/.test(words[to + 1]?.gap ?? ".");
  // "said to Emma", "looked at Emma"
  const isAddressed = placePrepositions.has(before) && verbs.has(keyBefore(words, from - 1));
  const hasTitle = isTitle(words[from], language);
  return {
    // "Le docteur Bovary" is one man, "the Miss Musgroves" are several.
    hasDeterminer: determiners.has(before) && (!hasTitle || !!language.capitalizesTitles),
    speaks,
    actsLikePerson:
      speaks || rulers.has(after) || hasEnding || isCalled || isAddressed || uses.isVerb(after),
    isWhere:
      (placePrepositions.has(before) && !hasEnding && !isAddressed) ||
      isCalledPlace(words, { from, to }, language),
  };
}

/** "Mount Sinai", "the river Arnon", "the land of Goshen"; but "the king of Moab" is no "king David". */
function isCalledPlace(
  words: readonly Word[],
  { from, to }: { from: number; to: number },
  { placeNouns, rulers }: Language,
): boolean {
  if (to > from && placeNouns.has(keyOf(words[from]))) return true;
  const before = keyBefore(words, from);
  if (!LINK.test(before)) return placeNouns.has(before);
  const noun = keyBefore(words, from - 1);
  return placeNouns.has(noun) || rulers.has(noun);
}

/** The word before the one at an index, if only a space parts them; else "". */
const keyBefore = (words: readonly Word[], index: number): string =>
  NEXT_WORD.test(words[index]?.gap ?? "") ? keyOf(words[index - 1]) : "";

/** The index of the word behind "Mrs.", "the Reverend Dr." or the like, if a name may follow. */
function skipTitles(words: readonly Word[], index: number, language: Language): number {
  let next = index;
  while (isTitle(words[next], language) && AFTER_TITLE.test(words[next + 1]?.gap ?? "")) next++;
  return isCapitalized(words[skipParticles(words, next)]!) ? next : index;
}

function skipParticles(words: readonly Word[], index: number): number {
  let next = index;
  while (PARTICLE.test(words[next]!.text) && words[next + 1]?.gap === " ") next++;
  return next;
}

function isTitle(word: Word | undefined, language: Language): boolean {
  if (!word || (language.capitalizesTitles && !isCapitalized(word))) return false;
  const key = keyOf(word);
  return language.titles.has(key) || language.womensTitles.has(key);
}

const keyOf = (word: Word | undefined): string => word?.text.toLowerCase() ?? "";

/** With the point behind it, if there is one. */
const titleAsWritten = (words: readonly Word[], from: number, to: number): string =>
  words
    .slice(from, to)
    .map((word, index) => word.text + words[from + index + 1]!.gap)
    .join("")
    .trim();

/** The index of the last word of a name such as "Lucas Lodge" or "Catherine de Bourgh". */
function endOfName(
  words: readonly Word[],
  first: number,
  language: Language,
  uses: WordUses,
): number {
  let last = first;
  while (!words[last]!.hasEnding && last - first < MOST_WORDS - 1) {
    const gap = words[last + 1]?.gap;
    if (gap !== " " && !(gap === ". " && ABBREVIATION.test(words[last]!.text))) break;
    const next = skipParticles(words, last + 1);
    if (!belongsToName(words, next, language, uses)) break;
    last = next;
  }
  return last;
}

/** Behind a name, any capitalized word goes on with it: "Maple Grove", "Camden Place". */
function belongsToName(
  words: readonly Word[],
  index: number,
  language: Language,
  uses: WordUses,
): boolean {
  if (language.capitalizesNouns) return uses.isName(words, index);
  return isCapitalized(words[index]!) && skipTitles(words, index, language) === index;
}
