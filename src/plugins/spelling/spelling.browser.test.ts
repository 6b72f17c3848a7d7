/*
 * Tries the spelling service with real dictionaries, from finding words in a document to
 * suggestions and the author's own words. All tests share one service, so their order matters:
 * they start with the British dictionary, and the last one switches to the American. What a test
 * adds must be taken away again or be harmless to those after it.
 */
import { beforeAll, expect, test } from "vitest";
import { marked, p, stateOf } from "../../editor/schema/testDocs";
import { extractWordsAsync } from "./findMisspellings";
import { spellCheckService } from "./spellCheckService";

beforeAll(async () => {
  // The author opens the preferences while the first dictionary is on its way.
  const first = spellCheckService.load("en-US");
  // The switch finds the first load still under way, waits for it to end and only then loads its
  // own locale. If it merely joined that load, "en-US" would stay and "favorite" would pass as
  // right below.
  await Promise.all([first, spellCheckService.switchLocale("en-GB")]);
});

const italic = (text: string) => marked(text, { italic: {} });

test.each([
  ["with accents and apostrophes", ["The naïve José doesn’t like the café."], []],
  ["shortened in speech", ["’Tis late. C’mon, Tom’ll wait. There’d be tea, d’you see?"], []],
  ["beside digits, and single letters", ["2nd abc1 snake_case x"], []],
  ["in other letters", ["Τέλος, конец"], []],
  ["of the locale asked for last", ["Her favourite colour, or favorite?"], ["favorite"]],
  ["whose letters look different", ["He recieve", italic("d it")], ["recieved"]],
])("words %s", async (_which, content, wrongWords) => {
  const { doc } = stateOf(p({}, ...content), "and so on");
  const misspellings = await extractWordsAsync(doc);
  expect(misspellings.map(({ word }) => word)).toEqual(wrongWords);
  // The positions are checked as well as the words: "recieved" is put together from a plain and an
  // italic piece, and its range has to span both.
  expect(misspellings.map(({ from, to }) => doc.textBetween(from, to))).toEqual(wrongWords);
});

test.each([
  ["swapped letters", "Teh", "The"],
  ["a missing apostrophe", "dont", "don't"],
  ["a missing letter beside a round apostrophe", "havn’t", "haven’t"],
  ["a missing space", "ofthe", "of the"],
  ["a letter that is missing from a common word", "wich", "which"],
  ["a doubled letter", "untill", "until"],
  ["another sound", "fotograph", "photograph"],
])("%s: the word that was meant comes first", async (_slip, typed, meant) => {
  // Only the first suggestion counts here, so this guards the ranking and leaves the rest of the
  // list open.
  expect((await spellCheckService.suggest(typed))[0]).toBe(meant);
});

test("the names of the story are right, also in the possessive", async () => {
  // The possessive ending is cut off before the lookup, so "Maren’s" is found as "Maren".
  // "O’Skerrow" stays whole, since names are split at spaces and hyphens only, and "maren" fails
  // because case counts.
  const check = () => spellCheckService.checkBulk(["Maren", "Maren’s", "O’Skerrow", "maren"]);
  expect(spellCheckService.setStoryNames(["Maren O’Skerrow"])).toBe(true);
  expect(await check()).toEqual([true, true, true, false]);
  spellCheckService.setStoryNames([]);
  expect(await check()).toEqual([false, false, false, false]);
});

test("the author's own words are right, and the dictionary's stay so", async () => {
  const words = ["zorbly", "Zorbly", "house", "ZZT", "zzt", "Zorbly’s"];
  const check = () => spellCheckService.checkBulk(words);
  spellCheckService.ignoreWord("ZZT");
  // "ZZT" is ignored only as written, so "zzt" stays wrong.
  expect(await check()).toEqual([false, false, true, true, false, false]);
  for (const word of ["zorbly", "Zorbly", "house"]) {
    spellCheckService.addToPersonalDictionary(word);
  }
  // "Zorbly’s" has become right through "Zorbly", though nobody added it.
  expect(await check()).toEqual([true, true, true, true, false, true]);
  spellCheckService.removeFromPersonalDictionary("zorbly");
  expect(await check()).toEqual([false, true, true, true, false, true]);
  // The switch builds a new checker, which gets "Zorbly" and "house" from the kept list. "ZZT"
  // never reaches the worker: the service itself holds it, so it outlasts both the switch and the
  // clearing.
  await spellCheckService.switchLocale("en-US");
  expect(await check()).toEqual([false, true, true, true, false, true]);
  spellCheckService.clearPersonalDictionary();
  // "house" was among the cleared words, yet it stays right because the dictionary has it too.
  expect(await check()).toEqual([false, false, true, true, false, false]);
});
