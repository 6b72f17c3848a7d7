import { sum } from "../../../src/model/sum";
import type { Language } from "../text/languages";
import type { NameRecord } from "./NameRecord";
import type { Mention } from "./readMentions";

/** The mentions of somebody, by the way in which the name is written. */
export type Forms = Map<string, readonly Mention[]>;

export const formsOf = ({ name, byTitle }: NameRecord): Forms =>
  new Map([...byTitle].map(([title, mentions]) => [writtenForm(title, name), mentions]));

const writtenForm = (title: string, name: string): string => `${title} ${name}`.trim();

/**
 * Finds out which names are one person's: "Emma" is "Emma Woodhouse", but "Mr. Weston" is not "Mrs.
 * Weston". Where the text leaves it open, the names stay apart: the author can join them later.
 */
export function joinPeople(names: readonly NameRecord[], language: Language): Forms[] {
  const fullNames = names.filter(({ name }) => name.includes(" "));
  const people = new Map(fullNames.map((full) => [full, bearersOfFullName(full, language)]));
  const others: Forms[] = [];
  for (const record of names) {
    if (people.has(record)) continue;
    const namesakes = fullNames.filter(({ name }) => name.startsWith(`${record.name} `));
    const relatives = fullNames.filter(({ name }) => name.endsWith(` ${record.name}`));

    if (countAll(namesakes) > countAll(relatives)) {
      const unknown: Forms = new Map();
      for (const [title, mentions] of record.byTitle) {
        const full = likeliest(namesakes, title);
        const person = (full && people.get(full)?.[0]) ?? unknown;
        person.set(writtenForm(title, record.name), mentions);
      }
      if (unknown.size > 0) others.push(unknown);
      continue;
    }

    const [main, ...rest] = bearers(record, language, relatives.length > 0 ? 0 : 0.05);
    const [relative] = relatives;
    const isSame =
      relative &&
      relatives.length === 1 &&
      total(rest) < 0.1 * total([main]) &&
      !isToldApart(relative);
    if (isSame) for (const [form, mentions] of main) people.get(relative)?.[0].set(form, mentions);
    else others.push(main);
    others.push(...rest);
  }
  return [...people.values()].flat().concat(others);
}

const countAll = (records: readonly NameRecord[]): number => sum(records.map(({ count }) => count));

const total = (people: readonly Forms[]): number =>
  sum(people.flatMap((forms) => [...forms.values()].map(({ length }) => length)));

/** "Sir John" is the one who is also called "Sir John Middleton"; "John" is the most frequent. */
function likeliest(namesakes: readonly NameRecord[], title: string): NameRecord | undefined {
  const withTitle = namesakes.filter(({ byTitle }) => title && byTitle.has(title));
  const [first, second] = (withTitle.length > 0 ? withTitle : namesakes).toSorted(
    (a, b) => b.count - a.count,
  );
  return first && first.count >= 3 * (second?.count ?? 0) ? first : undefined;
}

/** Whoever is called "Mr. John Knightley" has a relative who is simply "Mr. Knightley". */
const isToldApart = ({ byTitle, count }: NameRecord): boolean =>
  count - (byTitle.get("")?.length ?? 0) > 0.4 * count;

/** "Mr. John Dashwood" and "Mrs. John Dashwood" are two, "Miss Emma Woodhouse" is Emma Woodhouse. */
function bearersOfFullName(record: NameRecord, language: Language): Bearers {
  return bearers(record, language, hasMansTitle(record, language) ? 0 : 1);
}

export const hasMansTitle = ({ byTitle }: NameRecord, language: Language): boolean =>
  [...byTitle.keys()].some((title) => title && !isWomans(title, language));

/** Those who share a name. The first one is meant by the bare name. */
type Bearers = [Forms, ...Forms[]];

/** A woman's title makes another person if it stands in more than `leastShare` of the mentions. */
function bearers(record: NameRecord, language: Language, leastShare: number): Bearers {
  const { name, byTitle, count } = record;
  const main: Forms = new Map();
  const women: Forms[] = [];
  for (const [title, mentions] of [...byTitle].toSorted(([, a], [, b]) => b.length - a.length)) {
    const isOther = isWomans(title, language) && mentions.length > leastShare * count;
    if (isOther) women.push(new Map([[writtenForm(title, name), mentions]]));
    else main.set(writtenForm(title, name), mentions);
  }
  const [first, ...rest] = women;
  const isWoman = first && [...main.keys()].every((form) => form === name);
  return isWoman ? [new Map([...first, ...main]), ...rest] : [main, ...women];
}

const isWomans = (title: string, { womensTitles }: Language): boolean =>
  title.split(" ").some((part) => womensTitles.has(part.toLowerCase().replace(".", "")));
