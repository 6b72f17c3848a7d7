/*
 * Checks which lower-case names lead to which character's id.
 */
import { expect, test } from "vitest";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { buildCharacterNames } from "./characterNames";

const person = (id: string, canonicalName: string, ...aliases: string[]): AnalysisEntity => ({
  id,
  canonicalName,
  aliases,
  type: "Character",
  matchPatterns: [],
});

test("a character is known by name, nickname and first name, but not by one of two letters", () => {
  // "Ines" is the first name of 1 and the whole name of 3, and the later entry wins. "Jo" is
  // shorter than three letters, and the location is filtered out.
  const names = buildCharacterNames([
    person("1", "Ines Maria Tolland", "The Inspector"),
    person("2", "Jo Pell"),
    person("3", "Ines"),
    { ...person("4", "Harrow Quay"), type: "Location" },
  ]);
  expect(Object.fromEntries(names)).toEqual({
    "ines maria tolland": "1",
    "the inspector": "1",
    "jo pell": "2",
    ines: "3",
  });
});
