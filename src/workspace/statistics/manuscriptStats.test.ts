/*
 * Checks the figures of a manuscript from the bottom up: first the counts of a built document,
 * then the figures that begin with a book's record, and last how a recount merges the two.
 */
import { expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import { marked, p, row } from "../../editor/schema/testDocs";
import type { BookRecord } from "../../services/records/bookRecord";
import { countManuscript } from "./countManuscript";
import { initialStatsFromBook, type ManuscriptStats, recountStats } from "./manuscriptStats";

const tab = schema.node("tab");
/**
 * Three of these paragraphs have a style but two chapters are expected, so having a style is not
 * enough.
 */
const doc = schema.node("doc", null, [
  p({ styleId: "Heading1" }, "The", tab, "End"),
  p({ styleId: "Heading10" }, "It was"),
  p({}, "over – ", marked("not yet", { deletion: {} })),
  row("", " in a", p({ styleId: "chapter" }, "table")),
]);

test("words end with their paragraph, at tabs and at spaces, and don't count once deleted", () => {
  expect(countManuscript(doc)).toEqual({ words: 9, chapters: 2 });
  // What was counted before must not be taken for the text of now.
  const edited = doc.replace(1, 4, schema.node("doc", null, p({}, "Just the")).slice(1, 9));
  // Positions 1 to 4 hold “The”, which gives way to “Just the”: one word more, so 9 become 10.
  expect(countManuscript(edited)).toEqual({ words: 10, chapters: 2 });
});

// Punctuation adds nothing, so the first text has 6 words for its 6 characters. Korean is divided
// at its spaces instead.
test.each([
  ["他说：“你好，世界。”", 6],
  ["iPhone 15を買った – “OK”。", 7],
  ["コーヒー", 4],
  ["안녕 하세요", 2],
])("each Chinese and Japanese character is a word: %s", (text, words) =>
  expect(countManuscript(schema.node("doc", null, p({}, text))).words).toBe(words),
);

/** Words, pages, chapters, words per page; "–" for what is not known. */
const show = ({ wordCount, pageCount, chapterCount, avgWordsPerPage }: ManuscriptStats) =>
  [wordCount, pageCount, chapterCount, avgWordsPerPage].map((count) => count ?? "–").join(" ");

const initial = (book: Omit<BookRecord, "id">) =>
  initialStatsFromBook({ id: "novel", ...book }, new ArrayBuffer(7));
const NOTHING = initial({});

// Row two passes over the 0 pages and takes 240, and 90100 / 240 rounds to 375. In row three a
// single page counts as unknown, which leaves no average either. Row four keeps its 0 words
// instead of the 9 from the analysis, and row five its 0 chapters instead of 2.
test.each<[Omit<BookRecord, "id">, string]>([
  [{}, "– – – –"],
  [{ pageCount: 0, versionMetrics: { wordCount: 90100, pageCount: 240 } }, "90100 240 – 375"],
  [{ pageCount: 1, versionMetrics: { wordCount: 90100 } }, "90100 – – –"],
  [{ pageCount: 3, versionMetrics: { wordCount: 0 }, analysisResult: { wordCount: 9 } }, "0 3 – –"],
  [{ chapterCount: 0, analysisResult: { chapterCount: 2, avgWordsPerPage: 250 } }, "– – 0 250"],
])("a book with %j begins with %s", (book, expected) => expect(show(initial(book))).toBe(expected));

test("what cannot be counted stays as it was", () => {
  const known = initial({ pageCount: 4, chapterCount: 12, versionMetrics: { wordCount: 100 } });
  const empty = schema.node("doc", null, p({}));
  const counted = [
    recountStats(known, null, null),
    recountStats(known, doc, null),
    recountStats(known, empty, 1),
    recountStats(NOTHING, doc, null),
  ];
  // The empty text really has 0 words, so 100 gives way to 0, but its 0 chapters leave the 12
  // standing. In the second result 9 words on the 4 known pages round to 2.
  expect(counted.map(show)).toEqual(["100 4 12 25", "9 4 2 2", "0 1 12 0", "9 – 2 –"]);
});
