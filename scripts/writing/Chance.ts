/**
 * Deals out numbers, picks and words that the same seed repeats. Each draw moves the one state in
 * `seed`, so an added or dropped call changes what the later ones give.
 */
const WORDS =
  "the garden was naïve and she didn’t know — why “all” rivers, (old) Ångström 7 sing".split(" ");

/** Chance, which is the same for the same seed. */
export class Chance {
  constructor(private seed: number) {}

  /** From 0 up to 1. */
  share(): number {
    this.seed = (this.seed + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.seed ^ (this.seed >>> 15), 1 | this.seed);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` reads the 32 bits as unsigned, so the quotient is never negative and stays below 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }

  /** From 1 up to `most`. */
  count = (most: number) => 1 + Math.floor(this.share() * most);

  pick<Item>(items: readonly Item[]): Item {
    const item = items[Math.floor(this.share() * items.length)];
    if (item === undefined) throw new Error("There is nothing to choose from");
    return item;
  }

  words = (most: number) =>
    Array.from({ length: this.count(most) }, () => `${this.pick(WORDS)} `).join("");
}
