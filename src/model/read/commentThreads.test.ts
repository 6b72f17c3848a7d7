/*
 * Runs `addThreads` on three comments, numbered 1 to 3, whose paragraphs are named 0A, 0B and 0C.
 * The outcome is compared in short form: "2>1" is comment 2 answering comment 1, and "!" marks a
 * resolved one.
 */
import { expect, test, vi } from "vitest";
import { addThreads } from "./commentThreads";

const entry = (name: string, parent?: string, done = "0") =>
  `<w15:commentEx w15:paraId="${name}"${parent ? ` w15:paraIdParent="${parent}"` : ""} w15:done="${done}"/>`;

// In the second row 0C answers 0B, which answers 0A, so comment 3 gets parent 1 and not 2.
test.each([
  ["a reply and a resolved thread", entry("0A", "", "1") + entry("0B", "0a", "true"), "1! 2>1! 3"],
  ["a reply to a reply joins the thread", entry("0C", "0B") + entry("0B", "0A"), "1 2>1 3>1"],
  ["replies in a circle stay in sight", entry("0A", "0B") + entry("0B", "0A"), "1 2>1 3"],
  ["what answers nothing known stands alone", entry("0A", "0D"), "1 2 3"],
  ["a damaged part costs no comment", "<", "1 2 3"],
])("threads: %s", (_what, entries, expected) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const comments = ["0A", "0B", "0C"].map((paraId, index) => ({
    id: index + 1,
    author: "A",
    content: [{ type: "paragraph" as const, content: [], paraId }],
  }));
  const threads = addThreads(comments, `<w15:commentsEx>${entries}</w15:commentsEx>`);
  const written = threads.map(
    ({ id, parentId, done }) => id + (parentId ? `>${parentId}` : "") + (done ? "!" : ""),
  );
  expect(written.join(" ")).toBe(expected);
});
