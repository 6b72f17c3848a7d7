/** How many characters two texts share at the start, and how many more at the end. */
export function commonEnds(old: string, present: string): Readonly<{ head: number; tail: number }> {
  const shorter = Math.min(old.length, present.length);
  let head = 0;
  while (head < shorter && old[head] === present[head]) head++;
  let tail = 0;
  while (tail < shorter - head && old.at(-1 - tail) === present.at(-1 - tail)) tail++;
  return { head, tail };
}
