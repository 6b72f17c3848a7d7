import { buildNamePattern, isLowerCase, toNameKey } from "../overlays/text/wholeWords";

/** Character ids by lower-cased name, in the order of the characters. */
export type CharacterNames = ReadonlyMap<string, string>;

/** Stands in place of an id for what begins like a name and is none. */
export const NOBODY = "";

/** How often a paragraph names each character, in the order in which it does so first. */
export type MentionCounts = ReadonlyMap<string, number>;

/** By the index of the text; those that name nobody are left out. */
export function countMentions(
  texts: readonly string[],
  characterNames: CharacterNames,
): Map<number, MentionCounts> {
  const pattern = buildNamePattern(characterNames.keys());
  const result = new Map<number, MentionCounts>();
  if (!pattern) return result;
  const ids = new Map([...characterNames].map(([name, id]) => [toNameKey(name), id]));
  for (const [index, text] of texts.entries()) {
    const counts = new Map<string, number>();
    for (const [name] of text.matchAll(pattern)) {
      const id = ids.get(toNameKey(name));
      // "will" is not Will.
      const isCommonWord = isLowerCase(name) && !/\s/.test(name);
      if (id && !isCommonWord) counts.set(id, (counts.get(id) ?? 0) + 1);
    }
    if (counts.size > 0) result.set(index, counts);
  }
  return result;
}
