/** Without the later ones that differ in letter case at most. */
export const dedupeStrings = (texts: readonly string[]): string[] =>
  keepFirst(texts, (text) => text.toLowerCase());

export const unionStrings = (a: readonly string[] = [], b: readonly string[] = []): string[] =>
  dedupeStrings([...a, ...b]);

/** One relationship to each target. */
export const unionRelationships = <Relationship extends { targetName?: string }>(
  a: readonly Relationship[] = [],
  b: readonly Relationship[] = [],
): Relationship[] => keepFirst([...a, ...b], ({ targetName = "" }) => targetName.toLowerCase());

function keepFirst<Item>(items: readonly Item[], getKey: (item: Item) => string): Item[] {
  const seen = new Set<string>();
  return items.filter((item) => {
    const key = getKey(item);
    const isNew = !seen.has(key);
    seen.add(key);
    return isNew;
  });
}
