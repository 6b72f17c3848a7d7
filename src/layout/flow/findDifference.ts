/**
 * Where a list is no longer as before: from `start` to `end` in `now`, which was up to `endBefore`.
 * Runs on every key press over all blocks of the text, and only compares.
 */
export function findDifference<Item>(now: readonly Item[], before: readonly Item[]) {
  let start = 0;
  let end = now.length;
  let endBefore = before.length;
  while (start < end && start < endBefore && now[start] === before[start]) start++;
  while (end > start && endBefore > start && now[end - 1] === before[endBefore - 1]) {
    end--;
    endBefore--;
  }
  return { start, end, endBefore };
}
