/*
 * Marks a selection as pending, then either submits it to comment 9 or drops it, and compares the
 * comment ids on the text.
 */
import { expect, test } from "vitest";
import { marked, p, show, stateOf } from "../../schema/testDocs";
import { changeAnchors, dropPending, markPending, submitPending } from "./anchors";

const old = (text: string) => marked(text, { comment: { commentId: 7 } });

// Square brackets are the selection. In the second row "c d" becomes 7.5 and " e" becomes -1;
// submitting gives both to 9, while "b" stays with 7.
test.each([
  ["free text", ["a [b] c"], "a <9>b</> c"],
  ["part of a comment's text", ["a ", old("b[c d"), " e]"], "a <7>b</><9>c d e</>"],
  // Without any text it would never be found again.
  ["all of a comment's text", ["[", old("bells"), "]"], "<9>bell</><7>s</>"],
  [
    "a comment that ends with a sign of several parts",
    ["[", old("b👩‍👧"), "]"],
    "<9>b</><7>👩‍👧</>",
  ],
])("a comment is written for %s, or is not", (_what, content, submitted) => {
  const state = stateOf(p({}, ...content));
  const begun = state.apply(markPending(state));
  const read = (after: typeof state) =>
    show(after)
      .replace(/<comment\{commentId:(.*?)\}>/g, "<$1>")
      .replace(/[|[\]]/g, "");
  expect(read(begun.apply(submitPending(begun.tr, 9)))).toBe(submitted);
  // Dropping floors 7.5 to 7 and unmarks -1.
  expect(read(begun.apply(changeAnchors(begun.tr, dropPending)))).toBe(read(state));
});
