import { sum } from "../../../src/model/sum";
import type { Language } from "../text/languages";
import { hasMansTitle } from "./joinPeople";
import { NameRecord } from "./NameRecord";

/**
 * Tobias Brock and Hanne Brock are two people, and "Brock" alone is no third one: only "Miss Brock" is
 * left of it. It is somebody where a man is called "Mr. Brock", or where it is used more than the names
 * of all who share it.
 */
export function withoutFamilies(names: readonly NameRecord[], language: Language): NameRecord[] {
  const counts = new Map(names.map(({ name, count }) => [name, count]));
  const firstNames = new Map<string, Set<string>>();
  for (const { name } of names) {
    const [first = "", ...others] = name.split(" ");
    const surname = others.at(-1);
    if (surname) firstNames.set(surname, (firstNames.get(surname) ?? new Set()).add(first));
  }
  return names.map((record) => {
    const { name, count } = record;
    const relatives = [...(firstNames.get(name) ?? [])];
    const uses = relatives.flatMap((first) => [first, `${first} ${name}`]);
    const countOfRelatives = sum(uses.map((use) => counts.get(use) ?? 0));
    const isFamily =
      relatives.length > 1 && count < countOfRelatives && !hasMansTitle(record, language);
    return isFamily ? withTitle(record) : record;
  });
}

function withTitle({ name, isWord, byTitle }: NameRecord): NameRecord {
  const titled = new NameRecord(name, isWord);
  for (const mention of [...byTitle.values()].flat()) if (mention.title) titled.add(mention);
  return titled;
}
