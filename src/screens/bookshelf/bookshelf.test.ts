/*
 * Checks the helpers behind the shelf: analysis labels and badges, word counts, drafts, file
 * endings and relative times. Two builders make minimal records and statuses, so that a case names
 * just the fields it depends on. The last test runs on a fake clock and puts the real one back at
 * its end.
 */
import { expect, test, vi } from "vitest";
import type { BookStatus } from "../../services/records/analysisStatus";
import type { BookRecord } from "../../services/records/bookRecord";
import { relTime } from "../relTime";
import { analysisLabel, getAnalysisBadges } from "./analysisLabel";
import { hasUnpublishedDraft, isDocxBook, wordCountLabel } from "./bookFacts";

const book = (fields: Partial<BookRecord>): BookRecord => ({ id: "1", ...fields });
/**
 * The `readability` entry without data is there even when no key is given. So `withData()` stands
 * for options that left no results, which takes another path through the label than the empty
 * status `{}`.
 */
const withData = (...keys: string[]): BookStatus => ({
  analysisOptionStatus: {
    readability: { hasData: false },
    ...Object.fromEntries(keys.map((key) => [key, { hasData: true }])),
  },
});

test.each<[string, Partial<BookRecord>, BookStatus | undefined, string]>([
  ["a failed run", { manuscriptAnalysisComplete: true }, { analysisError: {} }, "Analysis error"],
  ["a run without any result", { manuscriptAnalysisComplete: true }, withData(), "Analysis Issue"],
  [
    "one result",
    { manuscriptAnalysisComplete: true },
    withData("tensionConflictAnalysis"),
    "Analysis partial",
  ],
  [
    "the two that matter",
    { manuscriptAnalysisComplete: true },
    withData("tensionConflictAnalysis", "worldbuilding"),
    "Analysis complete",
  ],
  [
    "stored results and an empty status",
    { manuscriptAnalysisComplete: true, pageCritiques: [{}] },
    {},
    "Analysis complete",
  ],
  ["neither", { manuscriptAnalysisComplete: true }, {}, "Analysis Issue"],
  ["no status", { manuscriptAnalysisComplete: true }, undefined, "Analysis complete"],
  ["pages only", { pagesAnalysisComplete: true }, {}, "Page analysis done"],
  ["an empty record", { manuscriptAnalysis: {} }, {}, "Partial analysis"],
  ["nothing", { pageCritiques: [] }, {}, "No analysis yet"],
])("the analysis of a book with %s", (_what, fields, status, text) =>
  expect(analysisLabel(book(fields), status).text).toBe(text),
);

test("only analyses with results have a tag", () => {
  // The keys are given in the opposite order to the expected labels, which shows that the badges
  // follow the configured order and not that of the status.
  const labels = getAnalysisBadges(withData("spellingAnalysis", "tensionConflictAnalysis"));
  expect(labels.map(({ label }) => label)).toEqual(["Tension", "Spelling"]);
});

test.each([
  [undefined, "—"],
  [0, "—"],
  [999, "999 words"],
  [1499, "1k words"],
  [1500, "2k words"],
])("%s words", (wordCount, label) =>
  expect(wordCountLabel(book({ versionMetrics: { wordCount } }))).toBe(label),
);

test("a draft is one that is newer than what was published", () => {
  // Published at 5: no draft, a draft of the same moment and a later one. Only the last counts, as
  // the comparison is strict.
  const editedAt = (draftUpdatedAt?: number) =>
    hasUnpublishedDraft(book({ draftUpdatedAt, versionMetrics: { lastCalculated: 5 } }));
  expect([editedAt(), editedAt(5), editedAt(6)]).toEqual([false, false, true]);
});

test("the shelf holds DOCX files, however their ending is written", () => {
  // "a.docx.pdf" shows that the ending has to stand last, and `undefined` that a missing name is
  // no DOCX.
  const names = ["a.DOCX", "a.docx.pdf", undefined];
  expect(names.map((fileName) => isDocxBook(book({ fileName })))).toEqual([true, false, false]);
});

test("times turn into a date after 30 days", () => {
  // Months count from 0, so this is noon on 30 June, and 30 days earlier is 31 May, written below
  // as month 4.
  vi.useFakeTimers({ now: new Date(2026, 5, 30, 12) });
  const ago = (minutes: number) => relTime(Date.now() - minutes * 60_000);
  const day = 24 * 60;
  // -5 is a time five minutes ahead, which reads "just now" like one that has barely passed.
  expect([-5, 0.98, 59, 60, day, 30 * day].map(ago)).toEqual([
    "just now",
    "just now",
    "59m ago",
    "1h ago",
    "1d ago",
    new Date(2026, 4, 31).toLocaleDateString(),
  ]);
  vi.useRealTimers();
});
