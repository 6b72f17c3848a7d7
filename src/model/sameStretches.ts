/** So many items on either side of a change are taken with it, since what is new takes after them. */
const NEIGHBOURS = 20;

/** Items from `from` up to `to` of an old list, and those in their place in the new one. */
type Stretch = Readonly<{
  isSame: boolean;
  from: number;
  to: number;
  present: readonly [from: number, to: number];
}>;

/**
 * Takes two lists apart around what has changed between them. `canCut` says whether a stretch may begin
 * with an old item.
 */
export function cutAroundChanges<Item>(
  before: readonly Item[],
  now: readonly Item[],
  canCut: (index: number) => boolean,
): Stretch[] {
  const stretches: Stretch[] = [];
  const add = (isSame: boolean, to: number, presentTo: number) => {
    const last = stretches.at(-1);
    const present = [last?.present[1] ?? 0, presentTo] as const;
    stretches.push({ isSame, from: last?.to ?? 0, to, present });
  };
  for (const { from, to, shift } of findSameItems(before, now)) {
    let start = from + NEIGHBOURS;
    let end = to - NEIGHBOURS;
    while (start < end && !canCut(start)) start++;
    while (start < end && !canCut(end)) end--;
    if (start >= end) continue;
    add(false, start, start + shift);
    add(true, end, end + shift);
  }
  add(false, before.length, now.length);
  return stretches;
}

/** The items that are still there, in order; none when some of them have changed places. */
function findSameItems<Item>(before: readonly Item[], now: readonly Item[]) {
  const indices = new Map(before.map((item, index) => [item, index]));
  const stretches: { from: number; to: number; shift: number }[] = [];
  for (const [index, item] of now.entries()) {
    const from = indices.get(item);
    if (from === undefined) continue;
    const last = stretches.at(-1);
    if (last && from < last.to) return [];
    if (last?.to === from && last.shift === index - from) last.to++;
    else stretches.push({ from, to: from + 1, shift: index - from });
  }
  return stretches;
}
