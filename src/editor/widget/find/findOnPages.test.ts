/*
 * Runs `findOnPages` over one document whose paragraphs each hold a special situation, and over a
 * very long paragraph. Each result is written as the index of its top-level block followed by the
 * letters it covers, with `|` where a match is split into several ranges. The blocks of `book` are
 * therefore counted from 0, and a new one belongs at the end, or the expected numbers shift.
 */
import { expect, test } from "vitest";
import { documentOf, para, run, table } from "../../state/convert/testModel";
import { toProseDoc } from "../../state/convert/toProseDoc";
import { findOnPages } from "./findOnPages";

const info = { id: 1, author: "Ann" };
const link = { type: "hyperlink" as const, href: "https://example.org", children: [run("foot")] };
const inserted = { type: "insertion" as const, info, content: [run("able")] };
const deleted = { type: "deletion" as const, info, content: [run("horse")] };
const control = {
  type: "inlineSdt" as const,
  properties: { sdtType: "richText" as const },
  content: [run("Chap")],
};
const text = (value: string) => ({ type: "text" as const, text: value });
const book = toProseDoc(
  documentOf([
    para("a.b axb (x[*\\ Concatenate cat-like cat_like caf\u00e9"),
    table(["a.b"]),
    para({ type: "bookmarkStart", id: 1, name: "b" }, "Hel", "lo ", link, "note", inserted),
    para(run([text("foo"), { type: "tab" }, text("bar")]), "aaaa"),
    para("sea", deleted, "shell ", control, "ter"),
    para(run([text("co"), { type: "softHyphen" }, text("operate by-"), { type: "noBreakHyphen" }])),
    para("\u0130stanbul doesn’t “sleep” and didn't"),
  ]),
);

// "aa" in "aaaa" gives two matches, as matches do not overlap. "footnoteable" is one range
// although it runs through a link and an insertion. "seashell" is two because the deleted word
// keeps its positions between them, and "Chap|ter" is split by the end of the content control.
test.each([
  ["a.b", {}, ["0 a.b", "1 a.b"]],
  ["(x[*\\", {}, ["0 (x[*\\"]],
  ["CAT", {}, ["0 cat", "0 cat", "0 cat"]],
  ["CAT", { matchCase: true }, []],
  ["cat", { matchWholeWord: true }, ["0 cat"]],
  ["hello", {}, ["2 Hello"]],
  ["footnoteable", {}, ["2 footnoteable"]],
  ["horse", {}, []],
  ["seashell", {}, ["4 sea|shell"]],
  ["chapter", {}, ["4 Chap|ter"]],
  ["foobar", {}, []],
  ["foo\tbar", {}, ["3 foo\tbar"]],
  ["aa", {}, ["3 aa", "3 aa"]],
  ["cooperate", {}, ["5 co\u00adoperate"]],
  ["by--", {}, ["5 by-\u2011"]],
  ["\u0130stanbul", {}, ["6 \u0130stanbul"]],
  ['doesn\'t "sleep"', { matchCase: true }, ["6 doesn’t “sleep”"]],
  ["didn’t", {}, ["6 didn't"]],
])("%s %o is found at %o", (searchText, options, expected) => {
  const all = { matchCase: false, matchWholeWord: false, ...options };
  const found = findOnPages(book, searchText, all).map((ranges) => {
    // The last argument stands in for leaf nodes without text, so a tab inside a match can be
    // seen.
    const letters = ranges.map(({ from, to }) => book.textBetween(from, to, "", "\t"));
    return `${book.resolve(ranges[0]?.from ?? 0).index(0)} ${letters.join("|")}`;
  });
  expect(found).toEqual(expected);
});

test("a paragraph as long as a chapter is found as a whole", () => {
  const words = "And the sea was\u00ad there. ".repeat(400);
  // The paragraph opens at 0, its letters start at 1 and "No. " takes four, hence 5. The range is
  // 9600 long (400 times 24) though the search text has only 9200 characters, because the soft
  // hyphens are skipped but still counted. The second paragraph differs in its last word alone and
  // must not match.
  const found = findOnPages(
    toProseDoc(documentOf([para(`No. ${words}`), para(words.replace(/there\. $/, "here. "))])),
    words.replaceAll("\u00ad", ""),
    { matchCase: true, matchWholeWord: false },
  );
  expect(found).toEqual([[{ from: 5, to: 5 + words.length }]]);
});
