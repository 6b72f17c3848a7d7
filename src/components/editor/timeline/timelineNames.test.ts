/*
 * Tries the comparison of names from the bottom up: how a text is normalised and split into
 * aliases, when an entity counts as a note, and when running text mentions one.
 */
import { expect, test } from "vitest";
import {
  getTimelineNameAliases,
  normalizeTimelineText,
  readTimelineName,
  readTimelineText,
  timelineEntityMatchesNode,
  timelineTextMentionsName,
} from "./timelineNames";

test("texts are compared without case, accents and possessives", () => {
  expect(normalizeTimelineText("Marrow's  Edge")).toBe("marrow edge");
  expect(normalizeTimelineText("O’Neil's café — the end")).toBe("o'neil cafe the end");
  // "lord" is a stopword and "of" is too short, so "manor" is the one part left beside the whole
  // name.
  expect(getTimelineNameAliases("The Lord of the Manor")).toEqual([
    "the lord of the manor",
    "manor",
  ]);
});

// "Eddas" contains the part "edda", and both have at least 4 letters. The dash leaves an empty
// text, which matches nothing.
test.each([
  ["Edda Marrow", "edda marrow", true],
  ["Ed", "Edda Marrow", true],
  ["Eddas", "Edda Marrow", true],
  ["Lady Edda", "Edda Marrow", true],
  ["Lady Anne", "Edda Marrow", false],
  ["the of", "The Manor", false],
  ["—", "Edda Marrow", false],
])("the entity %s is the note %s: %s", (entity, node, isSame) => {
  expect(timelineEntityMatchesNode(readTimelineName(entity), readTimelineName(node))).toBe(isSame);
});

// In running text the parts "edda" and "marrow" have to be whole words. A hyphen separates words,
// so "Marrow-born" counts and "Marrowfield" does not.
test.each([
  ["Edda Marrowson was late.", true],
  ["A Marrow-born girl", true],
  ["Out on Marrowfield", false],
  ["She said 'marrow' twice", false],
  ["", false],
])("%j mentions Edda Marrow: %s", (text, isMentioned) => {
  const name = readTimelineName("Edda Marrow");
  expect(timelineTextMentionsName(readTimelineText(text), name)).toBe(isMentioned);
});
