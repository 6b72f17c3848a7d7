/*
 * Checks what an edit in the editor makes of the document model. A document is turned into editor
 * nodes, changed by a ProseMirror transaction, and converted back with the old document at hand.
 * The tests then look at what was kept: content that the page does not show, formatting that comes
 * from styles, unique paragraph ids, and records that should be the very same objects as before.
 * Tables of cases cover single edits, and one test applies a long chain of pseudo-random ones.
 */
import type { Node } from "prosemirror-model";
import { AllSelection, EditorState, TextSelection, type Transaction } from "prosemirror-state";
import { canJoin } from "prosemirror-transform";
import { expect, test } from "vitest";
import type { Document } from "../../../model/document";
import type { ParagraphFormatting, TabStop, TextFormatting } from "../../../model/formatting";
import type { Hyperlink, ParagraphContent, TrackedChange } from "../../../model/paragraph";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import { mendJoin } from "../../schema/base/mendJoin";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { marked, p } from "../../schema/testDocs";
import { fromProseDoc } from "./fromProseDoc";
import { documentOf, para, run, show, styled, table } from "./testModel";
import { toProseDoc } from "./toProseDoc";

/**
 * The result of an edit is ignored, as the steps gather in the transaction; this lets a case
 * return whatever its last call gives.
 */
type Edit = (tr: Transaction, at: (text: string) => number) => unknown;

/** The document after an edit; `at` finds the place before a text. */
function edit(document: Document, change: Edit): Document {
  const { styles } = document.package;
  // One transaction takes all the steps of a case. Searches read `tr.doc`, which already contains
  // the earlier steps, so a place asked for later needs no mapping.
  const { tr } = EditorState.create({ doc: toProseDoc(document, { styles }) });
  change(tr, (text) => {
    const places: number[] = [];
    tr.doc.descendants((node, pos) => {
      // Nodes without text count as not found. A text is found only within one text node, so a
      // search cannot reach across a change of marks.
      const index = node.text?.indexOf(text) ?? -1;
      if (index >= 0) places.push(pos + index);
    });
    // A mistyped search text fails here with its name, instead of handing an undefined position to
    // the edit.
    if (places[0] === undefined) throw new Error(`No text node holds "${text}".`);
    return places[0];
  });
  return fromProseDoc(tr.doc, document);
}

/**
 * A table is shown by its name alone, so a change inside its cells does not appear in these
 * strings.
 */
const showAll = ({ package: { document } }: Document) =>
  document.content.map((block) => (block.type === "table" ? "table" : show(block))).join(" ¶ ");

const { bold, comment, deletion, hyperlink, insertion } = schema.marks;
const type =
  (text: string, before: string): Edit =>
  (tr, at) =>
    tr.insertText(text, at(before));
/**
 * A character takes one position in a text node, so the length of the string is also the distance
 * to its end. Both places are read before the deletion is made.
 */
const remove =
  (text: string): Edit =>
  (tr, at) =>
    tr.delete(at(text), at(text) + text.length);
const mark =
  (text: string, name: "bold" | "comment", attrs = {}): Edit =>
  (tr, at) =>
    tr.addMark(at(text), at(text) + text.length, schema.mark(name, attrs));

/**
 * In the editor this stands as the single character ☺, which is how a case below can delete it
 * together with its neighbours.
 */
const symbol = run([{ type: "symbol", font: "Wingdings", char: "F04A" }]);
const pageBreak = run([{ type: "break", breakType: "page" }]);
/**
 * It serves as a tag on a run: where it turns up in an expected string, the text there has kept
 * the formatting of its old run.
 */
const strong = { styleId: "Strong" };
const bookmarkStart: ParagraphContent = { type: "bookmarkStart", id: 1, name: "a" };
const bookmarkEnd: ParagraphContent = { type: "bookmarkEnd", id: 1 };
const bookmark = (...items: ParagraphContent[]): ParagraphContent[] => [
  bookmarkStart,
  ...items,
  bookmarkEnd,
];
const commented = (...items: ParagraphContent[]): ParagraphContent[] => [
  { type: "commentRangeStart", id: 2 },
  ...items,
  { type: "commentRangeEnd", id: 2 },
];
const link = (text: string): Hyperlink => ({
  type: "hyperlink",
  href: "http://a",
  target: "_blank",
  children: [run(text)],
});
const control = (text: string): ParagraphContent => ({
  type: "inlineSdt",
  properties: { sdtType: "richText" },
  content: [run(text)],
});
/**
 * It has no result to show, yet takes one position in the editor, so a mark from 1 to 2 covers it
 * when it stands alone in the first paragraph.
 */
const field: ParagraphContent = {
  type: "complexField",
  instruction: "PAGE",
  fieldType: "PAGE",
  fieldCode: [],
  fieldResult: [],
};
const equation: ParagraphContent = { type: "mathEquation", display: "inline", ommlXml: "" };
const inserted = (text: string): TrackedChange => ({
  type: "insertion",
  info: { id: 7, author: "Ed" },
  content: [run(text)],
});

// Each row has a name, the items of each paragraph, the edit, and the expected text. In that text
// a space parts the items, braces hold the formatting of a run, and ¶ stands between blocks.
// Numeric positions count from 0 before the first paragraph; its text begins at 1, and a paragraph
// of one letter takes three positions.
test.each<[string, ParagraphContent[][], Edit, string]>([
  [
    "typing keeps what the page does not show",
    [[...bookmark(run("ab", strong), symbol), ...commented(run("cd"))]],
    type("x", "b"),
    "<bookmarkStart 1> {styleId:Strong}axb <symbol> <bookmarkEnd 1> <commentRangeStart 2> cd <commentRangeEnd 2>",
  ],
  [
    "words on both sides of hidden text and of a symbol",
    [[run("a b "), run("secret", { hidden: true }), run("c d"), symbol, run("e")]],
    (tr, at) => {
      // The search for "e" would stop in "secret" if hidden text were in the editor. It finds the
      // last run instead, and the letter typed there joins the run of the symbol before it.
      for (const letter of "ade") type("x", letter)(tr, at);
    },
    "xa b  {hidden:true}secret c xd <symbol>x e",
  ],
  [
    "text behind a comment",
    [[...commented(run("a")), run("b")]],
    type("x", "b"),
    "<commentRangeStart 2> a <commentRangeEnd 2> xb",
  ],
  [
    "letters on both sides of a comment",
    [[run("a "), ...commented(run("few words")), run(" b")]],
    (tr, at) => tr.insertText("x", at(" b")).insertText("x", at("few")),
    "a x <commentRangeStart 2> few words <commentRangeEnd 2> x b",
  ],
  ["a symbol inside deleted text", [[run("ab"), symbol, run("cd")]], remove("b☺c"), "a d"],
  [
    "bookmarks around deleted text",
    [[run("a"), ...bookmark(run("b")), run("c")]],
    remove("b"),
    "a <bookmarkStart 1> <bookmarkEnd 1> c",
  ],
  [
    "a name replaced twice",
    [[run("Ann "), symbol, run("met", strong), run(" Ann")]],
    (tr, at) => tr.insertText("Eve", at(" Ann") + 1, at(" Ann") + 4).insertText("Eve", 1, 4),
    "Eve  <symbol> {styleId:Strong}met  Eve",
  ],
  [
    "one bold word",
    [[run("a word more", strong)]],
    mark("word", "bold"),
    "{styleId:Strong}a  {styleId:Strong,bold:true,boldCs:true}word {styleId:Strong} more",
  ],
  [
    "a bold line with its tab",
    [[run([{ type: "text", text: "a" }, { type: "tab" }], strong)]],
    (tr) => tr.addMark(1, 3, bold.create()),
    "{styleId:Strong,bold:true,boldCs:true}a<tab>",
  ],
  ["text in a link", [[link("ab")]], type("x", "b"), "link(axb)"],
  ["text in a tracked change", [[inserted("ab")]], type("x", "b"), "insertion 7(axb)"],
  [
    "a tracked deletion of inserted text",
    [[inserted("ab")]],
    (tr) => tr.addMark(2, 3, deletion.create({ revisionId: 8, author: "Ann" })),
    "insertion 7(a deletion 8(b))",
  ],
  ["an accepted change", [[inserted("ab")]], (tr) => tr.removeMark(1, 3, insertion), "ab"],
  [
    "a link over a field and an equation",
    [[run("a"), field, equation]],
    (tr) => tr.addMark(1, 4, hyperlink.create({ href: "x" })),
    "link(a) complexField() <mathEquation>",
  ],
  [
    "a bold field without a result",
    [[field]],
    (tr) => tr.addMark(1, 2, bold.create()),
    "complexField({bold:true,boldCs:true})",
  ],
  ["a link taken off", [[link("ab"), run("c")]], (tr) => tr.removeMark(1, 3, hyperlink), "ab c"],
  [
    "a divided paragraph",
    [[run("a"), symbol, ...bookmark(run("bc"), symbol)]],
    (tr) => tr.split(4),
    "a <symbol> <bookmarkStart 1> b ¶ c <symbol> <bookmarkEnd 1>",
  ],
  [
    "a copied paragraph",
    [[...bookmark(run("a", strong), symbol)]],
    (tr) => tr.insert(4, tr.doc.child(0)),
    "<bookmarkStart 1> {styleId:Strong}a <symbol> <bookmarkEnd 1> ¶ {styleId:Strong}a <symbol>",
  ],
  [
    "a paragraph cut and pasted",
    [[run("one", strong), symbol], [run("two")]],
    (tr) => {
      // Going through JSON gives a new node with the same attributes and content, as pasting does,
      // so the old paragraph cannot be found by the identity of its node. With three letters and a
      // symbol it takes the positions 0 to 6.
      const pasted = schema.nodeFromJSON(tr.doc.child(0).toJSON());
      tr.delete(0, 6).insert(tr.doc.content.size, pasted);
    },
    "two ¶ {styleId:Strong}one <symbol>",
  ],
  [
    "a paragraph of another book, pasted twice",
    [[run("one")]],
    (tr) => {
      // The same node object goes in twice, with a conversion between the two that knows no old
      // document. What that conversion leaves behind must not disturb the next one, and "B0" may
      // not end up on both paragraphs.
      const pasted = p({ paraId: "B0" }, "two");
      tr.insert(5, pasted);
      fromProseDoc(tr.doc);
      tr.insert(5, pasted);
    },
    "one ¶ two ¶ two",
  ],
  [
    "joined paragraphs",
    [[run("one")], [run("two", strong), symbol]],
    (tr) => mendJoin(tr.join(5)),
    "one {styleId:Strong}two <symbol>",
  ],
  [
    "a cut from one paragraph into another",
    [[run("one"), symbol], [run("gone")], [run("another", strong), symbol]],
    (tr, at) =>
      tr.setSelection(TextSelection.create(tr.doc, at("ne"), at("ther"))).deleteSelection(),
    "o {styleId:Strong}ther <symbol>",
  ],
  [
    "all deleted, also the chart that is not shown",
    [[run([{ type: "rawXml", xml: "<w:drawing/>" }]), run("one")], [run("two")]],
    (tr) => tr.setSelection(new AllSelection(tr.doc)).deleteSelection(),
    "",
  ],
  ["text before a page break", [[run("a"), pageBreak, run("b")]], type("x", "a"), "xa <break> b"],
  [
    "new page breaks",
    [[run("a")], [run("b")]],
    (tr) => {
      // The later place comes first, so that the break put in at 0 does not move it. Of the two
      // breaks behind "a", the first joins its paragraph and the second becomes a paragraph of its
      // own.
      const made = schema.node("pageBreak");
      tr.insert(3, [made, made]).insert(0, made);
    },
    "<break> a <break> ¶ <break> ¶ b",
  ],
  [
    "a page break before the empty line that begins the book",
    [[], [run("a")]],
    (tr) => tr.insert(0, schema.node("pageBreak")),
    "<break> ¶  ¶ a",
  ],
  ["a deleted page break", [[run("a"), pageBreak, run("b")]], (tr) => tr.delete(3, 4), "a ¶ b"],
  [
    "text behind a note",
    [[run([{ type: "footnoteRef", id: 3 }], strong), run("b")]],
    type("x", "b"),
    "{styleId:Strong}<footnoteRef> xb",
  ],
  [
    "a new comment",
    [[run("a word more", strong)]],
    mark("word", "comment", { commentId: 5 }),
    "{styleId:Strong}a  <commentRangeStart 5> {styleId:Strong}word <commentRangeEnd 5> {styleId:Strong} more",
  ],
  [
    "a comment on half a link",
    [[link("ab")]],
    mark("b", "comment", { commentId: 5 }),
    "<commentRangeStart 5> link(ab) <commentRangeEnd 5>",
  ],
  [
    "a comment inside a content control",
    [[run("a"), control("bc"), run("d")]],
    mark("c", "comment", { commentId: 5 }),
    "a <commentRangeStart 5> inlineSdt(bc) <commentRangeEnd 5> d",
  ],
  [
    "a comment on two paragraphs",
    [[run("one")], [run("two")]],
    (tr) => tr.addMark(2, 8, comment.create({ commentId: 5 })),
    "o <commentRangeStart 5> ne ¶ tw <commentRangeEnd 5> o",
  ],
  [
    "a commented word moved into another paragraph",
    [[...commented(run("a")), run("b")], [run("c")]],
    (tr) => {
      // The slice is taken before the deletion and keeps the comment mark on "a". Afterwards the
      // first paragraph takes three positions, so 4 is the place before "c". Both ends of the
      // comment must follow the word.
      const moved = tr.doc.slice(1, 2);
      tr.delete(1, 2).replace(4, 4, moved);
    },
    "b ¶ <commentRangeStart 2> a <commentRangeEnd 2> c",
  ],
  [
    "a letter beside its like at the end of a comment",
    [[...commented(run("three")), run(" four")]],
    (tr) => tr.insertText("e", 5),
    "<commentRangeStart 2> threee <commentRangeEnd 2>  four",
  ],
  [
    "the last paragraph of a comment deleted",
    [
      [{ type: "commentRangeStart", id: 2 }, run("a")],
      [run("b")],
      [run("c"), { type: "commentRangeEnd", id: 2 }],
      [run("d")],
    ],
    (tr) => tr.delete(6, 9),
    "<commentRangeStart 2> a ¶ b <commentRangeEnd 2> ¶ d",
  ],
  [
    "the first paragraph of a bookmark deleted",
    [[bookmarkStart, run("a")], [run("b")], [run("c"), bookmarkEnd]],
    (tr) => tr.delete(0, 3),
    "<bookmarkStart 1> b ¶ c <bookmarkEnd 1>",
  ],
  [
    "all paragraphs of a bookmark deleted",
    [[run("a")], [bookmarkStart, run("b")], [run("c"), bookmarkEnd]],
    (tr) => tr.delete(3, 9),
    "a",
  ],
  [
    "a deleted comment",
    [
      [run("a"), { type: "commentRangeStart", id: 2 }, run("b")],
      [run("c"), { type: "commentRangeEnd", id: 2 }],
    ],
    (tr) => tr.removeMark(1, tr.doc.content.size, comment),
    "a b ¶ c",
  ],
])("%s", (_what, paragraphs, change, expected) => {
  // The ids A0, A1 and so on let the last check see whether dividing or copying a paragraph gives
  // its id out twice.
  const document = documentOf(
    paragraphs.map((items, index) => ({ ...para(...items), paraId: `A${index}` })),
  );
  const after = edit(document, change);
  expect(showAll(after)).toBe(expected);
  // Blocks without an id are left out, since new paragraphs may have none and several of them
  // would look like duplicates.
  const ids = after.package.document.content.flatMap((block) =>
    block.type === "paragraph" ? (block.paraId ?? []) : [],
  );
  // A set drops repeated values, so the two lists are equal only when no id occurs twice.
  expect(ids).toEqual([...new Set(ids)]);
});

const tabStop = (position: number, alignment: TabStop["alignment"] = "left"): TabStop => ({
  position,
  alignment,
});

/**
 * The styles set values that the cases then repeat, override or take back. A value equal to that
 * of the style should not be written into the paragraph, while one that is missing from the page
 * has to be switched off there.
 */
const STYLES: StyleDefinitions = {
  styles: [
    {
      styleId: "Heading",
      type: "paragraph",
      pPr: { alignment: "center", spaceBefore: 240, numPr: { numId: 3 } },
      rPr: { bold: true, underline: { style: "single" }, color: { rgb: "FF0000" }, fontSize: 40 },
    },
    {
      styleId: "Quote",
      type: "paragraph",
      pPr: { indentLeft: 720, keepNext: true },
      rPr: { fontSize: 20 },
    },
    { styleId: "Secret", type: "paragraph", rPr: { hidden: true } },
    {
      styleId: "List",
      type: "paragraph",
      pPr: {
        indentLeft: 720,
        indentFirstLine: -360,
        hangingIndent: true,
        tabs: [tabStop(100), tabStop(200)],
      },
    },
  ],
};

// The columns are the formatting in the file, the attributes that the edit sets, and the
// formatting expected afterwards. Null takes a value back: without a style the entry just goes,
// but against the "Heading" style it needs an explicit 0 for the space and for `numId`. A tab stop
// of the style is likewise taken off by a "clear" stop at position 100.
test.each<[string, ParagraphFormatting, Partial<ParagraphAttrs>, ParagraphFormatting | undefined]>([
  ["a new indent", { keepNext: true }, { indentLeft: 360 }, { keepNext: true, indentLeft: 360 }],
  [
    "a spacing of 0",
    { widowControl: false },
    { spaceAfter: 0 },
    { widowControl: false, spaceAfter: 0 },
  ],
  ["a value taken back", { spaceBefore: 100 }, { spaceBefore: null }, undefined],
  [
    "values of the style taken back",
    { styleId: "Heading" },
    { spaceBefore: null, numPr: null },
    { styleId: "Heading", spaceBefore: 0, numPr: { numId: 0 } },
  ],
  [
    "a change beside values of the style",
    { styleId: "Heading", pageBreakBefore: false },
    { keepNext: true },
    { styleId: "Heading", pageBreakBefore: false, keepNext: true },
  ],
  [
    "a hanging indent of another size",
    { styleId: "List" },
    { indentFirstLine: 200 },
    { styleId: "List", indentFirstLine: 200, hangingIndent: true },
  ],
  [
    "one of the style's tab stops is taken off",
    { styleId: "List" },
    { tabs: [tabStop(200)] },
    { styleId: "List", tabs: [tabStop(100, "clear"), tabStop(200)] },
  ],
  [
    "a list level, which has indents of its own",
    { styleId: "List", numPr: { numId: 3 } },
    { numPr: { numId: 3, ilvl: 1 }, indentLeft: null, indentFirstLine: null, hangingIndent: null },
    { styleId: "List", numPr: { numId: 3, ilvl: 1 } },
  ],
  [
    "another style",
    { styleId: "Heading", alignment: "right", widowControl: false },
    { styleId: "Quote", indentLeft: 720, keepNext: true, spaceBefore: null, numPr: null },
    { styleId: "Quote", alignment: "right", widowControl: false },
  ],
])("the formatting of a paragraph after %s", (_what, formatting, attrs, expected) => {
  const document = documentOf([styled(formatting, "a")], { styles: STYLES });
  // `setNodeMarkup` replaces the whole set of attributes, so the old ones are spread first;
  // otherwise the rest would fall back to their defaults. Null keeps the node type.
  const after = edit(document, (tr) =>
    tr.setNodeMarkup(0, null, { ...tr.doc.child(0).attrs, ...attrs }),
  );
  expect(after.package.document.content[0]?.formatting).toEqual(expected);
});

// `removeMark` without a mark takes all marks off the range. In the first case the size of 40 is
// put back, so "b" differs from its style in weight, underline and colour, and these three are
// written as switched off. The second keeps the East Asian font, although the Latin one is gone
// with its mark.
test.each<[string, TextFormatting | undefined, Edit, string]>([
  [
    "what the style switches on is switched off",
    undefined,
    (tr) => tr.removeMark(2, 3).addMark(2, 3, schema.mark("fontSize", { size: 40 })),
    "a {bold:false,boldCs:false,underline:{style:none},color:{rgb:000000}}b c",
  ],
  [
    "another style takes its own formatting along",
    { fontFamily: { ascii: "Arial", eastAsia: "SimSun" }, bold: false },
    (tr) =>
      tr
        .setNodeMarkup(0, null, { ...tr.doc.child(0).attrs, styleId: "Quote" })
        .removeMark(1, 4)
        .addMark(1, 4, schema.mark("fontSize", { size: 20 })),
    "{fontFamily:{eastAsia:SimSun}}abc",
  ],
  [
    "words on the page stay there in a style that hides text",
    undefined,
    (tr) =>
      tr.setNodeMarkup(0, null, { ...tr.doc.child(0).attrs, styleId: "Secret" }).removeMark(1, 4),
    "{hidden:false}abc",
  ],
  [
    "a colour of one's own behind the text",
    undefined,
    (tr) => tr.addMark(1, 4, schema.mark("highlight", { color: "#FFEEAA" })),
    "{shading:{pattern:clear,fill:{rgb:FFEEAA}}}abc",
  ],
])("%s", (_what, formatting, change, expected) => {
  // The paragraph begins in the "Heading" style, so "abc" enters the editor with the look of that
  // style before the edit changes it.
  const document = documentOf([styled({ styleId: "Heading" }, run("abc", formatting))], {
    styles: STYLES,
  });
  expect(showAll(edit(document, change))).toBe(expected);
});

test("a paragraph of very many pieces holds what the page shows, whatever was done to it", () => {
  let seed = 1;
  // A Lehmer generator with a fixed seed, so a failure comes back in the same way on the next run.
  // The first value is 48271. The products stay below 2^53 and are therefore exact, and the seed
  // never reaches 0, since the modulus is prime.
  const random = (limit: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % limit;
  };
  // Bold changes from run to run, which keeps neighbours from merging into one text node and
  // leaves a thousand pieces to compare.
  const runs = Array.from({ length: 1000 }, (_, index) =>
    run(`${index} `, { bold: index % 2 > 0 }),
  );
  const document = documentOf([para("a"), para(...runs), para("b")]);
  // The string of a fragment has its texts and the names of their marks, but no attributes, so the
  // comparison sees bold and wording while ids and paragraph formatting stay out of it.
  const listTexts = ({ children }: Node) => children.map(({ content }) => `${content}`);
  let state = EditorState.create({ doc: toProseDoc(document) });
  for (let edits = 0; edits < 60; edits++) {
    const { doc, tr } = state;
    const at = 1 + random(doc.content.size - 2);
    // A place between two paragraphs is no place for typing, so that round is passed over, though
    // it counts among the sixty.
    if (!doc.resolve(at).parent.isTextblock) continue;
    // These are functions so that just the chosen one touches the transaction. Joining asks
    // `canJoin` first, as there is nothing to join before the first paragraph and `join` would
    // throw.
    const kinds = [
      () => tr.insertText("x", at),
      () => tr.delete(at, Math.min(at + random(60), doc.content.size - 1)),
      () => tr.addMark(at, at + random(9), bold.create()),
      () => tr.split(at),
      () => canJoin(doc, doc.resolve(at).before()) && tr.join(doc.resolve(at).before()),
    ];
    kinds[random(kinds.length)]?.();
    state = state.apply(tr);
    // The old document stays the first one throughout while the edits pile up, so the conversion
    // has to match text that drifts ever further from its source.
    const after = fromProseDoc(state.doc, document);
    expect(listTexts(toProseDoc(after))).toEqual(listTexts(state.doc));
  }
});

test("page breaks in a row come back without a line between them", () => {
  const document = documentOf([para("a"), para("b")]);
  // The outer two are the paragraphs already there; the three breaks between them go in at 3,
  // right behind the first. An extra "paragraph" in the result would be an empty line on the page.
  const pages = ["paragraph", "pageBreak", "pageBreak", "pageBreak", "paragraph"];
  const after = edit(document, (tr) =>
    tr.insert(
      3,
      pages.slice(1, -1).map((name) => schema.node(name)),
    ),
  );
  expect(toProseDoc(after).children.map(({ type }) => type.name)).toEqual(pages);
});

test("a new empty line keeps the size chosen for it in a document without styles", () => {
  const formatting = { runProperties: { fontSize: 40 } };
  // The new paragraph has no text whose marks could carry the size, so it must come back from the
  // attribute of the paragraph.
  const after = edit(documentOf([para("a")]), (tr) =>
    tr.insert(3, p({ defaultTextFormatting: formatting.runProperties })),
  );
  expect(after.package.document.content).toEqual([para("a"), styled(formatting)]);
});

test("a chart, which is not shown, stays in a paragraph that is formatted", () => {
  // The paragraph looks empty in the editor, so its run can come back only from the old document,
  // even though the paragraph itself has changed.
  const chart = para(run([{ type: "rawXml", xml: "<w:drawing/>" }]));
  const after = edit(documentOf([chart]), (tr) => tr.setNodeAttribute(0, "alignment", "center"));
  expect(after.package.document.content).toEqual([
    { ...chart, formatting: { alignment: "center" } },
  ]);
});

test("a paragraph that has its line spacing from a style gets it with the rule", () => {
  const double = {
    type: "paragraph",
    styleId: "Loose",
    pPr: { lineSpacing: 276, lineSpacingRule: "auto" },
  } as const;
  const document = documentOf([styled({ styleId: "Loose" }, "a")], {
    styles: { styles: [double] },
  });
  // The edit sets the number alone. The rule is expected beside it in the paragraph's own
  // formatting, although the style already has the same one.
  const after = edit(document, (tr) => tr.setNodeAttribute(0, "lineSpacing", 480));
  expect(after.package.document.content).toMatchObject([
    { formatting: { lineSpacing: 480, lineSpacingRule: "auto" } },
  ]);
});

test("a new paragraph says only what its style does not", () => {
  const document = documentOf([para("a")], { styles: STYLES });
  // The indent equals that of "Quote" and should vanish from the result, as should the font size
  // of 20 below. The space of 100 and the italics are not in the style and must stay.
  const attrs = { styleId: "Quote", indentLeft: 720, spaceAfter: 100 };
  const after = edit(document, (tr) =>
    tr.insert(0, p(attrs, marked("b", { fontSize: { size: 20 }, italic: {} }))),
  );
  const added = styled(
    { styleId: "Quote", spaceAfter: 100 },
    run("b", { italic: true, italicCs: true }),
  );
  expect(after.package.document.content).toEqual([added, para("a")]);
});

test("the paragraph behind a title stays on its page, also when the style begins a new one", () => {
  const title = { styleId: "Title", type: "paragraph", pPr: { pageBreakBefore: true } } as const;
  const document = documentOf([para("a")], { styles: { styles: [title] } });
  const after = edit(document, (tr) => tr.insert(0, p({ styleId: "Title" }, "b")));
  const [behind] = after.package.document.content;
  // The inserted paragraph does not ask for a page break, but its style does. Leaving the value
  // out would let the style win, so false has to be written.
  expect(behind).toMatchObject({ formatting: { styleId: "Title", pageBreakBefore: false } });
});

/** The blocks by their places in the document before, a changed one with the places of its items. */
function showOrigins(before: Document, after: Document): string {
  const old = before.package.document.content;
  const places = (list: readonly object[], known: readonly object[]): string =>
    list
      .map((one, index) => {
        // `includes` and `indexOf` compare objects by identity, so a number stands for the very
        // same record and an equal copy does not count.
        if (known.includes(one)) return known.indexOf(one);
        // A changed record is compared with the old one at the same index. Its items are listed
        // when both have a content array; otherwise it is "new", as for the table with a changed
        // cell.
        const [edited, source] = [one, known[index]].map(itemsOf);
        return edited && source ? `(${places(edited, source)})` : "new";
      })
      .join(" ");
  return places(after.package.document.content, old);
}

const itemsOf = (record: object | undefined) =>
  record && "content" in record && Array.isArray(record.content) ? record.content : undefined;

// In "((new) 1 2) 1 2" the outer brackets are the changed paragraph and the inner ones its first
// run, whose text is new; the other two items and blocks are untouched. The undone letter shows
// that equal content is enough to get the old records back, even when the editor has made new
// nodes.
test.each<[string, Edit, string]>([
  ["nothing", () => {}, "0 1 2"],
  ["a letter", type("x", "two"), "((new) 1 2) 1 2"],
  ["a letter and its undoing", (tr, at) => tr.insertText("x", 2).delete(at("x"), 3), "0 1 2"],
  ["a letter in a cell", type("x", "b"), "0 1 new"],
  [
    "moving a paragraph",
    (tr) => {
      // The first paragraph has eleven letters and so takes 13 positions, which is where "four"
      // begins. The node is fetched before the deletion, after which that index would give the
      // table.
      const moved = tr.doc.child(1);
      tr.delete(13, 13 + moved.nodeSize).insert(0, moved);
    },
    "1 0 2",
  ],
])("after %s all else is the same record", (_what, change, expected) => {
  const document = documentOf([
    para("one", run("two", { bold: true }), link("three")),
    para("four"),
    table(["a", "b"]),
  ]);
  expect(showOrigins(document, edit(document, change))).toBe(expected);
});
