/*
 * Builds entities from a small analysis and checks which lower-cased names lead to which
 * character.
 */
import { expect, test } from "vitest";
import { buildEntityIndex } from "../analysis/buildEntityIndex";
import { buildCharacterNames } from "./characterNames";

test("a character is known by name, nickname and first name, but not by an article or a title", () => {
  const characters = [
    { id: "1", name: "Ines Maria Tolland" },
    { id: "2", name: "Jo Pell" },
    { id: "3", name: "Ines" },
    { id: "4", name: "The Stranger" },
    { id: "5", name: "Mr. Darcy" },
  ];
  // The location must not turn up among the names, while the variant counts as a name of character
  // 1.
  const { entityList } = buildEntityIndex({
    characterAnalysis: { characters },
    worldMap: { nodes: [{ id: "6", name: "Harrow Quay", type: "Location" }] },
    nlpAnalysis: {
      consistency: {
        possibleNameVariants: [{ canonical: "Ines Maria Tolland", variants: ["The Inspector"] }],
      },
    },
  });
  // "ines" belongs to 3, who has it as a full name, not to 1 as a first name. "the", "mr." and
  // "jo" lead to nobody.
  expect(Object.fromEntries(buildCharacterNames(entityList))).toEqual({
    "ines maria tolland": "1",
    "the inspector": "1",
    "jo pell": "2",
    ines: "3",
    "the stranger": "4",
    "mr. darcy": "5",
  });
});
