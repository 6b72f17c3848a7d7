/** Something, and where it stood; nowhere when it is new. */
type Placed = Readonly<{ start?: number | undefined }>;

/** What stood directly before and behind something. */
type Beside<Rest> = Readonly<{ ahead: readonly Rest[]; behind: readonly Rest[] }>;

/**
 * Finds for `rest` the `parts` that it stood beside, so that it stays with them when others come between.
 * `isTiedBack` says whether something belongs to the part before it rather than to the one behind. Both
 * lists are in order. What stood before the first part is behind `undefined`, and the other way round.
 */
export function findBeside<Part extends Placed, Rest extends Placed>(
  parts: readonly Part[],
  rest: readonly Rest[],
  isTiedBack: (one: Rest, before: Part | undefined, behind: Part | undefined) => boolean,
): (part?: Part) => Beside<Rest> {
  const placed = parts.filter(({ start }) => start !== undefined);
  const ahead = new Map<Part | undefined, Rest[]>();
  const behind = new Map<Part | undefined, Rest[]>();
  let next = 0;
  let isBack = true;
  for (const one of rest) {
    while ((placed[next]?.start ?? Infinity) < (one.start ?? 0)) {
      next++;
      isBack = true;
    }
    const [before, after] = [placed[next - 1], placed[next]];
    // Behind something that belongs to the next part, all does.
    isBack &&= isTiedBack(one, before, after);
    const [side, part] = isBack ? [behind, before] : [ahead, after];
    const beside = side.get(part) ?? [];
    beside.push(one);
    side.set(part, beside);
  }
  return (part) => ({ ahead: ahead.get(part) ?? [], behind: behind.get(part) ?? [] });
}
