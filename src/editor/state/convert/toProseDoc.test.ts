/*
 * Model paragraphs built by hand are converted to editing documents and compared in three ways: as
 * the text that ProseMirror prints for the tree, as paragraph attributes resolved from styles, and
 * as run formatting read back from marks. The fixtures at the top serve the structure cases,
 * `STYLES` the cases about inheritance.
 */
import { expect, test } from "vitest";
import type { BlockContent } from "../../../model/document";
import type { TextFormatting } from "../../../model/formatting";
import type { Paragraph, RunContent } from "../../../model/paragraph";
import type { StyleDefinitions } from "../../../model/styleDefinitions";
import type { ParagraphAttrs } from "../../schema/base/nodeAttrs";
import { documentOf, para, run, styled } from "./testModel";
import { marksToTextFormatting, textFormattingToMarks } from "./textMarks";
import { headerFooterToProseDoc, toProseDoc } from "./toProseDoc";

const pageBreak: RunContent = { type: "break", breakType: "page" };
const text = (text: string): RunContent => ({ type: "text", text });
/**
 * `as const` keeps `type` a literal, without which the object would not fit the union of paragraph
 * contents.
 */
const change = (type: "insertion" | "moveFrom") =>
  ({ type, info: { id: 1, author: "Ed" }, content: [run("a")] }) as const;
const range = (type: "commentRangeStart" | "commentRangeEnd", id: number) =>
  ({ type, id }) as const;
/**
 * The size does not matter here, as the printed tree shows no attributes.
 */
const textBox: RunContent = {
  type: "shape",
  shape: {
    type: "shape",
    shapeType: "textBox",
    size: { width: 0, height: 0 },
    textBody: { content: [para("in")] },
  },
};

// Each row holds a name, the blocks and what stands inside `doc(...)`. For the comment over two
// paragraphs, the last end of id 1 lies in block 1, so after block 0 the comment stays open and
// covers "c" until its end mark. Without an end the lookup falls back to 0, and 0 <= 0 closes the
// comment after the first paragraph, which leaves "b" bare.
test.each<[string, BlockContent[], string]>([
  ["no blocks", [], "paragraph"],
  [
    "text around a page break",
    [para(run([text("a"), pageBreak, text("b")]))],
    'paragraph("a"), pageBreak, paragraph("b")',
  ],
  ["text behind a page break", [para(run([pageBreak, text("b")]))], 'pageBreak, paragraph("b")'],
  ["page breaks alone", [para(run([pageBreak, pageBreak]))], "paragraph, pageBreak"],
  [
    "a text box",
    [para("a", run([textBox, pageBreak]))],
    'paragraph("a"), textBox(paragraph("in")), pageBreak',
  ],
  [
    "hyphens, tabs and breaks",
    [
      para(
        run([
          text("a"),
          { type: "softHyphen" },
          { type: "noBreakHyphen" },
          { type: "tab" },
          { type: "break" },
        ]),
      ),
    ],
    'paragraph("a\u00ad\u2011", tab, hardBreak)',
  ],
  ["an italic tab", [para(run([{ type: "tab" }], { italic: true }))], "paragraph(italic(tab))"],
  [
    "what is not shown",
    [
      para(
        run([{ type: "instrText", text: "x" }, text("")]),
        run([text("secret")], { hidden: true }),
      ),
    ],
    "paragraph",
  ],
  [
    "symbols",
    [
      para(
        run([
          { type: "symbol", font: "Wingdings", char: "F04A" },
          { type: "symbol", font: "Symbol", char: "61" },
          { type: "symbol", font: "Garamond", char: "2766" },
          { type: "symbol", font: "Ornaments", char: "F021" },
        ]),
      ),
    ],
    'paragraph("☺α❦◆")',
  ],
  [
    "a link with a tab",
    [para({ type: "hyperlink", anchor: "x", children: [run([text("a"), { type: "tab" }])] })],
    'paragraph(hyperlink("a"), hyperlink(tab))',
  ],
  [
    "tracked changes",
    [para(change("insertion"), change("moveFrom"))],
    'paragraph(insertion("a"), deletion("a"))',
  ],
  ["a note", [para(run([{ type: "endnoteRef", id: 12 }]))], 'paragraph(footnoteRef("12"))'],
  [
    "a comment over two paragraphs",
    [para("a", range("commentRangeStart", 1), "b"), para("c", range("commentRangeEnd", 1), "d")],
    'paragraph("a", comment("b")), paragraph(comment("c"), "d")',
  ],
  [
    "a comment on an added word and a link",
    [
      para(range("commentRangeStart", 1), change("insertion"), {
        type: "hyperlink",
        anchor: "x",
        children: [run("b")],
      }),
      para(range("commentRangeEnd", 1)),
    ],
    'paragraph(comment(insertion("a")), hyperlink(comment("b"))), paragraph',
  ],
  [
    "a comment without an end",
    [para(range("commentRangeStart", 1), "a"), para("b")],
    'paragraph(comment("a")), paragraph("b")',
  ],
])("%s", (_what, blocks, expected) => {
  const doc = toProseDoc(documentOf(blocks));
  // Creating nodes does not check their content against the schema, so a misplaced node would go
  // unnoticed without this call, which throws.
  doc.check();
  expect(doc.toString()).toBe(`doc(${expected})`);
});

test("a header keeps its page break to itself", () => {
  // With `splitsPages` false the paragraph is converted whole. The break leaves no node, and the
  // two texts, having the same marks, join into one.
  const doc = headerFooterToProseDoc([para(run([text("a"), pageBreak, text("b")]))]);
  expect(doc.toString()).toBe('doc(paragraph("ab"))');
});

const centerStop = { position: 4680, alignment: "center" };
/**
 * `Heading` is not based on `Body`, so it takes neither its alignment nor its list, only the
 * document defaults. Its `numId` 0 means no list. Font size 32 stands over the default 22, while
 * kerning 2 comes through from the defaults.
 */
const STYLES: StyleDefinitions = {
  docDefaults: { rPr: { fontSize: 22, kerning: 2 }, pPr: { spaceAfter: 160 } },
  styles: [
    {
      styleId: "Body",
      type: "paragraph",
      default: true,
      pPr: { alignment: "both", numPr: { numId: 4 }, indentFirstLine: -360, hangingIndent: true },
    },
    {
      styleId: "Heading",
      type: "paragraph",
      pPr: { numPr: { numId: 0 }, tabs: [centerStop, { position: 9360, alignment: "right" }] },
      rPr: { fontSize: 32, underline: { style: "single" } },
    },
    { styleId: "Red", type: "character", rPr: { color: { rgb: "FF0000" } } },
  ],
};

// A first-line indent of its own also ends the hanging indent of `Body`: 300 replaces -360 and
// `hangingIndent` turns false. A cleared tab stop stays in the list as `clear`, in place of the
// style's stop at 9360, while the one at 4680 is inherited.
test.each<[string, Paragraph, Partial<ParagraphAttrs>]>([
  [
    "the default style",
    para("a"),
    {
      alignment: "both",
      spaceAfter: 160,
      numPr: { numId: 4 },
      hangingIndent: true,
      _originalFormatting: null,
    },
  ],
  [
    "values of its own over those of the style",
    styled({ alignment: "center", spaceAfter: 0, indentFirstLine: 300 }, "a"),
    { alignment: "center", spaceAfter: 0, indentFirstLine: 300, hangingIndent: false },
  ],
  [
    "the tab stops of its style that it does not clear",
    styled({ styleId: "Heading", tabs: [{ position: 9360, alignment: "clear" }] }),
    { tabs: [centerStop, { position: 9360, alignment: "clear" }] },
  ],
  ["a style without a list", styled({ styleId: "Heading" }, "a"), { numPr: null, alignment: null }],
  [
    "the formatting of its mark",
    styled({ styleId: "Heading", runProperties: { bold: true } }),
    {
      defaultTextFormatting: {
        fontSize: 32,
        kerning: 2,
        underline: { style: "single" },
        bold: true,
      },
    },
  ],
])("a paragraph has %s", (_what, paragraph, attrs) => {
  const [node] = toProseDoc(documentOf([paragraph]), { styles: STYLES }).children;
  // Attributes that a row does not name are not compared.
  expect(node?.attrs).toMatchObject(attrs);
  // `toBe` asks for the very object of the model, not an equal copy, and for null where the
  // paragraph has no formatting.
  expect(node?.attrs._originalFormatting).toBe(paragraph.formatting ?? null);
});

test("a character style lies between the paragraph's and the run's own formatting", () => {
  // Underline "none" and the baseline must cancel what lies beneath them and leave no mark, so
  // neither is in the expected result, though `Heading` underlines.
  const own = { styleId: "Red", underline: { style: "none" }, vertAlign: "baseline" } as const;
  const doc = toProseDoc(documentOf([styled({ styleId: "Heading" }, run("a", own))]), {
    styles: STYLES,
  });
  // `fontSizeCs` is in no style: the font size mark writes its size to both fields. The colour
  // comes from `Red`, the size from `Heading`, the kerning from the defaults.
  expect(marksToTextFormatting(doc.firstChild?.firstChild?.marks ?? [])).toEqual({
    color: { rgb: "FF0000" },
    fontSize: 32,
    fontSizeCs: 32,
    kerning: 2,
  });
});

test("marks carry all formatting that they can show", () => {
  // The paired fields must agree, since one mark writes both: `boldCs` with `bold`, `italicCs`
  // with `italic`, `fontSizeCs` with `fontSize`, and `cs` with `ascii`. With sizes 24 and 20 the
  // round trip would return 24 twice. The highlight is a colour name because a hex value would
  // come back as shading. Position 0 makes sure that a zero is not taken for an absent value.
  const formatting: TextFormatting = {
    bold: true,
    boldCs: true,
    italic: true,
    italicCs: true,
    underline: { style: "wave", color: { rgb: "00FF00" } },
    doubleStrike: true,
    color: { themeColor: "accent1", themeTint: "99" },
    highlight: "yellow",
    fontSize: 24,
    fontSizeCs: 24,
    fontFamily: { ascii: "Arial", cs: "Arial", asciiTheme: "minorHAnsi" },
    vertAlign: "subscript",
    allCaps: true,
    smallCaps: true,
    spacing: -20,
    position: 0,
    scale: 90,
    kerning: 28,
    emboss: true,
    imprint: true,
    shadow: true,
    emphasisMark: "comma",
    outline: true,
  };
  expect(marksToTextFormatting(textFormattingToMarks(formatting))).toEqual(formatting);
});
