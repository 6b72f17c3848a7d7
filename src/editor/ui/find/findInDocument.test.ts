/*
 * Checks where matches are placed in a small document: which paragraph, which item of it, and
 * which offsets within that item.
 */
import { expect, test } from "vitest";
import { documentOf, para, run, table } from "../../state/convert/testModel";
import { findContentAtOffset, findInDocument } from "./findInDocument";

const link = { type: "hyperlink" as const, href: "https://example.org", children: [run("foot")] };
const info = { id: 1, author: "Ann" };
const inserted = { type: "insertion" as const, info, content: [run("Added")] };
const tab = run([{ type: "text", text: "foo" }, { type: "tab" }, { type: "text", text: "bar" }]);
const mark = { type: "bookmarkStart" as const, id: 1, name: "b" };
/**
 * The table takes no paragraph index, so the paragraphs count as 0, 1 and 2.
 */
const book = documentOf([
  para("One aa"),
  table(["aa"]),
  para(mark, "Hel", "lo ", link, "note", inserted),
  para(tab, "aaaa"),
]);

// The match for "hello" begins in "Hel" and ends at 5, behind that item's three letters. "aaaa"
// holds two matches of "aa" and not three, as matches do not overlap.
test.each([
  ["hello", ["1/1/0-5 Hello"]],
  ["footnote", ["1/3/0-8 footnote"]],
  ["added", []],
  ["foobar", []],
  ["foo\tbar", ["2/0/0-7 foo\tbar"]],
  ["aa", ["0/0/4-6 aa", "2/1/0-2 aa", "2/1/2-4 aa"]],
])("%s is found at %o", (searchText, expected) => {
  const found = findInDocument(book, searchText, { matchCase: false, matchWholeWord: false }).map(
    ({ paragraphIndex, contentIndex, startOffset, endOffset, text }) =>
      `${paragraphIndex}/${contentIndex}/${startOffset}-${endOffset} ${text}`,
  );
  expect(found).toEqual(expected);
});

// Bookmarks have no text: offset 3 skips the one behind "Hel", and 6, behind all text, gives the
// last item.
test.each([
  [0, [1, 0]],
  [2, [1, 2]],
  [3, [3, 0]],
  [5, [3, 2]],
  [6, [4, 0]],
])("offset %i of a paragraph falls into item and offset %j", (offset, expected) => {
  const place = findContentAtOffset(para(mark, "Hel", mark, "lo ", mark), offset);
  expect([place.contentIndex, place.offsetInContent]).toEqual(expected);
});
