/*
 * Checks the three sources an opened note's text can come from, in their order of preference; the
 * last row also passes a detail that is no record.
 */
import { expect, test } from "vitest";
import { readNodes } from "../graph/readStory";
import { tellNoteStory } from "./noteStory";

const [quay] = readNodes([{ id: "quay", name: "Quay", type: "Location" }]);
/**
 * Quayle's five mentions must stay out of the expected count of one: for a Location only the
 * places are searched.
 */
const analysis = {
  nlpAnalysis: {
    entities: {
      topPlaces: [{ text: "Harrow Quay", count: 1 }],
      topPeople: [{ text: "Quayle", count: 5 }],
    },
  },
};

test.each([
  ["what the analysis says", { description: "It dries out." }, {}, "It dries out."],
  [
    "where it is mentioned",
    {},
    { pageExemplaryPassages: [{ quote: "The quay lay bare." }], manuscriptAnalysis: analysis },
    "Mentioned 1 time in the manuscript. “The quay lay bare.”",
  ],
  ["that nothing is known", "odd", {}, "No analysis on file for this entity."],
])("an opened note tells %s", (_what, detail, book, text) => {
  expect(tellNoteStory(quay!, detail, { id: "book", ...book }, 0).text).toBe(text);
});
