/*
 * Checks that an edit changes only what it must in the XML of a document body. Each case reads a
 * body built from small fragments, applies a change to the editor's document, saves it and
 * compares the result as one string. The fragments carry properties and elements beside the text,
 * so that anything dropped or reordered shows up.
 */
import { expect, test } from "vitest";
import { schema } from "../editor/schema/schema";
import { type Edit, edit, p, r, read, save } from "./savingFixture";

const french = '<w:rPr><w:lang w:val="fr-FR"/></w:rPr>';
const boldFrench = '<w:rPr><w:b/><w:bCs/><w:lang w:val="fr-FR"/></w:rPr>';
/**
 * When such a paragraph is split, the first half is to keep both properties, while the new second
 * one gets only keepNext.
 */
const group = '<w:pPr><w:keepNext/><w:divId w:val="7"/></w:pPr>';
const permission = '<w:permStart w:id="1"/>';
const contents = (...blocks: string[]) =>
  `<w:sdt><w:sdtPr><w:docPartObj/></w:sdtPr><w:sdtContent>${blocks.join("")}</w:sdtContent></w:sdt>`;
const alternatives = '<m:AlternateContent xmlns:m="urn:m"><m:Fallback/></m:AlternateContent>';
/**
 * All share one id, which pairs the start of a range with its end and ties a comment's mark to its
 * range.
 */
const mark = (name: string) => `<w:${name} w:id="1"/>`;
const commentMark = `<w:r>${mark("commentReference")}</w:r>`;
const row = (cell: string) =>
  `<w:tr w:rsidR="1"><w:trPr><w:gridBefore w:val="1"/></w:trPr><w:tc><w:tcPr><w:hMerge/></w:tcPr>${cell}</w:tc></w:tr>`;
const table = (...rows: string[]) =>
  `<w:tbl><w:tblPr><w:tblCaption w:val="c"/></w:tblPr><w:tblGrid/>${rows.join("")}</w:tbl>`;

const type =
  (text: string, before: string): Edit =>
  (tr, at) =>
    tr.insertText(text, at(before));
const addBold =
  (text: string): Edit =>
  (tr, at) =>
    tr.addMark(at(text), at(text) + text.length, schema.mark("bold"));
/**
 * One position more on either side takes in the paragraph's own boundaries, so the text must be
 * all that it holds: for "a" in the first paragraph, 0 to 3.
 */
const deleteParagraph =
  (text: string): Edit =>
  (tr, at) =>
    tr.delete(at(text) - 1, at(text) + text.length + 1);
/** As Enter, or Backspace, does before the text. */
const split =
  (text: string): Edit =>
  (tr, at) =>
    tr.split(at(text));
/**
 * The position where the paragraph that begins with the text meets the one above: 3 for "b" behind
 * a paragraph "a".
 */
const join =
  (text: string): Edit =>
  (tr, at) =>
    tr.join(at(text) - 1);

test.each<[what: string, before: string, change: Edit, after: string]>([
  [
    "a typed letter",
    p(r("a", french) + permission + r("bc", french), group),
    type("x", "c"),
    p(r("a", french) + permission + r("bxc", french), group),
  ],
  [
    "a letter in a smart tag",
    p(`<w:smartTag>${r("ab", boldFrench)}</w:smartTag>${r("c", boldFrench)}${r("d")}`),
    type("x", "b"),
    p(r("axb", boldFrench) + r("c", boldFrench) + r("d")),
  ],
  [
    "a bold word",
    p(r("a", french) + r("bc", french), group),
    addBold("c"),
    p(r("a", french) + r("b", french) + r("c", boldFrench), group),
  ],
  [
    "a centred paragraph",
    p(r("a"), group),
    (tr) => tr.setNodeAttribute(0, "alignment", "center"),
    p(r("a"), group.replace("<w:div", '<w:jc w:val="center"/><w:div')),
  ],
  [
    "a deleted paragraph",
    contents(p(r("a")), p(r("b"))) + contents(p(r("c"))) + p(r("d")),
    (tr, at) => {
      // The later paragraph goes first, so that the place of the earlier one does not shift. The
      // control around "c" is left empty and must vanish, while the other stays around "b".
      deleteParagraph("c")(tr, at);
      deleteParagraph("a")(tr, at);
    },
    contents(p(r("b"))) + p(r("d")),
  ],
  [
    "a paragraph cut in two",
    p(r("ab", french), group),
    split("b"),
    p(r("a", french), group) + p(r("b", french), "<w:pPr><w:keepNext/></w:pPr>"),
  ],
  [
    "a joined paragraph",
    p(r("a"), group) + p(r("b", french)),
    join("b"),
    p(r("a") + r("b", french), group),
  ],
  [
    "a joined paragraph with something unreadable",
    p(r("a")) + p(r("b") + alternatives + r("c", boldFrench)),
    join("b"),
    p(r("a") + r("b") + alternatives + r("c", boldFrench)),
  ],
  [
    "a paragraph written behind the contents",
    contents(p(r("ab"))) + p(r("c")),
    split("b"),
    contents(p(r("a"))) + p(r("b")) + p(r("c")),
  ],
  [
    "a letter in a table",
    table(row(p(r("a"))), row(p(r("b", french)))),
    type("x", "b"),
    table(row(p(r("a"))), row(p(r("xb", french)))),
  ],
  [
    "a paragraph moved up",
    p(r("a")) + mark("bookmarkStart") + p(r("b")) + mark("bookmarkEnd") + p(r("c")),
    (tr) => {
      // Fetched before the deletion, after which there is no third child. A paragraph of one
      // letter takes three positions, so "c" spans 6 to 9; the bookmark's ends take none.
      const last = tr.doc.child(2);
      tr.delete(6, 9).insert(0, last);
    },
    p(r("c")) + p(r("a")) + mark("bookmarkStart") + p(r("b")) + mark("bookmarkEnd"),
  ],
  [
    "a deleted comment on two paragraphs",
    mark("commentRangeStart") + p(r("a")) + p(r("b") + commentMark) + mark("commentRangeEnd"),
    (tr) => tr.removeMark(0, 6, schema.marks.comment),
    p(r("a")) + p(r("b")),
  ],
  [
    "a deleted comment",
    p(mark("commentRangeStart") + r("a") + mark("commentRangeEnd") + commentMark),
    (tr) => tr.removeMark(0, 3, schema.marks.comment),
    p(r("a")),
  ],
])("%s changes nothing else", async (_what, before, change, after) => {
  const { body } = await save(edit(await read(before), change));
  expect(body).toBe(after);
});
