/*
 * Checks where an entity is first named in a small document, with the entities made by the same
 * index builder that the analysis uses.
 */
import { expect, test } from "vitest";
import { stateOf } from "../../editor/schema/testDocs";
import { buildEntityIndex } from "../analysis/buildEntityIndex";
import { findFirstMention } from "./findFirstMention";

const NAMES = ["Ann", "Ann Lee", "Will Grey", "Bo"];
const { entityList } = buildEntityIndex({
  characterAnalysis: { characters: NAMES.map((name) => ({ id: name, name })) },
});
const { doc } = stateOf("Annex", "I will see Ann Lee.", "Ann, Will");

// Ann is found neither in "Annex" nor in "Ann Lee" but in the last text. Will Grey is found by
// "Will" alone, not by the small "will".
test.each([
  ["Ann", "Ann, "],
  ["Ann Lee", "Ann L"],
  ["Will Grey", "Will"],
  ["Bo", null],
])("%s is first named in “%s”", (name, expected) => {
  const entity = entityList.find(({ id }) => id === name);
  const pos = entity ? findFirstMention(doc, entity, entityList) : null;
  // Five positions tell "Ann, " from "Ann L"; the limit matters for "Will", which ends the
  // document.
  const end = Math.min((pos ?? 0) + 5, doc.content.size);
  expect(pos && doc.textBetween(pos, end)).toBe(expected);
});
