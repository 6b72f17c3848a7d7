/*
 * Checks that an offered analysis which was asked for and found nothing leaves the count, while
 * one nobody asked for stays in it as undone.
 */
import { expect, test } from "vitest";
import { getAnalysisProgress } from "./getAnalysisProgress";

test("what a book has nothing of does not count, unless nobody has looked for it", () => {
  const book = {
    id: "b",
    pagesAnalysisComplete: true,
    manuscriptAnalysisComplete: true,
    manuscriptAnalysis: { worldMap: {} },
  };
  const offered = { worldbuilding: "worldMap", repetitionAnalysis: "repetitionAnalysis" };
  // Pages, manuscript and `worldMap` make 3 of 3: the empty object is truthy and counts as found.
  expect(getAnalysisProgress(book, offered, { repetitionAnalysis: true })).toEqual({
    completed: 3,
    total: 3,
    percentage: 100,
    missing: ["repeated phrases"],
  });
  // Without selections the repetition step stays in and is not done: 3 of 4 is 75.
  expect(getAnalysisProgress(book, offered)).toMatchObject({ percentage: 75, missing: [] });
});
