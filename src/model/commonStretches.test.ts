/*
 * Checks which parts of a text count as kept by an edit, by drawing them as brackets into the new
 * text. The brackets go in from the last stretch to the first, so that the offsets of the earlier
 * ones still hold.
 */
import { expect, test } from "vitest";
import { commonStretches } from "./commonStretches";

/** The text after the edit, with what it has from before in brackets. */
const show = (before: string, after: string) =>
  commonStretches(before, after).reduceRight(
    (text, { before: from, after: at, length }) =>
      `${text.slice(0, at)}[${before.slice(from, from + length)}]${text.slice(at + length)}`,
    after,
  );

// The emoji in the last two cases share one UTF-16 unit, first the leading and then the trailing
// one, and half a character must never count as kept.
test.each([
  ["typed", "one two", "one xtwo", "[one ]x[two]"],
  ["nothing left", "one", "two", "two"],
  ["the same letter twice", "aa", "aaa", "[aa]a"],
  ["two names replaced", "Ann and Ann go", "Eve and Eve go", "Eve[ and ]Eve[ go]"],
  ["written on both sides", "a one two b", "a xone twox b", "[a ]x[one two]x[ b]"],
  [
    "misspelt neighbours",
    "the qiuck borwn fox",
    "the quick brown fox",
    "[the q]ui[ck b]ro[wn fox]",
  ],
  [
    "a sentence taken out before another change",
    "One. Two of the three. The last.",
    "One. The lxast.",
    "[One. ][The l]x[ast.]",
  ],
  ["half of a character", "a😀", "a😁", "[a]😁"],
  ["the other half", "😀", "𝈀", "𝈀"],
])("%s", (_what, before, after, expected) => expect(show(before, after)).toBe(expected));
