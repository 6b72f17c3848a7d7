/*
 * Builds small manuscripts from chapter titles and checks how the chapters that name an entity are
 * listed, and which titles say more than their number.
 */
import { expect, test } from "vitest";
import type { StoryEntity } from "../../analysis/entities/StoryEntity";
import { chaptersOfEntities } from "./chaptersOfEntities";

const ANN: StoryEntity = {
  ...{ id: "a", type: "Character", name: "Ann", forms: ["Miss Ann"], mentionCount: 1 },
  ...{ speechCount: 0, pages: [] },
};

test.each([
  [["Prologue", "Chapter 7", "Chapter 8: The Sea", "Chapter 9"], "Prologue–8", "8: The Sea"],
  [["Chapter One", "CHAPTER TWO", "Three"], "One–Three", ""],
  [["I.", "II.", "III."], "I–III", ""],
  [
    ["The Lade", "In the Wind", "Proof", "Home"],
    "1–3",
    "1 The Lade; 2 In the Wind; 3 Proof; 4 Home",
  ],
])("of the chapters %j, Ann is in %s", (chapters, expected, titles) => {
  // Each title becomes a heading and one line of text. The first three name Ann; the fourth says
  // "Anna", which must not count, so the stretch ends at the third chapter.
  const paragraphs = chapters.flatMap((title, index) =>
    [title, index < 3 ? "So did Ann." : "So did Anna."].map((text) => ({
      text,
      isHeading: text === title,
      ...(text === title && { chapterTitle: title }),
      top: 0,
      bottom: 0,
    })),
  );
  const found = chaptersOfEntities(paragraphs, [ANN]);
  expect([found.listOf(ANN), found.titles.join("; ")]).toEqual([expected, titles]);
});
