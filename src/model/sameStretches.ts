/** Items from `from` up to `to` of an old list; `shift` leads to their places in the new one. */
export type SameStretch = Readonly<{ from: number; to: number; shift: number }>;

/** The items that are still there, in order; none when some of them have changed places. */
export function findSameStretches<Item>(
  before: readonly Item[],
  now: readonly Item[],
): readonly SameStretch[] {
  const indices = new Map(before.map((item, index) => [item, index]));
  const stretches: SameStretch[] = [];
  for (const [index, item] of now.entries()) {
    const from = indices.get(item);
    if (from === undefined) continue;
    const last = stretches.at(-1);
    if (last && from < last.to) return [];
    const continues = last?.to === from && last.shift === index - from;
    const stretch = { from: continues ? last.from : from, to: from + 1, shift: index - from };
    if (continues) stretches[stretches.length - 1] = stretch;
    else stretches.push(stretch);
  }
  return stretches;
}
