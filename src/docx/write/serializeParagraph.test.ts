/*
 * Compares the XML written for formatting, paragraphs, run content and inline items with exact
 * expected strings. Most tests are tables of one input and its XML, and the small builders below
 * keep the rows short. The expected strings fix the order of children and attributes as well as
 * their values, so a harmless-looking reordering in a serializer fails here. Several rows expect
 * an empty string, which pins down that input with nothing to say writes no element.
 */
import { expect, test, vi } from "vitest";
import type {
  ParagraphFormatting,
  TextFormatting,
  TrackedChangeInfo,
} from "../../model/formatting";
import type {
  Hyperlink,
  Paragraph,
  ParagraphContent,
  Run,
  RunContent,
} from "../../model/paragraph";
import { serializeParagraph, serializeParagraphContent, serializeRun } from "./serializeParagraph";
import { serializeParagraphFormatting } from "./serializeParagraphFormatting";
import { serializeTextFormatting } from "./serializeTextFormatting";

const run = (...content: RunContent[]): Run => ({ type: "run", content });
const text = (value: string): RunContent => ({ type: "text", text: value });
/**
 * Used wherever a change needs an author and an id. The expected XML shows what becomes of it: id
 * -1 is written as 0, the blank author as "Unknown", while the date "d" passes through as it is.
 */
const info: TrackedChangeInfo = { id: -1, author: " ", date: "d" };

// False is not the same as absent: `italic: false` writes `w:val="0"`, which can switch off what a
// style turned on. Zeros are kept too. Position comes out before size although the input names
// size first, so the order is that of the writer and not of the object. A highlight spelled
// "Yellow" is dropped, "yellow" is kept, and an automatic colour wins over its rgb value.
test.each<[TextFormatting, string]>([
  [{ allCaps: false, bold: true, italic: false }, '<w:b/><w:i w:val="0"/><w:caps w:val="0"/>'],
  [{ fontSize: 0, position: -4 }, '<w:position w:val="-4"/><w:sz w:val="0"/>'],
  [{ highlight: "Yellow", emphasisMark: "none", effect: "none" }, ""],
  [{ highlight: "yellow" }, '<w:highlight w:val="yellow"/>'],
  [{ color: { auto: true, rgb: "111111" } }, '<w:color w:val="auto"/>'],
  [{ color: {} }, ""],
  [{ color: { themeColor: "accent1" } }, '<w:color w:themeColor="accent1"/>'],
  [{ underline: { style: "double", color: { auto: true } } }, '<w:u w:val="double"/>'],
  [
    { emphasisMark: "dot", shading: {}, rtl: true },
    '<w:em w:val="dot"/><w:shd w:val="clear"/><w:rtl/>',
  ],
  [{ fontFamily: { ascii: 'A & "B"\u0001' } }, '<w:rFonts w:ascii="A &amp; &quot;B&quot;"/>'],
])("text formatted %j", (formatting, children) => {
  // An empty `children` stays empty through `&&`, so those rows demand that no `w:rPr` is written
  // at all, not even an empty one.
  expect(serializeTextFormatting(formatting)).toBe(children && `<w:rPr>${children}</w:rPr>`);
});

// Zeros must survive here as well: numId 0 and a first line of 0 each write an element. A hanging
// indent turns -360 into the positive `w:hanging="360"`. Empty objects and lists write nothing,
// and a border of style "none" is named as "nil" instead of being left out.
test.each<[ParagraphFormatting, string]>([
  [{ keepNext: false, widowControl: false }, '<w:keepNext w:val="0"/><w:widowControl w:val="0"/>'],
  [
    { contextualSpacing: true, pageBreakBefore: true },
    "<w:contextualSpacing/><w:pageBreakBefore/>",
  ],
  [{ spaceBefore: 0, indentLeft: 0 }, '<w:spacing w:before="0"/><w:ind w:left="0"/>'],
  [{ indentFirstLine: -360, hangingIndent: true }, '<w:ind w:hanging="360"/>'],
  [{ indentFirstLine: 0 }, '<w:ind w:firstLine="0"/>'],
  [{ numPr: { numId: 0 } }, '<w:numPr><w:numId w:val="0"/></w:numPr>'],
  [{ numPr: {}, tabs: [], borders: {} }, ""],
  [{ borders: { top: { style: "none" } } }, '<w:pBdr><w:top w:val="nil"/></w:pBdr>'],
  [
    { tabs: [{ alignment: "left", position: 5, leader: "none" }] },
    '<w:tabs><w:tab w:val="left" w:pos="5"/></w:tabs>',
  ],
])("a paragraph formatted %j", (formatting, children) => {
  expect(serializeParagraphFormatting(formatting)).toBe(children && `<w:pPr>${children}</w:pPr>`);
});

// The paragraph change has no earlier formatting, and its record still holds an empty `w:pPr`. The
// section comes before the change record. The run has no formatting of its own, yet gets a `w:rPr`
// to carry its record.
test("formatting that was changed holds what it was before", () => {
  const change = { info, previousFormatting: { bold: true } };
  const attributes = 'w:id="0" w:author="Unknown" w:date="d"';
  const paragraph: Paragraph = {
    type: "paragraph",
    content: [{ ...run(), propertyChanges: [{ type: "runPropertyChange", ...change }] }],
    propertyChanges: [{ type: "paragraphPropertyChange", info }],
    sectionProperties: { sectionStart: "oddPage" },
  };
  expect(serializeParagraph(paragraph)).toBe(
    [
      '<w:p><w:pPr><w:sectPr><w:type w:val="oddPage"/></w:sectPr>',
      `<w:pPrChange ${attributes}><w:pPr/></w:pPrChange></w:pPr>`,
      `<w:r><w:rPr><w:rPrChange ${attributes}><w:rPr><w:b/></w:rPr></w:rPrChange></w:rPr></w:r></w:p>`,
    ].join(""),
  );
});

test.each<[RunContent, string]>([
  [text("a  b"), '<w:t xml:space="preserve">a  b</w:t>'],
  [text("a\u{1F600}\ud800\u0000&lt;'"), "<w:t>a\u{1F600}&amp;lt;&apos;</w:t>"],
  [text(""), "<w:t></w:t>"],
  [{ type: "break", breakType: "page", clear: "all" }, '<w:br w:type="page"/>'],
  [{ type: "break", clear: "left" }, "<w:br/>"],
  [
    { type: "break", breakType: "textWrapping", clear: "left" },
    '<w:br w:type="textWrapping" w:clear="left"/>',
  ],
  [
    { type: "fieldChar", charType: "begin", fldLock: true, dirty: true },
    '<w:fldChar w:fldCharType="begin" w:fldLock="true" w:dirty="true"/>',
  ],
])("a run with %j", (item, xml) => {
  expect(serializeRun(run(item))).toBe(`<w:r>${xml}</w:r>`);
});

/**
 * The XML of `run(text("a"))`. The link rows nest it, and the rows with unusable equations expect
 * it as their fallback.
 */
const a = "<w:r><w:t>a</w:t></w:r>";
const link: Hyperlink = {
  type: "hyperlink",
  rId: "rId1",
  history: false,
  children: [run(text("a"))],
};
const field = { instruction: " PAGE ", fieldType: "PAGE" };
/**
 * The result run of the field row. Because it is bold, the runs that hold the field's marks and
 * instruction are expected to be bold too.
 */
const bold = { ...run(text("1")), formatting: { bold: true } };
const boldRun = (xml: string) => `<w:r><w:rPr><w:b/></w:rPr>${xml}</w:r>`;
const fieldChar = (type: string, more = "") =>
  boldRun(`<w:fldChar w:fldCharType="${type}"${more}/>`);
const del = (content: string) => `<w:del w:id="0" w:author="Unknown" w:date="d">${content}</w:del>`;

// A simple field is expected as five runs, from begin to end. In the deletion row the link splits
// the change in two, and both `w:del` elements carry the same id. The last rows feed an unclosed
// tag, a wrong root, an unknown prefix and two roots to the equation writer; each must shrink to
// its plain text.
test.each<[what: string, item: ParagraphContent, xml: string]>([
  ["a link", link, `<w:hyperlink r:id="rId1" w:history="0">${a}</w:hyperlink>`],
  [
    "a bookmark",
    { type: "bookmarkStart", id: 1, name: "<" },
    '<w:bookmarkStart w:id="1" w:name="&lt;"/>',
  ],
  [
    "a simple field",
    { type: "simpleField", ...field, content: [bold], dirty: true },
    [
      fieldChar("begin", ' w:dirty="true"'),
      boldRun('<w:instrText xml:space="preserve"> PAGE </w:instrText>'),
      fieldChar("separate"),
      boldRun("<w:t>1</w:t>"),
      fieldChar("end"),
    ].join(""),
  ],
  [
    "a content control",
    {
      type: "inlineSdt",
      properties: { sdtType: "dropdown", lock: "unlocked", alias: "&" },
      content: [link],
    },
    `<w:sdt><w:sdtPr><w:alias w:val="&amp;"/><w:dropDownList></w:dropDownList></w:sdtPr><w:sdtContent><w:hyperlink r:id="rId1" w:history="0">${a}</w:hyperlink></w:sdtContent></w:sdt>`,
  ],
  [
    "deleted text, with the link around the change",
    { type: "deletion", info, content: [run(text("a"), { type: "tab" }), link] },
    del("<w:r><w:delText>a</w:delText><w:tab/></w:r>") +
      `<w:hyperlink r:id="rId1" w:history="0">${del(a.replaceAll("w:t>", "w:delText>"))}</w:hyperlink>`,
  ],
  [
    "an insertion that was deleted",
    {
      type: "insertion",
      info: { id: 9, author: "Eve" },
      content: [{ type: "deletion", info, content: [run({ type: "tab" })] }],
    },
    `<w:ins w:id="9" w:author="Eve">${del("<w:r><w:tab/></w:r>")}</w:ins>`,
  ],
  ["an equation", { type: "mathEquation", display: "inline", ommlXml: "<m:oMath/>" }, "<m:oMath/>"],
  ...["<m:oMath>", "<m:r/>", "<x:oMath/>", "<m:oMath/><m:oMath/>"].map(
    (ommlXml): [string, ParagraphContent, string] => [
      `no equation but ${ommlXml}`,
      { type: "mathEquation", display: "inline", ommlXml, plainText: "a" },
      a,
    ],
  ),
])("%s", (_what, item, xml) => {
  // With `console.warn` stubbed, warnings logged during a case stay out of the test output, and
  // the result depends on the returned string alone.
  vi.spyOn(console, "warn").mockReturnValue();
  expect(serializeParagraphContent(item)).toBe(xml);
});
