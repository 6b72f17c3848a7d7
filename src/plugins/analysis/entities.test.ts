/*
 * Checks the way of an analysis from reading through indexing to changing and taking back. One
 * small book serves most tests, and its entries are chosen so that names meet, ids are absent and
 * facts are spread over several analyses. Results are mostly compared as match patterns by entity
 * id, which shows both who exists and what the text may call them.
 */
import { expect, test } from "vitest";
import type { BookRecord } from "../../services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../services/records/manuscriptAnalysis";
import { buildEntityIndex } from "./buildEntityIndex";
import { applyDeleteEntity, applyMergeEntities } from "./changeEntities";
import { withReadableAnalysis } from "./readAnalysis";
import { takeBackChange } from "./takeBackChange";

/**
 * Anna and "anna" must join despite their letter case, while Will Turner is both a person and a
 * place. Lady Grey stands on the map alone, the sword has an empty id, and "Bill " ends in a blank
 * that must be trimmed.
 */
const ANALYSIS: ManuscriptAnalysis = {
  characterAnalysis: {
    characters: [
      { id: "c1", name: "Anna", personality: { traits: ["calm"] }, trivia: { likes: ["tea"] } },
      { id: "c2", name: "Anna Maria" },
      { name: "Will Turner", summary: "A smith" },
    ],
  },
  worldMap: {
    nodes: [
      { id: "n1", name: "anna", type: "character" },
      { id: "n2", name: "Will Turner", type: "Location" },
      { id: "n3", name: "New York", type: "Location" },
      { id: "n4", name: "Lady Grey", type: "Character" },
      { id: "", name: "The Sword", type: "Item" },
    ],
    details: {
      n1: { description: "The heroine", hair: "red", traits: "brave", aliases: ["Annie"] },
      n4: { description: "A widow" },
    },
  },
  nlpAnalysis: {
    consistency: { possibleNameVariants: [{ canonical: "Will Turner", variants: ["Bill "] }] },
    entities: {
      topPeople: [{ id: "c1", text: "Anna", count: 3 }],
      topPlaces: [],
      topOrganizations: [],
    },
  },
};
/**
 * Shared between tests and compared with again after changes, so no function under test may alter
 * it.
 */
const BOOK: BookRecord = { id: "b", manuscriptAnalysis: ANALYSIS };

const indexOf = ({ manuscriptAnalysis = {} }: BookRecord) => buildEntityIndex(manuscriptAnalysis);

const namesIn = (book: BookRecord) =>
  Object.fromEntries(indexOf(book).entityList.map(({ id, matchPatterns }) => [id, matchPatterns]));

test("joins what the analyses tell of the same people, under the names the text can call them", () => {
  // Longer patterns come first, and "Bill" stands before "Will" because equal lengths keep their
  // order, aliases before the first name. "Lady" is a title and "New York" a place, so neither
  // gives a first name. The place n2 is absent, its name being taken by a person.
  expect(namesIn(BOOK)).toEqual({
    c1: ["Annie", "Anna"],
    c2: ["Anna Maria", "Anna"],
    "char-will turner": ["Will Turner", "Bill", "Will"],
    n3: ["New York"],
    n4: ["Lady Grey"],
    "node-the sword": ["The Sword"],
  });
  const { entityById } = indexOf(BOOK);
  expect(entityById.get("c1")).toMatchObject({
    mentionCount: 3,
    graphNode: { id: "n1" },
    summary: "The heroine",
    character: { name: "Anna", appearance: { hair: "red" }, personality: { traits: ["calm"] } },
  });
  // Sharing a first name is not enough to join; whole names must agree.
  expect(entityById.get("c2")?.graphNode).toBeUndefined();
  expect(buildEntityIndex({}).entityList).toEqual([]);
});

test("what is odd in an analysis spoils nothing else", () => {
  const { characters } = ANALYSIS.characterAnalysis!;
  // The age is a number, the personality null and the likes a single text, where texts, a record
  // and a list are agreed.
  const anna = { id: "c1", name: "Anna", age: 30, personality: null, trivia: { likes: "tea" } };
  // Going through JSON gives a value without a static type, so that the wrong shapes pass the type
  // check.
  const odd = JSON.parse(
    JSON.stringify({
      characterAnalysis: { characters: [null, { id: 7, name: {} }, anna, characters?.[1]] },
      worldMap: {
        nodes: [null, { name: null }, { id: 1, name: "Anna", type: "Character" }],
        details: { 1: { traits: [null, "calm"], relationships: null, aliases: "Annie" }, 2: null },
      },
      nlpAnalysis: { consistency: null, entities: { topPeople: null, topPlaces: [{}, null] } },
    }),
  );
  const book = withReadableAnalysis({ id: "b", manuscriptAnalysis: odd });
  // The character with a record for a name is left without one, and the index passes over it.
  expect(namesIn(book)).toEqual({ c1: ["Annie", "Anna"], c2: ["Anna Maria", "Anna"] });
  // The null personality counts as missing, so the traits come from the map, without their null
  // entry.
  expect(indexOf(book).entityById.get("c1")?.character).toMatchObject({
    age: "30",
    personality: { traits: ["calm"] },
    trivia: { likes: ["tea"] },
  });
  expect(Object.keys(namesIn(applyDeleteEntity(book, "c2")))).toEqual(["c1"]);
  // Identity matters here: a part that is as agreed must stay the same object, or
  // useAnalysisEntities would build its index again for nothing.
  expect(withReadableAnalysis(BOOK).manuscriptAnalysis?.nlpAnalysis).toBe(ANALYSIS.nlpAnalysis);
});

// The ids cover a character and a map node, with an id of their own and with a derived one.
test.each(["c1", "char-will turner", "n3", "node-the sword"])("%s can be deleted", (id) => {
  const after = applyDeleteEntity(BOOK, id);
  // Looks just for ids that are gone. After c1 is deleted, its map node shows up as n1, which this
  // comparison leaves out.
  expect(Object.keys(namesIn(BOOK)).filter((one) => !(one in namesIn(after)))).toEqual([id]);
  expect(takeBackChange(after, { before: BOOK, after })).toEqual(BOOK);
});

// The last column holds what the merged character must contain. It is undefined for a place, which
// has no character, while Lady Grey's empty trivia takes in Anna's tea.
test.each([
  ["one character into another", "c1", "c2", { trivia: undefined }],
  ["a character into one whom only the map knows", "c1", "n4", { trivia: { likes: ["tea"] } }],
  ["a character into a place", "c1", "n3", undefined],
])("%s: the text still calls it by its old names", (_what, sourceId, targetId, character) => {
  const { entityById } = indexOf(BOOK);
  const after = applyMergeEntities(BOOK, entityById.get(sourceId)!, entityById.get(targetId)!);
  const merged = indexOf(after).entityById.get(targetId);
  // Order and further names do not matter here.
  expect(merged?.matchPatterns).toEqual(expect.arrayContaining(["Anna", "Annie"]));
  if (character) expect(merged?.character).toMatchObject(character);
  expect(Object.keys(namesIn(after))).not.toContain("n1");
  // A merge must cost exactly one entity: the source goes and no leftover node takes its place.
  expect(indexOf(after).entityList.length).toBe(entityById.size - 1);
  expect(takeBackChange(after, { before: BOOK, after })).toEqual(BOOK);
});

test("a refused change is taken back without losing a later one", () => {
  const withoutAnna = applyDeleteEntity(BOOK, "c1");
  const withoutBoth = applyDeleteEntity(withoutAnna, "n3");
  const now = takeBackChange(withoutBoth, { before: BOOK, after: withoutAnna });
  // Anna is back at her old position, and New York, deleted later, stays away.
  expect(now).toEqual(applyDeleteEntity(BOOK, "n3"));
});
