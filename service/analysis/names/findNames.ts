import type { TakeTurns } from "../takeTurns";
import { EXCLAMATIONS, type Language, recognizeLanguage } from "../text/languages";
import type { ManuscriptParagraph } from "../text/readManuscript";
import { readWords } from "../text/words";
import { type Forms, formsOf, joinPeople } from "./joinPeople";
import { NameRecord } from "./NameRecord";
import { type Mention, readMentions } from "./readMentions";
import { WordUses } from "./WordUses";
import { withoutFamilies } from "./withoutFamilies";

/** A person or place that the text names again and again. */
export interface FoundName {
  type: "Character" | "Location";
  /** The ways in which it is written more than once; the first one is the name to show. */
  forms: string[];
  /** What begins with one of them and doesn't mean the name: "Will you". */
  otherPhrases: string[];
  mentions: Pick<Mention, "paragraph" | "start" | "speaks">[];
}

const LEAST_MENTIONS = 3;
/** In a book about God he is named more often than once in so many paragraphs. */
const PARAGRAPHS_FOR_EXCLAMATION = 20;

/** The most frequent names come first. */
export async function findNames(
  paragraphs: readonly ManuscriptParagraph[],
  takeTurns: TakeTurns,
): Promise<FoundName[]> {
  // Titles and headings capitalize as they like.
  const texts = paragraphs.map(({ text, isHeading }) => (isHeading ? "" : text));
  const language = recognizeLanguage(texts);
  const { all, phrases } = await gatherNames(texts, language, takeTurns);
  const names = withoutFamilies(all, language).filter(({ count }) => count > 1);
  const rareFullNames = all.filter(
    (record) =>
      record.count === 1 && record.name.includes(" ") && record.kindIn(language) === "Character",
  );
  const places = new Set(
    names.filter((record) => record.kindIn(language) === "Location").map(({ name }) => name),
  );
  // "Kellynch Hall" lies in Kellynch.
  const isPlace = ({ name }: NameRecord) => places.has(name) || places.has(name.split(" ")[0]!);
  const people = names.filter(
    (record) => !isPlace(record) && record.kindIn(language) === "Character",
  );
  const leastFor = (name: string) =>
    EXCLAMATIONS.has(name.toLowerCase())
      ? paragraphs.length / PARAGRAPHS_FOR_EXCLAMATION
      : LEAST_MENTIONS;
  return [
    ...joinPeople(people, language).map((forms) =>
      toFoundName("Character", withFullName(forms, rareFullNames), language),
    ),
    ...names.filter(isPlace).map((place) => toFoundName("Location", formsOf(place), language)),
  ]
    .map((found) => ({
      ...found,
      otherPhrases: phrases.filter((phrase) => found.forms.includes(phrase.split(" ")[0]!)),
    }))
    .filter(({ forms: [name], mentions }) => name && mentions.length >= leastFor(name))
    .toSorted((a, b) => b.mentions.length - a.mentions.length);
}

async function gatherNames(
  texts: readonly string[],
  language: Language,
  takeTurns: TakeTurns,
): Promise<{ all: NameRecord[]; phrases: string[] }> {
  const uses = new WordUses(language);
  for (const text of texts) {
    await takeTurns();
    uses.add(readWords(text));
  }
  const names = new Map<string, NameRecord>();
  const phrases = new Set<string>();
  for (const [paragraph, text] of texts.entries()) {
    await takeTurns();
    const words = readWords(text);
    for (const phrase of uses.phrasesWithoutName(words)) phrases.add(phrase);
    for (const mention of readMentions({ paragraph, words }, language, uses)) {
      const record =
        names.get(mention.name) ??
        new NameRecord(mention.name, uses.isMostlySmall(mention.name.toLowerCase()));
      names.set(mention.name, record);
      record.add(mention);
    }
  }
  return { all: [...names.values()], phrases: [...phrases] };
}

/** Many a book gives somebody's full name only once, where it introduces him. */
function withFullName(forms: Forms, rareFullNames: readonly NameRecord[]): Forms {
  if ([...forms.keys()].some((form) => form.includes(" "))) return forms;
  const [fullName, another] = rareFullNames.filter(({ name }) => forms.has(name.split(" ")[0]!));
  return fullName && !another ? new Map([...forms, ...formsOf(fullName)]) : forms;
}

function toFoundName(
  type: FoundName["type"],
  forms: Forms,
  language: Language,
): Omit<FoundName, "otherPhrases"> {
  const byCount = [...forms].toSorted(([, a], [, b]) => b.length - a.length);
  const repeated = byCount.filter(([, { length }]) => length > 1).map(([form]) => form);
  return {
    type,
    forms: bestFirst(repeated, language),
    mentions: byCount.flatMap(([, mentions]) => mentions),
  };
}

/**
 * "Wentworth" before "Captain Wentworth": the page also looks for the first word of a name, unless it
 * is as short as "Mr".
 */
function bestFirst(forms: string[], { titles, womensTitles }: Language): string[] {
  const [title = "", ...rest] = forms[0]?.split(" ") ?? [];
  const isTitle = titles.has(title.toLowerCase()) || womensTitles.has(title.toLowerCase());
  const name = rest.join(" ");
  if (!isTitle || title.length < 3 || !forms.includes(name)) return forms;
  return [name, ...forms.filter((form) => form !== name)];
}
