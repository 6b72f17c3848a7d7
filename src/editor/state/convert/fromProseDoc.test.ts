/*
 * Checks the way back from editor nodes to the blocks of the model. The first table writes the
 * blocks out as short strings and compares those; the second compares only the formatting of one
 * paragraph; the last test runs the whole conversion against an earlier document. As the nodes are
 * built here by hand, no block can be handed back as it was read, and each has to be made from its
 * node.
 */
import type { Node } from "prosemirror-model";
import { expect, test } from "vitest";
import type { ParagraphFormatting } from "../../../model/formatting";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { marked, p } from "../../schema/testDocs";
import { extractBlocks, fromProseDoc } from "./fromProseDoc";
import { convertField } from "./inlineToNodes";
import { documentOf, para, run, show } from "./testModel";

// Documents that were made in the editor, so that nothing is known of their blocks.

const docOf = (...blocks: Node[]) => schema.node("doc", null, blocks);
/**
 * Paragraphs are joined by " ¶ ", so a block too many or too few changes the string. A table is
 * reduced to one word, so its cells are not compared.
 */
const showAll = (...blocks: Node[]) =>
  extractBlocks(docOf(...blocks))
    .map((block) => (block.type === "table" ? "table" : show(block)))
    .join(" ¶ ");

const { tab, hardBreak, pageBreak, horizontalRule, field, sdt } = schema.nodes;
const link = (href: string) => ({ hyperlink: { href } });
/**
 * Built by the forward conversion, so its case goes both ways: two runs become one field node
 * without content, and both have to come back from its attributes. The expected "See  " has two
 * spaces, one from the text and one that `show` puts between runs.
 */
const citation = convertField(
  {
    type: "simpleField",
    fieldType: "CITATION",
    instruction: "",
    content: [run("See "), run("Emma", { italic: true })],
  },
  undefined,
  undefined,
);
/**
 * The author is the same everywhere, so changes differ by id alone; the move cases use id 1 for
 * both halves.
 */
const revision = (revisionId: number) => ({ revisionId, author: "Ed" });

// Rows hold a name, the blocks and the expected string. Some results are easy to break. "12x" on
// note 12 shares its first two characters with the id, so "x" is split off as plain text behind
// the reference. The digits "1" and "2" are joined first, or they would give two references. An
// insertion and a deletion with one id become a move between paragraphs of the body, but stay as
// they are in a text box. A comment that begins inside a link starts behind that link.
test.each<[string, Node[], string]>([
  [
    "text in two formats",
    [p({}, marked("a", { bold: {} }), marked("b", { bold: {}, italic: {} }))],
    "{bold:true,boldCs:true}a {bold:true,boldCs:true,italic:true,italicCs:true}b",
  ],
  ["breaks and tabs", [p({}, "a", tab.create(), hardBreak.create(), "b")], "a <tab> <break> b"],
  ["hyphens", [p({}, "a\u00adb\u2011c")], "a<softHyphen>b<noBreakHyphen>c"],
  [
    "a page break and a rule",
    [p({}, "a"), pageBreak.create(), horizontalRule.create()],
    "a ¶ <break>",
  ],
  [
    "a link in two formats",
    [p({}, marked("a", link("#x")), marked("b", { ...link("#x"), bold: {} }))],
    "link(a {bold:true,boldCs:true}b)",
  ],
  ["two links", [p({}, marked("a", link("x")), marked("b", link("y")))], "link(a) link(b)"],
  [
    "a link around a tab and a note",
    [
      p(
        {},
        marked("a", link("x")),
        tab.create(null, null, [schema.mark("hyperlink", link("x").hyperlink)]),
        marked("1", { ...link("x"), footnoteRef: { id: "1" } }),
        marked("b", link("x")),
      ),
    ],
    "link(a <tab>) <footnoteRef> link(b)",
  ],
  [
    "text in a note's number",
    [p({}, marked("12x", { footnoteRef: { id: "12" } }))],
    "<footnoteRef> x",
  ],
  [
    "a note's number with one bold digit",
    [
      p(
        {},
        marked("1", { footnoteRef: { id: "12" } }),
        marked("2", { footnoteRef: { id: "12" }, bold: {} }),
      ),
    ],
    "<footnoteRef>",
  ],
  [
    "tracked changes",
    [
      p(
        {},
        marked("a", { insertion: revision(1) }),
        marked("b", { deletion: revision(2), ...link("x") }),
      ),
    ],
    "insertion 1(a) deletion 2(link(b))",
  ],
  [
    "a move",
    [p({}, marked("a", { insertion: revision(1) })), p({}, marked("a", { deletion: revision(1) }))],
    "moveTo 1(a) ¶ moveFrom 1(a)",
  ],
  [
    "a move in a text box",
    [
      schema.node("textBox", null, [
        p({}, marked("a", { insertion: revision(1) })),
        p({}, marked("a", { deletion: revision(1) })),
      ]),
    ],
    "box(insertion 1(a) ¶ deletion 1(a))",
  ],
  [
    "a comment",
    [p({}, "a", marked("b", { comment: { commentId: 0 } }), "c")],
    "a <commentRangeStart 0> b <commentRangeEnd 0> c",
  ],
  [
    "a comment from the middle of a link on",
    [
      p(
        {},
        marked("a", link("x")),
        marked("b", { ...link("x"), comment: { commentId: 4 } }),
        marked("c", { comment: { commentId: 4 } }),
      ),
    ],
    "link(a b) <commentRangeStart 4> c <commentRangeEnd 4>",
  ],
  [
    "bookmarks",
    [
      p(
        {
          bookmarks: [
            { id: 1, name: "a" },
            { id: 2, name: "b" },
          ],
        },
        "x",
      ),
    ],
    "<bookmarkStart 1> <bookmarkStart 2> x <bookmarkEnd 1> <bookmarkEnd 2>",
  ],
  ["an empty page number", [p({}, field.create({ fieldType: "PAGE" }))], "simpleField(1)"],
  [
    "a citation in two formats",
    [p({}, citation)],
    "simpleField(See  {italic:true,italicCs:true}Emma)",
  ],
  [
    "a control with a tracked change",
    [p({}, sdt.create(null, [schema.text("a"), marked("b", { insertion: revision(1) })]))],
    "inlineSdt(a insertion 1(b))",
  ],
  [
    "a control pasted into another",
    [p({}, sdt.create(null, [schema.text("a"), sdt.create(null, schema.text("b"))]))],
    "inlineSdt(a b)",
  ],
  [
    "a page number pasted into a control",
    [p({}, sdt.create(null, field.create({ fieldType: "PAGE", instruction: "PAGE" })))],
    "inlineSdt(<fieldChar> <instrText> <fieldChar> 1 <fieldChar>)",
  ],
])("%s", (_what, blocks, expected) => expect(showAll(...blocks)).toBe(expected));

// Zero has to survive as a value, and a paragraph that says nothing gets undefined, not an empty
// object. In the last row the indent that was read, 100, wins over the 300 of the attributes,
// `keepNext` survives although no attribute names it, and the new alignment is added.
test.each<[string, Partial<ParagraphAttrs>, ParagraphFormatting | undefined]>([
  ["nothing", {}, undefined],
  ["values of 0", { outlineLevel: 0, spaceBefore: 0 }, { outlineLevel: 0, spaceBefore: 0 }],
  [
    "a page break before it",
    { pageBreakBefore: true, keepNext: true },
    { pageBreakBefore: true, keepNext: true },
  ],
  [
    "formatting that was read",
    {
      alignment: "center",
      indentLeft: 300,
      _originalFormatting: { indentLeft: 100, pageBreakBefore: false, keepNext: true },
    },
    { alignment: "center", indentLeft: 100, keepNext: true },
  ],
])("a paragraph with %s", (_what, attrs, formatting) => {
  expect(extractBlocks(docOf(p(attrs, "a")))[0]?.formatting).toEqual(formatting);
});

test("everything but the body is that of the document before", () => {
  const before = documentOf([para("a")], { styles: { styles: [] } });
  const doc = docOf(p({}, "b"));
  const after = fromProseDoc(doc, before);
  const body = { ...before.package.document, content: [para("b")] };
  // `fromProseDoc` sets `numbering` even where there is none; `toEqual` takes an undefined key for
  // a missing one.
  expect(after).toEqual({ ...before, package: { ...before.package, document: body } });
  expect(after.package.styles).toBe(before.package.styles);
  // Without an earlier document there is nothing to carry over, so the package holds the body
  // alone.
  expect(fromProseDoc(doc)).toEqual({ package: { document: { content: [para("b")] } } });
});
