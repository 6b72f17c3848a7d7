/*
 * Feeds small pieces of document XML to the paragraph and run readers and compares what comes out.
 * Most cases go through `parse`, which wraps the piece in a paragraph element, and then through
 * `outline`, which turns the resulting items into one short string. `outline`, `outlineItem` and
 * `outlineRunContent` follow the nesting of the items, so one expected string shows both the order
 * and what holds what. The later tests look at records directly where the outline would hide the
 * detail: run contents, link targets, list indents and the plain text.
 */
import { expect, test } from "vitest";
import { createNumberingMap } from "../numberingMap";
import type { ParagraphContent, RunContent } from "../paragraph";
import { getParagraphFullText } from "../paragraphText";
import { parseParagraph } from "./parseParagraph";
import { parseRun } from "./parseRun";
import type { ReadingContext } from "./readingContext";
import { parseXmlDocument } from "./xml";

/**
 * With the default empty context there are no styles, numbering, relationships or hidden styles,
 * so a case sees the bare reading. The check also narrows the type, as the XML parser may give
 * back nothing.
 */
function parse(xml: string, context: ReadingContext = {}) {
  const element = parseXmlDocument(`<w:p>${xml}</w:p>`);
  if (!element) throw new Error("The paragraph does not parse.");
  return parseParagraph(element, context);
}

/** The items of a paragraph in one line, such as `a|link[b]|<bookmarkEnd>`. */
const outline = (items: readonly ParagraphContent[]): string => items.map(outlineItem).join("|");

/**
 * The contents of one run are joined without a separator while items are joined with `|`. That
 * makes merging visible: "ab" is one run, "a|b" is two.
 */
function outlineItem(item: ParagraphContent): string {
  switch (item.type) {
    case "run":
      return item.content.map(outlineRunContent).join("");
    case "hyperlink":
      return `link[${outline(item.children)}]`;
    // A field that was put together shows its type, its code in braces and its result in brackets,
    // so a page field with the result 3 reads `PAGE{ PAGE }[3]`.
    case "complexField":
      return `${item.fieldType}{${outline(item.fieldCode)}}[${outline(item.fieldResult)}]`;
    case "mathEquation":
      return `${item.type}[${item.plainText}]`;
    default:
      // Whatever has `content` (changes, controls, simple fields) is opened up by a further call
      // of `outline`. Items without it, such as range markers, show their type alone.
      return "content" in item ? `${item.type}[${outline(item.content)}]` : `<${item.type}>`;
  }
}

/**
 * Field characters get round brackets, so a field that could not be put together is easy to tell
 * from one that was: `(begin)| PAGE |…` against `PAGE{…}[…]`. Field code and normal text both
 * print as plain text.
 */
function outlineRunContent(content: RunContent): string {
  if (content.type === "fieldChar") return `(${content.charType})`;
  return "text" in content ? content.text : `<${content.type}>`;
}

const t = (text: string) => `<w:r><w:t>${text}</w:t></w:r>`;
const char = (type: string) => `<w:r><w:fldChar w:fldCharType="${type}"/></w:r>`;
const page = "<w:r><w:instrText> PAGE </w:instrText></w:r>";
/**
 * `parseRun` has no case for `delText`. The text reaches the outline because
 * `parseParagraphContents` normalizes a deletion before reading it, so this piece belongs inside a
 * `w:del`.
 */
const deleted = "<w:r><w:delText>x</w:delText></w:r>";
const bookmark = (text: string) => `<w:bookmarkStart/>${text}<w:bookmarkEnd/>`;

// Each row is a name, the inside of a paragraph and its outline. Some rows rest on rules that are
// easy to miss: a `fldChar` without a type counts as "begin"; an outer field without an end stays
// as loose runs while the complete field inside it is still assembled; markers inside a field move
// to its outside. In the link row, `a`, an inserted `b` and `c` come out as three items, because a
// link cannot hold a change and so the change holds a link of its own.
test.each([
  // Runs that only the file keeps apart.
  ["equal runs", t("Hel") + t("lo"), "Hello"],
  ["a run with bold off", `${t("a")}<w:r><w:rPr><w:b w:val="0"/></w:rPr><w:t>b</w:t></w:r>`, "a|b"],
  ["a tab, and an empty run", `${t("a")}<w:r><w:tab/></w:r><w:r/>${t("b")}`, "a|<tab>|b"],
  [
    "what only some programs can read",
    `${t("a")}<mc:AlternateContent><mc:Choice>${t("x")}</mc:Choice></mc:AlternateContent>${t("b")}`,
    "a|<rawXml>|b",
  ],
  ["a lonely empty run", "<w:r/>", ""],
  ["smart tags", `${t("a")}<w:smartTag>${t("b")}</w:smartTag>`, "ab"],

  // Fields.
  ["a field", char("begin") + page + char("separate") + t("3") + char("end"), "PAGE{ PAGE }[3]"],
  [
    "a field in one run",
    `<w:r><w:t>p.</w:t><w:fldChar/><w:instrText>page</w:instrText><w:fldChar w:fldCharType="separate"/>
      <w:t>3</w:t><w:fldChar w:fldCharType="end"/><w:t>!</w:t></w:r>`,
    "p.|PAGE{page}[3]|!",
  ],
  [
    "markers in a field",
    char("begin") + page + char("separate") + bookmark(t("3")) + char("end"),
    "<bookmarkStart>|PAGE{ PAGE }[3]|<bookmarkEnd>",
  ],
  [
    "a link in a field",
    `${char("begin")}${page}<w:hyperlink>${t("3")}</w:hyperlink>${char("end")}`,
    "(begin)| PAGE |link[3]|(end)",
  ],
  [
    "a field in a field that does not end here",
    char("begin") + t("a") + char("begin") + page + char("end") + t("b"),
    "(begin)|a|PAGE{ PAGE }[]|b",
  ],
  ["a simple field", `<w:fldSimple w:instr="DATE">${t("a")}</w:fldSimple>`, "simpleField[a]"],
  [
    "a simple field with a marker",
    `<w:fldSimple w:instr="DATE">${bookmark(t("a"))}</w:fldSimple>`,
    "<bookmarkStart>|DATE{DATE}[a]|<bookmarkEnd>",
  ],

  // What the record of an element cannot hold stands beside it.
  [
    "a change in a link",
    `<w:hyperlink>${t("a")}<w:ins>${t("b")}</w:ins>${t("c")}</w:hyperlink>`,
    "link[a]|insertion[link[b]]|link[c]",
  ],
  [
    "a deletion in an insertion",
    `<w:ins>${t("a")}<w:del>${deleted}</w:del>${t("c")}</w:ins>`,
    "insertion[a|deletion[x]|c]",
  ],
  [
    "deleted links and fields",
    `<w:del><w:hyperlink>${deleted}</w:hyperlink><w:fldSimple w:instr="DATE">${deleted}</w:fldSimple></w:del>`,
    "deletion[link[x]|(begin)|DATE|(separate)|x|(end)]",
  ],
  [
    "a control with a comment and a control in it",
    `<w:sdt><w:sdtContent>${t("a")}<w:commentRangeStart/><w:sdt><w:sdtContent>${t("b")}</w:sdtContent></w:sdt>
      </w:sdtContent></w:sdt><w:sdt/>`,
    "inlineSdt[a]|<commentRangeStart>|inlineSdt[b]",
  ],
  ["an equation", "<m:oMath><m:r><m:t>x</m:t></m:r></m:oMath>", "mathEquation[x]"],
])("reads %s", (_what, xml, expected) => expect(outline(parse(xml).content)).toBe(expected));

// Compares the whole record, as order and dropped parts matter here. The break of type "foo" stays
// a break but loses its type, `cr` becomes a text wrapping break, the ids "12b" and "x" become 12
// and 0, and the rendered page break and the empty drawing leave nothing behind.
test("reads the contents of a run as they are written", () => {
  const run = parseXmlDocument(`<w:r><w:rPr><w:i/></w:rPr>
    <w:t xml:space="preserve"> a<![CDATA[&]]></w:t><w:br/><w:br w:type="page" w:clear="all"/>
    <w:br w:type="foo"/><w:cr/><w:sym w:font="Wingdings" w:char="F04A"/><w:lastRenderedPageBreak/>
    <w:footnoteReference w:id="12b"/><w:endnoteReference w:id="x"/><w:softHyphen/><w:noBreakHyphen/>
    <w:fldChar w:fldLock="on" w:dirty="1"/><w:drawing/><w:object xmlns:o="urn:o"><o:x/></w:object>
  </w:r>`);
  // `toEqual` treats a field that is undefined like one that is absent, so these expectations
  // don't tell the two apart. If the XML did not parse, `run` itself would be compared and the
  // test would fail.
  expect(run && parseRun(run, {})).toEqual({
    type: "run",
    formatting: { italic: true },
    content: [
      { type: "text", text: " a&", preserveSpace: true },
      { type: "break" },
      { type: "break", breakType: "page", clear: "all" },
      { type: "break" },
      { type: "break", breakType: "textWrapping" },
      { type: "symbol", font: "Wingdings", char: "F04A" },
      { type: "footnoteRef", id: 12 },
      { type: "endnoteRef", id: 0 },
      { type: "softHyphen" },
      { type: "noBreakHyphen" },
      { type: "fieldChar", charType: "begin", dirty: true },
      { type: "rawXml", xml: `<w:object xmlns:o="urn:o"><o:x/></w:object>` },
    ],
  });
});

// Both rows name an anchor. The first id is found among the relationships and its target wins; the
// second is unknown there, so the link falls back to the anchor, written as "#intro".
test.each([
  [`r:id="rId1" w:anchor="intro" w:history="0"`, "https://example.org/"],
  [`r:id="rId2" w:anchor="intro" w:history="1"`, "#intro"],
])("a link with %s leads to %s", (attributes, href) => {
  const target = "https://example.org/";
  const rels = new Map([["rId1", { id: "rId1", type: "", target }]]);
  // The link has no children, yet one item is expected: `wrapItems` makes an empty wrapper for an
  // element that holds nothing.
  const [link] = parse(`<w:hyperlink ${attributes}/>`, { rels }).content;
  expect(link).toHaveProperty("href", href);
});

test("a list gives its paragraphs the indents that neither they nor their style set", () => {
  const pPr = { indentLeft: 720, indentFirstLine: -360, hangingIndent: true } as const;
  const level = { ilvl: 1, numFmt: "bullet", lvlText: "o", pPr };
  const numPr = { numId: 3, ilvl: 1 };
  // Zero is chosen on purpose: an indent of 0 counts as set, so the style "Chapter" must keep the
  // level's 720 and -360 out.
  const indents = { indentLeft: 0, indentFirstLine: 0 };
  const context = {
    styles: new Map([
      ["List", { styleId: "List", type: "paragraph", pPr: { numPr } }],
      ["Chapter", { styleId: "Chapter", type: "paragraph", pPr: { numPr, ...indents } }],
    ]),
    numbering: createNumberingMap({
      abstractNums: [{ abstractNumId: 0, levels: [level] }],
      nums: [{ numId: 3, abstractNumId: 0 }],
    }),
  };
  // Puts the formatting and the list marker side by side, so that one comparison covers both
  // results of `applyNumbering`. Without a list the marker is undefined, which `toEqual` passes
  // over.
  const read = (properties: string) => {
    const paragraph = parse(`<w:pPr>${properties}</w:pPr>`, context);
    return { ...paragraph.formatting, marker: paragraph.listRendering?.marker };
  };
  const style = `<w:pStyle w:val="List"/>`;
  expect(read(style)).toEqual({ styleId: "List", numPr, ...pPr, marker: "o" });
  // The paragraph's own left indent of 0 beats the level's 720, while the first line still comes
  // from the level. `toMatchObject` lets the right indent of 9 go unmentioned.
  expect(read(`${style}<w:ind w:start="0" w:right="9"/>`)).toMatchObject({ ...pPr, indentLeft: 0 });
  // An own first line of 5 shuts out both the level's -360 and its `hangingIndent`, since those
  // two belong together.
  expect(read(`${style}<w:ind w:firstLine="5"/>`)).toEqual({
    styleId: "List",
    numPr,
    indentLeft: 720,
    indentFirstLine: 5,
    marker: "o",
  });
  // The style's zeros keep the level's indents away but are not copied into the paragraph's
  // formatting.
  expect(read(`<w:pStyle w:val="Chapter"/>`)).toEqual({ styleId: "Chapter", numPr, marker: "o" });
  // List number 0 in the paragraph itself takes it out of the style's list: no indents and no
  // marker, but the 0 is kept.
  expect(read(`${style}<w:numPr><w:numId w:val="0"/></w:numPr>`)).toEqual({
    styleId: "List",
    numPr: { numId: 0 },
  });
});

// A tab gives `\t`, a page break `\f` and a column break `\n`. The link adds its "b" and the field
// its result "3", without " PAGE ".
test("the text of a paragraph is what it shows, a field's code left out", () => {
  const field = char("begin") + page + char("separate") + t("3") + char("end");
  const breaks = `<w:r><w:tab/><w:br w:type="page"/><w:br w:type="column"/></w:r>`;
  const link = `<w:hyperlink>${t("b")}</w:hyperlink>`;
  expect(getParagraphFullText(parse(t("a") + breaks + link + field))).toBe("a\t\f\nb3");
});
