/*
 * Checks how a story is divided into chapters, with the marks before each line deciding whether it
 * is a title, another heading or body text.
 */
import { expect, test } from "vitest";
import { findChapters } from "./findChapters";

/** "# " begins a chapter, "## " is another heading. */
const chaptersOf = (lines: readonly string[]) =>
  findChapters(
    lines.map((text) => ({
      isBody: !text.startsWith("#"),
      ...(text.startsWith("# ") && { chapterTitle: text.slice(2) }),
    })),
  );

// A title with no body text behind it gives way to the next. In the last case “3” is dropped at
// the end, and its line's index falls from 2 to 1.
test.each([
  [
    "what stands before the first one is its too",
    ["The Tower", "# Prologue", "Rain.", "# 1", "Sun."],
    ["Prologue", "1"],
    [0, 0, 0, 1, 1],
  ],
  [
    "the title of a part belongs to its first chapter",
    ["# Part One", "# 1", "## Noon", "Rain.", "# 2", "Sun."],
    ["1", "2"],
    [0, 0, 0, 0, 1, 1],
  ],
  [
    "one that has only its title is none yet",
    ["# 1", "Rain.", "# 2", "Sun.", "# 3"],
    ["1", "2"],
    [0, 0, 1, 1, 1],
  ],
])("%s", (_rule, lines, titles, chapterOf) =>
  expect(chaptersOf(lines)).toEqual({ titles, chapterOf }),
);

// Only the titles are compared, as `chapterOf` holds 0 for both lines even here.
test("a story without chapters has none", () =>
  expect(chaptersOf(["Rain.", "Sun."]).titles).toEqual([]));
