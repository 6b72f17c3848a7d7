/*
 * Follows small books from raw analysis to entries: `readTimelineUnits` settles on pages or
 * chapters, `timelineEntries` finds where each note first appears, and `viewTimeline` cuts that
 * off at a position. `introductions` condenses a result into one line, so that a case compares
 * mode, count, places and order at once.
 */
import { expect, test } from "vitest";
import { readNodes } from "../graph/readStory";
import { timelineEntries, viewTimeline } from "./timelineEntries";
import { readTimelineUnits, type TimelineSources } from "./timelineUnits";

/**
 * "Place" is no known type, so Harrow Quay counts as a concept; "character" in lower case is still
 * a Character.
 */
const nodes = readNodes([
  { id: "p", name: "Pell", type: "character" },
  { id: "e", name: "Edda Marrow", type: "Character" },
  { id: "q", name: "Harrow Quay", type: "Place" },
  { id: "b", name: "Bell", type: "Item" },
]);

/** As in "Pell 2, Bell 4?", where the question mark stands for an unknown place. */
function introductions(book: Partial<TimelineSources>): string {
  const timeline = readTimelineUnits({ chapterLists: [], ...book });
  const entries = timelineEntries(nodes, timeline)
    .map((entry) => `${entry.name} ${entry.firstPosition}${entry.hasKnownFirstPosition ? "" : "?"}`)
    .join(", ");
  return `${timeline.count} ${timeline.mode}: ${entries}`;
}

/**
 * The null page names nobody but keeps its number, so Bell and Pell come on page 3. "quay" matches
 * Harrow Quay as one of its parts.
 */
const pages = [
  { entities: ["Edda"] },
  null,
  { entities: ["Bell", "Pell"] },
  { entities: ["quay"] },
];

// Chapters 3 and 7 become positions 1 and 2. The second account of chapter 3 names two entities
// against one and wins, so Edda Marrow is found nowhere and stands as "1?".
test.each<[string, Partial<TimelineSources>, string]>([
  [
    "page by page",
    { pageCount: 5, pageCritiques: [{}], pageEntityMentions: pages.slice(0, 3) },
    "5 page: Edda Marrow 1, Harrow Quay 1?, Bell 3, Pell 3",
  ],
  [
    "with more pages analysed than the book has",
    { pageCount: 2, pageCritiques: [{}], pageEntityMentions: pages },
    "2 page: Edda Marrow 1, Bell 3, Pell 3, Harrow Quay 4",
  ],
  [
    "by chapters without critiques of the pages, the fuller account of a chapter first",
    {
      pageEntityMentions: pages,
      chapterLists: [
        [{ chapter: 7, entities: ["Bell"] }, { chapter: 3, entities: ["Edda"] }, "odd"],
        [{ chapter: 3, entities: ["Pell", "Harrow Quay"] }],
      ],
    },
    "2 chapter: Edda Marrow 1?, Harrow Quay 1, Pell 1, Bell 2",
  ],
  [
    "by the text of the chapters",
    {
      chapterLists: [
        [{ summary: "At the quay." }, { entities: ["Edda"], sourceText: "“Pell!” she cried." }],
        undefined,
      ],
    },
    "2 chapter: Bell 1?, Harrow Quay 1, Edda Marrow 2, Pell 2",
  ],
  ["without any", {}, "1 none: Bell 1?, Edda Marrow 1?, Harrow Quay 1?, Pell 1?"],
])("notes appear %s", (_how, book, expected) => expect(introductions(book)).toBe(expected));

test("a name is found in every script, and not as a part of another one", () => {
  const names = ["Анна", "Zoë", "Ai"].map((name) => ({ id: name, name, type: "Character" }));
  // "Cain" contains "ai", but "Ai" itself is listed on page 4, and an exact name rules out the
  // likeness on page 1.
  const mentions = ["Cain", "Zoltan", "Анна", "Ai", "Zoë"].map((name) => ({ entities: [name] }));
  const book = { pageCritiques: [{}], pageEntityMentions: mentions, chapterLists: [] };
  const entries = timelineEntries(readNodes(names), readTimelineUnits(book));
  expect(entries.map(({ name, firstPosition }) => `${name} ${firstPosition}`)).toEqual([
    "Анна 3",
    "Ai 4",
    "Zoë 5",
  ]);
});

test("up to a page, the latest come first and all types are counted", () => {
  const timeline = readTimelineUnits({
    pageCritiques: [{}],
    pageEntityMentions: pages,
    chapterLists: [],
  });
  const { latest, countsByType } = viewTimeline(timelineEntries(nodes, timeline), 3);
  // Bell and Pell share page 3 and go by name; Edda Marrow is from page 1.
  expect(latest.map(({ id }) => id)).toEqual(["b", "p", "e"]);
  // Harrow Quay comes on page 4, beyond position 3, so the concepts stand at 0. Types without
  // notes still have a key.
  expect(countsByType).toEqual({
    Character: 2,
    Location: 0,
    Item: 1,
    Concept: 0,
    Organization: 0,
  });
});
