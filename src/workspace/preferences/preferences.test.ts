/*
 * Checks two rules of the preferences: how a user's settings are filled in and compared, and which
 * words the personal dictionary takes or refuses.
 */
import { expect, test } from "vitest";
import type { AiHelperPrefs } from "../../services/records/aiHelperPrefs";
import { explainRefusal, isDictionaryWord } from "./isDictionaryWord";
import { arePreferencesEqual, preferencesOf } from "./preferencesOf";

test("an empty lens or language is no choice, and a part of the helper's preferences is none of the rest", () => {
  const chosen = preferencesOf({ sensitivityLens: "", language: "" });
  expect(arePreferencesEqual(chosen, preferencesOf({}))).toBe(true);
  const aiHelperPrefs = { pauseMs: 5000 } as AiHelperPrefs;
  expect(preferencesOf({ aiHelperPrefs }).aiHelperPrefs).toEqual({
    ...preferencesOf({}).aiHelperPrefs,
    pauseMs: 5000,
  });
});

test("the dictionary takes words, among them all that spell checking finds", () => {
  const words = ["O'Neil", "don’t", "naïve", "Ætherling", "l'été", "cafe\u0301", "ễn"];
  const others = ["rock'n'roll", "co-op", "x", "R2D2", "two words", "'tis", ""];
  // Since filtering keeps the order, this fails both when a good word is refused and when one of
  // the others slips through.
  expect([...words, ...others].filter(isDictionaryWord)).toEqual(words);
});

// A null is no promise that the word can be added: “x” is too short for the dictionary, but no
// reason is given below two characters. “R2D2” fits none of the listed reasons and gets the
// general sentence.
test.each([
  ["O'Neil", null],
  ["x", null],
  ["two words", "one word at a time"],
  ["co-op", "The parts of such a word"],
  ["Анна", "Latin letters"],
  ["R2D2", "only letters"],
])("of %s the dictionary says %s", (word, reason) => {
  const said = explainRefusal(word);
  if (reason) expect(said).toContain(reason);
  else expect(said).toBeNull();
});
