import { expect, test } from "vitest";
import { documentOf, para, run, table } from "../../state/convert/testModel";
import { findContentAtOffset, findInDocument } from "./findInDocument";

const link = { type: "hyperlink" as const, href: "https://example.org", children: [run("foot")] };
const inserted = {
  type: "insertion" as const,
  info: { id: 1, author: "Ann" },
  content: [run("Added")],
};
const book = documentOf([
  para("a.b axb (x[*\\ Concatenate cat-like cat_like caf\u00e9"),
  table(["a.b"]),
  para({ type: "bookmarkStart", id: 1, name: "b" }, "Hel", "lo ", link, "note", inserted),
  para(
    run([{ type: "text", text: "foo" }, { type: "tab" }, { type: "text", text: "bar" }]),
    "aaaa",
  ),
  para("\u0130stanbul"),
]);

test.each([
  ["a.b", {}, ["0/0/0 a.b"]],
  ["(x[*\\", {}, ["0/0/8 (x[*\\"]],
  ["CAT", {}, ["0/0/17 cat", "0/0/26 cat", "0/0/35 cat"]],
  ["CAT", { matchCase: true }, []],
  ["cat", { matchWholeWord: true }, ["0/0/26 cat"]],
  ["hello", {}, ["1/1/0 Hello"]],
  ["footnote", {}, ["1/3/0 footnote"]],
  ["added", {}, []],
  ["foobar", {}, []],
  ["foo\tbar", {}, ["2/0/0 foo\tbar"]],
  ["aa", {}, ["2/1/0 aa", "2/1/2 aa"]],
  ["\u0130stanbul", {}, ["3/0/0 \u0130stanbul"]],
])("%s %o is found at %o", (text, options, expected) => {
  const matches = findInDocument(book, text, {
    matchCase: false,
    matchWholeWord: false,
    ...options,
  });
  const found = matches.map(
    ({ paragraphIndex, contentIndex, startOffset, text: own }) =>
      `${paragraphIndex}/${contentIndex}/${startOffset} ${own}`,
  );
  expect(found).toEqual(expected);
});

test.each([
  [0, [1, 0]],
  [2, [1, 2]],
  [3, [3, 0]],
  [5, [3, 2]],
  [6, [4, 0]],
])("offset %i of a paragraph falls into item and offset %j", (offset, expected) => {
  const mark = { type: "bookmarkStart" as const, id: 1, name: "b" };
  const place = findContentAtOffset(para(mark, "Hel", mark, "lo ", mark), offset);
  expect([place.contentIndex, place.offsetInContent]).toEqual(expected);
});
