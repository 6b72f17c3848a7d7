/*
 * Checks that saving an edited document alters nothing in the body's XML but what the edit asks
 * for. A case starts as a string of markup that `read` turns into a document; `toProseDoc` makes
 * editor nodes of it, a transaction changes them, and `fromProseDoc` brings them back with the old
 * document at hand, so that `save` gives a body to compare as a string. Small builders put
 * together the markup both for the text before and for the one expected after. The last two tests
 * take the same road, but accept or reject tracked changes instead of editing.
 */
import { EditorState, type Transaction } from "prosemirror-state";
import { expect, test } from "vitest";
import { p, r, read, save } from "../../../docx/save/savingFixture";
import type { Document } from "../../../model/document";
import { mendJoin } from "../../schema/base/mendJoin";
import { schema } from "../../schema/schema";
import { acceptChange, rejectChange } from "../changes/resolveChange";
import { fromProseDoc } from "./fromProseDoc";
import { toProseDoc } from "./toProseDoc";

/**
 * An edit works by adding steps to the transaction it is given, so what it returns is ignored.
 * `at` should be called when the place is needed, as earlier steps may have moved the text.
 */
type Edit = (tr: Transaction, at: (text: string) => number) => unknown;

/** The document after all its changes were accepted or rejected. */
const settleAll = (document: Document, settle = acceptChange) => {
  const state = EditorState.create({ doc: toProseDoc(document) });
  // Holds the untouched text until the command dispatches; if it never does, that text is what
  // gets converted back.
  let text = state.doc;
  // The range from 0 to the content's size takes in the whole text. The dispatch function handed
  // over here applies nothing to `state`; it just picks the resulting `doc` from the transaction.
  settle(0, text.content.size)(state, ({ doc }) => {
    text = doc;
  });
  return fromProseDoc(text, document);
};

/** The document after an edit made on the page; `at` finds the place before a text. */
function edit(document: Document, change: Edit): Document {
  // `tr` is a getter that starts a new transaction at each reading, so it is read once and all
  // steps of the edit gather in it.
  const { tr } = EditorState.create({ doc: toProseDoc(document) });
  change(tr, (text) => {
    let place = -1;
    // The walk goes through the nodes in document order and does not end at a match, so `place <
    // 0` is what keeps the first one. A text is found only if it lies within one text node. In a
    // lone paragraph `ab`, whose text node begins at 1, `at("b")` gives 1 + 1 = 2. `tr.doc` is
    // read anew at each call, so steps already taken are counted in.
    tr.doc.descendants((node, pos) => {
      if (place < 0 && node.text?.includes(text)) place = pos + node.text.indexOf(text);
    });
    // Still -1 for a text that is not there. A case that adds to the result, such as `at("word") +
    // 4`, would then land on a real but wrong place.
    return place;
  });
  return fromProseDoc(tr.doc, document);
}

const french = '<w:rPr><w:lang w:val="fr-FR"/></w:rPr>';
/**
 * What `french` has to become when bold is added: `w:b` and `w:bCs` both come, and the language
 * stays behind them.
 */
const boldFrench = '<w:rPr><w:b/><w:bCs/><w:lang w:val="fr-FR"/></w:rPr>';
/**
 * A split treats the two properties differently: the new second paragraph is expected with
 * `w:keepNext` but without `w:divId`, while the first keeps both. An alignment set on the
 * paragraph has to land between them.
 */
const group = '<w:pPr><w:keepNext/><w:divId w:val="7"/></w:pPr>';
/**
 * Stands between runs and must be neither doubled nor lost by an edit near it. When `a`, this,
 * `bc`, this, `d` is split before `c`, both stay in the first paragraph, and the second gets `c`
 * and `d` alone.
 */
const permission = '<w:permStart w:id="1"/>';
/**
 * Without properties this gives `<w:sdtPr></w:sdtPr>`. The case that replaces all the text of a
 * control expects `<w:sdtPr/>` instead, a difference that counts because bodies are compared as
 * strings.
 */
const control = (content: string, properties = "") =>
  `<w:sdt><w:sdtPr>${properties}</w:sdtPr><w:sdtContent>${content}</w:sdtContent></w:sdt>`;
/**
 * A control round whole paragraphs. It is expected to go when its one paragraph is deleted, and to
 * end before a paragraph that is split off: cutting `ab` leaves `a` inside and puts `b` behind it.
 */
const contents = (...blocks: string[]) => control(blocks.join(""), "<w:docPartObj/>");
/**
 * Typing into `ab` is expected to take both of these off the control that holds `ab`, while the
 * controls round `c` and `d`, whose text did not change, keep them.
 */
const title = '<w:showingPlcHdr/><w:dataBinding w:xpath="title"/>';
const alternatives = '<m:AlternateContent xmlns:m="urn:m"><m:Fallback/></m:AlternateContent>';
/**
 * The fixed id is what ties the start, the end and the reference of one comment together, so a
 * case built with this can hold one comment, not two.
 */
const mark = (name: string) => `<w:${name} w:id="1"/>`;
const bookmarkStart = '<w:bookmarkStart w:id="1" w:name="a"/>';
const commentMark = `<w:r>${mark("commentReference")}</w:r>`;
/**
 * A string pattern replaces the first match alone, which is enough as `commentMark` has a single
 * run.
 */
const styledCommentMark = commentMark.replace(
  "<w:r>",
  '<w:r><w:rPr><w:rStyle w:val="a5"/></w:rPr>',
);
const centreTab = '<w:r><w:ptab w:relativeTo="margin" w:alignment="center" w:leader="none"/></w:r>';
const character = (type: string, data = "") =>
  `<w:fldChar w:fldCharType="${type}">${data}</w:fldChar>`;
const fieldChar = (type: string, data = "") => `<w:r>${character(type, data)}</w:r>`;
/**
 * Self-closing, where `fieldChar` writes an opening and a closing tag. XML takes both as the same,
 * but a string comparison does not, so a case has to use one builder both before and after.
 */
const contentsChar = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`;
/**
 * The line break behind the opening tag is no text of the link, and has to come back unchanged
 * when a letter is typed inside.
 */
const link = (content: string) =>
  `<w:hyperlink w:anchor="a" w:history="1">\n${content}</w:hyperlink>`;
const pageBreak = '<w:r><w:br w:type="page"/></w:r>';
/**
 * Within a paragraph's properties, as in `sectionEnd`, this ends a section with that paragraph.
 * The last section has its own at the end of the body, outside any paragraph.
 */
const section = (start: string) => `<w:sectPr><w:type w:val="${start}"/></w:sectPr>`;
const sectionEnd = `<w:pPr>${section("nextPage")}</w:pPr>`;
/**
 * The closing `</w:trPr>` must stay in this markup: `changedRow` finds the place for its entry by
 * it.
 */
const row = (cell: string) =>
  `<w:tr w:rsidR="1"><w:trPr><w:gridBefore w:val="1"/></w:trPr><w:tc><w:tcPr><w:hMerge/></w:tcPr>${cell}</w:tc></w:tr>`;
const table = (...rows: string[]) =>
  `<w:tbl><w:tblPr><w:tblCaption w:val="c"/></w:tblPr><w:tblGrid/>${rows.join("")}</w:tbl>`;

/**
 * The new text comes first and the text it goes in front of second: `type("x", "c")` makes `bxc`
 * of `bc`.
 */
const type =
  (text: string, before: string): Edit =>
  (tr, at) =>
    tr.insertText(text, at(before));
/**
 * Both ends are looked up before the mark is added, so they belong to the same state of the text.
 */
const addBold =
  (text: string): Edit =>
  (tr, at) =>
    tr.addMark(at(text), at(text) + text.length, schema.mark("bold"));
/**
 * The text must be all that the paragraph holds, for the step out on either side is meant to cross
 * the paragraph's own opening and closing. With `a` at 1 the range is 0 to 3, the whole node.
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
 * The text must begin its paragraph, since `tr.join` needs the boundary between two nodes. With
 * paragraphs `a` and `b`, `b` lies at 4 and the boundary at 3.
 */
const join =
  (text: string): Edit =>
  (tr, at) =>
    mendJoin(tr.join(at(text) - 1));

/**
 * Puts the same 2000 rounds on either side of the word, two runs to a round, which makes some 8000
 * runs in one paragraph. The edit thus falls in the middle, with as much to be left alone before
 * it as behind it.
 */
const manyPieces = (word: string) => {
  // The number gives each round a text of its own, and the plain and bold runs take turns so that
  // neighbours differ in formatting. Rounds 0, 100, 200 and so on add a `w:proofErr` with a line
  // break, 20 on each side; the empty strings of the others vanish when joined.
  const pieces = Array.from({ length: 2000 }, (_, index) => [
    r(`${index}`, french),
    index % 100 === 0 ? "<w:proofErr/>\n" : "",
    r("a", boldFrench),
  ]);
  return p([...pieces.flat(), r(word), ...pieces.flat()].join(""), group);
};

// A row gives its name, the body before, the edit and the whole body after, so a stray change
// anywhere fails it. Bare numbers are ProseMirror positions: the opening and the closing of a node
// count one each, and so does a letter. Text is counted in UTF-16 units, so a smiley takes two,
// from 2 to 4 behind `a`. The two smileys share their first unit, and a comparison unit by unit
// would cut the pair in half.
test.each<[what: string, before: string, change: Edit, after: string]>([
  [
    "a typed letter",
    p(r("a", french) + permission + r("bc", french), group),
    type("x", "c"),
    p(r("a", french) + permission + r("bxc", french), group),
  ],
  [
    "a character that shares its first half with the old one",
    p(r("a😀")),
    (tr) => tr.insertText("😁", 2, 4),
    p(r("a😁")),
  ],
  [
    "words on both sides of a tab to the middle of the column",
    p(r("a") + centreTab + r("b")),
    (tr, at) => tr.insertText("x", at("b")).insertText("y", at("a")),
    p(r("ya") + centreTab + r("xb")),
  ],
  [
    "letters at both ends of a long paragraph",
    p(r("ab") + `${permission}${r("c", french)}<w:r><w:br/></w:r>`.repeat(99) + r("de"), group),
    (tr, at) => tr.insertText("y", at("de") + 1).insertText("x", at("ab") + 1),
    p(r("axb") + `${permission}${r("c", french)}<w:r><w:br/></w:r>`.repeat(99) + r("dye"), group),
  ],
  [
    "a letter in a very long paragraph with a comment",
    p(`<!--<w:r>-->${r("ab")}${(r("c", boldFrench) + r("d")).repeat(500)}`),
    type("x", "b"),
    p(`<!--<w:r>-->${r("axb")}${(r("c", boldFrench) + r("d")).repeat(500)}`),
  ],
  [
    "a letter in a smart tag",
    p(`<w:smartTag>${r("ab", boldFrench)}</w:smartTag>${r("c", boldFrench)}${r("d")}`),
    type("x", "b"),
    p(`<w:smartTag>${r("axb", boldFrench)}</w:smartTag>${r("c", boldFrench)}${r("d")}`),
  ],
  [
    "a character after others that are written in full, in a link",
    p(link(`<w:r w:rsidR="1"><w:t>"&#x1F600;&amp;b</w:t></w:r>`)),
    type(" ", "b"),
    p(link(`<w:r w:rsidR="1"><w:t>"&#x1F600;&amp; b</w:t></w:r>`)),
  ],
  [
    "a blank at the end of deleted text",
    p(
      `<w:del w:id="1" w:author="A" w:x="1"> <w:r><w:delText>ab</w:delText></w:r></w:del>${r("c")}`,
    ),
    (tr) => tr.insert(3, schema.text(" ", tr.doc.resolve(2).marks())),
    p(
      `<w:del w:id="1" w:author="A" w:x="1"> <w:r><w:delText xml:space="preserve">ab </w:delText></w:r></w:del>${r("c")}`,
    ),
  ],
  [
    "a word deleted across runs",
    p(r(" ", french) + r("ab") + permission + r("c") + permission + r("de")),
    (tr, at) => tr.delete(at("bcd"), at("bcd") + 3),
    p(r(" ", french) + r("a") + permission + permission + r("e")),
  ],
  [
    "a letter beside a comment",
    p(mark("commentRangeStart") + r("ab") + mark("commentRangeEnd") + styledCommentMark),
    type("x", "b"),
    p(mark("commentRangeStart") + r("axb") + mark("commentRangeEnd") + styledCommentMark),
  ],
  [
    "a bold word",
    p(r("a", french) + r("bc", french), group),
    addBold("c"),
    p(r("a", french) + r("b", french) + r("c", boldFrench), group),
  ],
  [
    "a bold tab between words",
    p(`<w:r>${french}<w:t>a</w:t><w:tab/><w:t>b</w:t></w:r>`),
    (tr) => tr.addMark(2, 3, schema.mark("bold")),
    p(`${r("a", french)}<w:r>${boldFrench}<w:tab/></w:r>${r("b", french)}`),
  ],
  [
    "a bold form field",
    p(
      fieldChar("begin", "<w:ffData/>") + fieldChar("separate") + r("a", french) + fieldChar("end"),
    ),
    (tr) => tr.addMark(1, 2, schema.mark("bold")),
    p(
      fieldChar("begin", "<w:ffData/>") +
        fieldChar("separate") +
        r("a", boldFrench) +
        fieldChar("end"),
    ),
  ],
  [
    "a bold form field that is empty",
    p(fieldChar("begin", "<w:ffData/>") + fieldChar("end")),
    (tr) => tr.addMark(1, 2, schema.mark("bold")),
    p(fieldChar("begin", "<w:ffData/>") + fieldChar("end")),
  ],
  [
    "a letter beside a field in runs that hold other text",
    p(
      `<w:r><w:t>a</w:t>${character("begin")}</w:r><w:r>${character("separate")}<w:t>1</w:t>${character("end")}<w:t>b</w:t></w:r>`,
    ),
    type("x", "b"),
    p(
      `<w:r><w:t>a</w:t>${character("begin")}</w:r><w:r>${character("separate")}<w:t>1</w:t>${character("end")}<w:t>xb</w:t></w:r>`,
    ),
  ],
  [
    "all the text of a content control",
    p(r("a") + control(r("bc"))),
    (tr, at) => tr.insertText("xy", at("bc"), at("bc") + 2),
    p(r("a") + control(r("xy")).replace("<w:sdtPr></w:sdtPr>", "<w:sdtPr/>")),
  ],
  [
    "a line break in a control inside another",
    p(control(`\n${control(`\n${r("ab", french)}\n`)}\n`)),
    (tr, at) => tr.insert(at("ab") + 2, schema.node("hardBreak")),
    p(control(`\n${control(`\n${r("ab", french)}<w:r><w:br w:type="textWrapping"/></w:r>\n`)}\n`)),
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
      // `c` is alone in its control, which is expected to go with it, while the control round `a`
      // and `b` stays for `b`. The second call looks up `a` in the text that the first one left.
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
    "a paragraph cut in two between things that must not double",
    p(r("a") + permission + r("bc") + permission + r("d")),
    split("c"),
    p(r("a") + permission + r("b") + permission) + p(r("c") + r("d")),
  ],
  [
    "a paragraph cut in two whose comment has its mark behind it",
    p(mark("commentRangeStart") + r("ab") + mark("commentRangeEnd")) + p(commentMark + r("c")),
    split("b"),
    p(mark("commentRangeStart") + r("a")) +
      p(r("b") + mark("commentRangeEnd")) +
      p(commentMark + r("c")),
  ],
  [
    "the same with a letter typed before that mark",
    p(mark("commentRangeStart") + r("ab") + mark("commentRangeEnd")) + p(commentMark + r("c")),
    (tr, at) => {
      // The split looks up `b` after the letter is in. The end of the range has to go with `b`
      // into the new paragraph, and the reference has to stay in front of `xc`.
      type("x", "c")(tr, at);
      split("b")(tr, at);
    },
    p(mark("commentRangeStart") + r("a")) +
      p(r("b") + mark("commentRangeEnd")) +
      p(commentMark + r("xc")),
  ],
  [
    "a letter before a page break that ends a section",
    p(r("a") + pageBreak, sectionEnd) + p(r("b")) + section("oddPage"),
    (tr) => tr.insertText("x", 2),
    p(r("ax") + pageBreak, sectionEnd) + p(r("b")) + section("oddPage"),
  ],
  [
    "a section break that is removed with the page break before it",
    p(r("a") + pageBreak, sectionEnd) + p(r("b")) + section("nextPage"),
    (tr) =>
      tr
        .setNodeAttribute(0, "sectionBreakType", null)
        .setNodeAttribute(0, "sectionProperties", null),
    p(r("a")) + p(r("b")) + section("nextPage"),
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
    "a joined paragraph with a comment at its end",
    p(r("a")) + p(mark("commentRangeStart") + r("b") + mark("commentRangeEnd") + commentMark),
    join("b"),
    p(r("a") + mark("commentRangeStart") + r("b") + mark("commentRangeEnd") + commentMark),
  ],
  [
    "a paragraph joined and cut again whose bookmark ended behind it",
    p(r("a")) + p(mark("bookmarkStart") + r("bc")) + mark("bookmarkEnd"),
    (tr, at) => {
      // After the join `bc` no longer begins a paragraph, and the split then makes a new one for
      // `c`. The bookmark's end, which stood between blocks, is expected inside that new
      // paragraph, so the bookmark still covers `b` and `c`.
      join("b")(tr, at);
      split("c")(tr, at);
    },
    p(r("a") + mark("bookmarkStart") + r("b")) + p(r("c") + mark("bookmarkEnd")),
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
    "a letter in a title that the package has elsewhere too",
    control(p(r("ab") + control(r("c"), title)), title) + p(control(r("d"), title)),
    type("x", "b"),
    control(p(r("axb") + control(r("c"), title))) + p(control(r("d"), title)),
  ],
  [
    "the empty line that ends the contents, deleted",
    p(contentsChar("begin") + contentsChar("separate") + r("a")) +
      p(contentsChar("end")) +
      p(r("b")),
    (tr) => tr.delete(3, 5),
    p(contentsChar("begin") + contentsChar("separate") + r("a") + contentsChar("end")) + p(r("b")),
  ],
  [
    "the first line of the contents, deleted",
    p(contentsChar("begin") + contentsChar("separate") + r("a")) +
      p(r("b")) +
      p(contentsChar("end")),
    deleteParagraph("a"),
    p(contentsChar("begin") + contentsChar("separate") + r("b")) + p(contentsChar("end")),
  ],
  [
    "all of the contents, deleted",
    p(r("a")) + p(contentsChar("begin") + r("b")) + p(contentsChar("end") + r("c")) + p(r("d")),
    (tr, at) => tr.delete(at("b") - 1, at("d") - 1),
    p(r("a")) + p(r("d")),
  ],
  [
    "a line of the contents, copied",
    p(contentsChar("begin") + r("a")) + p(contentsChar("end")),
    (tr) => tr.insert(tr.doc.content.size, tr.doc.child(0)),
    p(contentsChar("begin") + r("a")) + p(contentsChar("end")) + p(r("a")),
  ],
  [
    "a cut over the start of a bookmark",
    p(r("before")) +
      p(bookmarkStart + r("a")) +
      p(r("b") + r("behind", french) + mark("bookmarkEnd")),
    (tr, at) => mendJoin(tr.delete(at("before") + 3, at("behind"))),
    p(r("bef") + bookmarkStart + r("behind", french) + mark("bookmarkEnd")),
  ],
  [
    "a paragraph moved into another cell",
    table(row(p(r("a"))), row(p(r("b", french)))),
    (tr) => {
      // Table, row and cell open at 0, 1 and 2, so the paragraph `a` fills 3 to 6. Three closings
      // and openings further on, the paragraph `b` fills 10 to 13. It must be fetched before the
      // next step replaces it.
      const moved = tr.doc.nodeAt(10)!;
      // An empty paragraph takes the place of `b`, so the second cell is not left without content.
      // Replacing first keeps 6, the end of the first cell's content, valid, because it lies
      // before the replaced range.
      tr.replaceWith(10, 13, schema.node("paragraph")).insert(6, moved);
    },
    table(row(p(r("a")) + p(r("b", french))), row("<w:p></w:p>")),
  ],
  [
    "a paragraph moved out of a table",
    table(row(p(r("a")) + p(r("b", french))), row(p(r("c")))),
    (tr) => {
      // Both paragraphs are in one cell here: `a` fills 3 to 6 and `b` fills 6 to 9.
      const moved = tr.doc.nodeAt(6)!;
      // `tr.doc.content.size` is worked out after `delete` has run, so it is the end of the
      // shortened document, behind the table.
      tr.delete(6, 9).insert(tr.doc.content.size, moved);
    },
    table(row(p(r("a"))), row(p(r("c")))) + p(r("b", french)),
  ],
  [
    "a paragraph moved up",
    p(r("a")) + mark("bookmarkStart") + p(r("b")) + mark("bookmarkEnd") + p(r("c")),
    (tr) => {
      // The bookmark's marks between the blocks take up no positions: the three paragraphs fill 0
      // to 3, 3 to 6 and 6 to 9. The last must be fetched now, as it is no child of `tr.doc` once
      // deleted.
      const last = tr.doc.child(2);
      // Position 0 lies before the deleted range and so needs no correction. The marks have to
      // stay round `b`, although `b` is now the third paragraph.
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
  [
    "a deleted comment with its mark between runs that are read as one",
    p(
      `${mark("commentRangeStart")}${r("a")}${mark("commentRangeEnd")}${r("b")}${commentMark}${r("c")}`,
    ),
    (tr) => tr.removeMark(0, 5, schema.marks.comment),
    p(r("a") + r("b") + r("c")),
  ],
  [
    "a deleted comment with text in the run of its mark",
    p(
      `${mark("commentRangeStart")}${r("a")}${mark("commentRangeEnd")}${r("b", mark("commentReference"))}`,
    ),
    (tr) => tr.removeMark(0, 4, schema.marks.comment),
    p(r("a") + r("b")),
  ],
  [
    "a deleted comment in a smart tag",
    p(
      `<w:smartTag>${mark("commentRangeStart")}${r("a", french)}${mark("commentRangeEnd")}</w:smartTag>${commentMark}`,
    ),
    (tr) => tr.removeMark(0, 3, schema.marks.comment),
    p(`<w:smartTag>${r("a", french)}</w:smartTag>`),
  ],
  [
    "a letter in a paragraph of thousands of pieces",
    manyPieces("word"),
    (tr, at) => tr.insertText("s", at("word") + 4),
    manyPieces("words"),
  ],
])("%s changes nothing else", async (_what, before, change, after) => {
  // The document goes through the editor's form and back even where the edit is small, so this
  // also shows that the conversion itself leaves no traces.
  const { body } = await save(edit(await read(before), change));
  expect(body).toBe(after);
});

const by = (id: number) => `w:id="${id}" w:author="Ed"`;
const added = (content: string, id: number) => `<w:ins ${by(id)}>${content}</w:ins>`;
/**
 * Deleted text has its own element, so both the opening and the closing `w:t>` are renamed. An
 * opening tag with attributes would not match, so the content must have plain `<w:t>` tags.
 */
const cut = (content: string, id: number) =>
  `<w:del ${by(id)}>${content.replaceAll("w:t>", "w:delText>")}</w:del>`;

test("what an editor did is settled with its fields and the ends of paragraphs", async () => {
  // Puts a tracked change on the end of a paragraph, next to a language that has to outlast it.
  const end = (name: string, id: number) =>
    `<w:pPr><w:rPr><w:${name} ${by(id)}/><w:lang w:val="fr-FR"/></w:rPr></w:pPr>`;
  const field = [fieldChar("begin"), r("a", french), fieldChar("end")];
  // The four paragraphs have an added end, a deleted end, a moved end and an untouched one.
  const document = await read(
    p(added(field.join(""), 1), end("ins", 2)) +
      p(cut(r("b"), 4), end("del", 3)) +
      p(r("moved"), end("moveTo", 5)) +
      p(r("c")),
  );
  // What is left of `end` when its change is settled: the entry goes and the language stays.
  const frenchEnd = '<w:pPr><w:rPr><w:lang w:val="fr-FR"/></w:rPr></w:pPr>';
  // `settleAll` accepts by default. The paragraph of `b` goes altogether, as both its text and its
  // end were deleted, and the added field comes through with its begin and end.
  expect((await save(settleAll(document))).body).toBe(
    p(field.join(""), frenchEnd) + p(r("moved"), frenchEnd) + p(r("c")),
  );
});

/**
 * Holds nothing but the change, so an accepted paragraph is expected with no `w:pPr` at all. When
 * it is rejected, the paragraph runs into the next one.
 */
const newEnd = `<w:pPr><w:rPr><w:ins ${by(1)}/></w:rPr></w:pPr>`;
const field = fieldChar("begin") + r("a") + fieldChar("end");

/**
 * The entry goes in as the last of the row's properties. It takes id 1, so changes inside
 * `content` are given other ids.
 */
const changedRow = (name: string, content: string) =>
  row(p(content)).replace("</w:trPr>", `<w:${name} ${by(1)}/></w:trPr>`);

// A row gives its name, the body before, the body once all is accepted, and the body once all is
// rejected. Rejecting the words that a comment is on removes the comment's range as well, and
// rejecting the only row of a table leaves an empty paragraph in place of the table.
test.each([
  [
    "page break before an added end",
    p(added(pageBreak, 2), newEnd) + p(r("b")),
    p(pageBreak) + p(r("b")),
    p(r("b")),
  ],
  [
    "page break beside added text",
    p(added(r("a"), 1) + added(pageBreak, 2) + r("b")),
    p(r("a") + pageBreak + r("b")),
    p(r("b")),
  ],
  [
    "page break that was cut between words",
    p(r("a") + cut(pageBreak, 1) + r("b")),
    p(r("a") + r("b")),
    p(r("a") + pageBreak + r("b")),
  ],
  [
    "comment on added words",
    p(
      r("a") +
        mark("commentRangeStart") +
        added(r("b"), 2) +
        mark("commentRangeEnd") +
        added(commentMark, 3),
    ),
    p(r("a") + mark("commentRangeStart") + r("b") + mark("commentRangeEnd") + commentMark),
    p(r("a")),
  ],
  [
    "table row that was cut",
    table(row(p(r("a"))), changedRow("del", cut(r("b"), 2))) + p(r("c")),
    table(row(p(r("a")))) + p(r("c")),
    table(row(p(r("a"))), row(p(r("b")))) + p(r("c")),
  ],
  [
    "table that was added",
    table(changedRow("ins", added(r("a"), 2))),
    table(row(p(r("a")))),
    "<w:p></w:p>",
  ],
  ["field that was cut", p(cut(field, 1) + r("b")), p(r("b")), p(field + r("b"))],
])("a tracked %s is settled with what is seen", async (_what, before, accepted, rejected) => {
  const document = await read(before);
  // Both outcomes start from the same `document`, each with an editor state of its own. Accepting
  // comes first, as in the columns of the table, and `Promise.all` keeps that order whichever save
  // ends first.
  const settled = [acceptChange, rejectChange].map((settle) => save(settleAll(document, settle)));
  expect((await Promise.all(settled)).map(({ body }) => body)).toEqual([accepted, rejected]);
});
