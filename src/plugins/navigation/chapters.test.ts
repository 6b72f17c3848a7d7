/*
 * Checks the way from paragraphs to chapters in two steps: first which paragraphs count as
 * headings and at which level, then which pages each chapter spans and which chapter a page
 * belongs to. The first step runs on real editor documents, the second on bare positions with a
 * made-up page lookup.
 */
import { expect, test } from "vitest";
import { schema } from "../../editor/schema/schema";
import { p, stateOf } from "../../editor/schema/testDocs";
import { collectHeadingsEnhanced } from "./collectHeadingsEnhanced";
import { findActiveChapter, listChapters } from "./listChapters";

const heading = (text: string) => p({ styleId: "Heading1" }, text);

const lineBreak = schema.node("hardBreak");

/** The headings, indented by their level. */
const outline = (...blocks: Parameters<typeof stateOf>) =>
  collectHeadingsEnhanced(stateOf(...blocks).doc).map(
    ({ text, level }) => " ".repeat(level) + text,
  );

// The second case holds a trap: "I Paul wrote it" reads like a Roman numeral with a title. Only
// one of four headings is named, and the two title-like paragraphs are fewer than the three other
// headings, so the headings stay as they are.
test.each([
  [
    "named headings are the chapters",
    [
      p({ styleId: "Heading1" }, "Chapter One", lineBreak, "Rain"),
      heading("CHAPTER II"),
      heading("Thanks"),
    ],
    ["Chapter One Rain", "CHAPTER II", " Thanks"],
  ],
  [
    "one named heading does not take the others out",
    [
      heading("Prologue"),
      heading("The Storm"),
      heading("The Calm"),
      heading("The Sun"),
      "I Paul wrote it",
    ],
    ["Prologue", "The Storm", "The Calm", "The Sun"],
  ],
  [
    "without headings the text tells",
    [
      "Author's Note",
      "It rained.",
      "3. The Storm",
      "XIV The Calm",
      "Part twenty-one",
      "EPILOGUE – Sun",
    ],
    ["Author's Note", "3. The Storm", "XIV The Calm", "Part twenty-one", "EPILOGUE – Sun"],
  ],
  [
    "also beside a heading of another kind",
    [heading("The Long Road"), "Chapter 1", "It rained.", "Chapter 2"],
    ["Chapter 1", "Chapter 2"],
  ],
  [
    "no title",
    ["Chapters came and went.", "3 - The Storm", "Part of it", "Introductions were made"],
    [],
  ],
])("%s", (_what, blocks, expected) => expect(outline(...blocks)).toEqual(expected));

test("chapters share out the pages, and one on a page with another owns it", () => {
  const pages = [2, 2, 7, null];
  const headings = pages.map((_page, pmPos) => ({ text: `Chapter ${pmPos}`, level: 0, pmPos }));
  // Takes back the 1 that listChapters adds to look inside the heading. The last heading has no
  // page: it starts on page 1, and the one before it runs to page 9.
  const chapters = listChapters(headings, 9, (pos) => pages[pos - 1] ?? null);
  expect(chapters.map(({ startPage, endPage }) => [startPage, endPage])).toEqual([
    [2, 2],
    [2, 6],
    [7, 9],
    [1, 9],
  ]);
  // The fourth chapter is left out because its start on page 1 would make it the last match for
  // every page. Page 1 lies before all starts and falls to the first chapter.
  const active = [1, 2, 6, 7].map((page) => findActiveChapter(chapters.slice(0, 3), page)?.pmPos);
  expect(active).toEqual([0, 1, 1, 2]);
});
