/*
 * Checks that text taken from one document into another keeps its styles, lists and notes. Small
 * documents are built from XML strings, and the copied content passes through JSON, as between two
 * windows, before it is fitted to the target. For chapters the outcome is saved and parsed again,
 * so the expectations hold for the written file and not just for the editor's state. Each
 * paragraph is then boiled down to one line of text to compare.
 */
import { Slice } from "prosemirror-model";
import { Transform } from "prosemirror-transform";
import { expect, test } from "vitest";
import { repackDocx } from "../../../docx/save/repackDocx";
import { p, r, read } from "../../../docx/save/savingFixture";
import { NAMESPACES } from "../../../docx/write/namespaces";
import type { Document } from "../../../model/document";
import { getFootnoteText } from "../../../model/noteText";
import { parseDocx } from "../../../model/read/parseDocx";
import { paragraphAttrs } from "../../schema/base/nodeAttrs";
import { schema } from "../../schema/schema";
import { withDefinitions } from "./copiedDefinitions";
import { fromProseDoc, proseDocToBlocks } from "./fromProseDoc";
import { fitDefinitions } from "./pastedDefinitions";
import { headerFooterToProseDoc, toProseDoc } from "./toProseDoc";

const part = (name: string, ...content: string[]) =>
  `<w:${name} xmlns:w="${NAMESPACES.w}">${content.join("")}</w:${name}>`;
const defaults = (fontSize: number, spaceAfter: number) =>
  `<w:docDefaults><w:rPrDefault><w:rPr><w:sz w:val="${fontSize}"/></w:rPr></w:rPrDefault>
  <w:pPrDefault><w:pPr><w:spacing w:after="${spaceAfter}"/></w:pPr></w:pPrDefault></w:docDefaults>`;
const style = (id: string, name: string, content = "") =>
  `<w:style w:type="paragraph" w:styleId="${id}"><w:name w:val="${name}"/>${content}</w:style>`;
/**
 * Each level is indented 300 further than the one above it: level 0 at 500, level 1 at 800.
 */
const level = (ilvl: number, format: string, text: string) =>
  `<w:lvl w:ilvl="${ilvl}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/>
  <w:pPr><w:ind w:left="${ilvl * 300 + 500}" w:hanging="250"/></w:pPr></w:lvl>`;
const list = (...levels: string[]) =>
  part(
    "numbering",
    `<w:abstractNum w:abstractNumId="0">${levels.join("")}</w:abstractNum>`,
    `<w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`,
  );
const styled = (id: string, ...content: string[]) =>
  p(content.join(""), `<w:pPr><w:pStyle w:val="${id}"/></w:pPr>`);
const item = (text: string, ilvl: number) =>
  p(r(text), `<w:pPr><w:numPr><w:ilvl w:val="${ilvl}"/><w:numId w:val="1"/></w:numPr></w:pPr>`);
const note = (text: string) => part("footnotes", `<w:footnote w:id="2">${p(r(text))}</w:footnote>`);

const CENTRED = '<w:pPr><w:jc w:val="center"/></w:pPr><w:rPr><w:sz w:val="40"/></w:rPr>';
/**
 * Six paragraphs: a title, a body paragraph with a footnote, and four list items of which the
 * middle two are one level deeper.
 */
const CHAPTER = [
  styled("Title", r("One")),
  styled(
    "Body",
    r("a", '<w:rPr><w:sz w:val="30"/></w:rPr>'),
    '<w:r><w:footnoteReference w:id="2"/></w:r>',
  ),
  ...[item("b", 0), item("c", 1), item("d", 1), item("e", 0)],
].join("");
/**
 * "Title" has no look of its own: centring and size 40 come from "Big", so a copy must bring along
 * what the style is based on.
 */
const BOOK = {
  "word/styles.xml": part(
    "styles",
    defaults(24, 0),
    style("Big", "Big", CENTRED),
    style("Title", "Title", '<w:basedOn w:val="Big"/><w:next w:val="Body"/>'),
    style("Body", "Body", '<w:pPr><w:ind w:firstLine="300"/></w:pPr>'),
  ),
  "word/numbering.xml": list(level(0, "decimal", "%1."), level(1, "bullet", "•")),
  "word/footnotes.xml": note("in Lisbon"),
};

/** Each paragraph with its marker and notes, its font size and, outside lists, what its style gives it. */
const show = ({ package: parts }: Document) =>
  toProseDoc({ package: parts }, parts).children.map((node) => {
    const { listMarker, alignment, indentFirstLine, spaceAfter } = paragraphAttrs(node);
    const [text, ...others] = node.children;
    // A note's reference is a text node that holds the id, by which its text is looked up in the
    // footnotes.
    const notes = others.map(({ text: id }) =>
      parts.footnotes?.flatMap((one) => (String(one.id) === id ? getFootnoteText(one) : [])),
    );
    const size = text?.marks.find(({ type }) => type.name === "fontSize")?.attrs.size;
    const look = listMarker ? [] : [alignment, indentFirstLine, spaceAfter];
    // Only null and undefined drop out; a spacing of 0 stays, as at the end of "One 40 center 0".
    return [listMarker, text?.text, ...notes, size, ...look].filter((one) => one != null).join(" ");
  });

/** The target with all text of the source at its end, as it is read again after a save. */
async function copy(source: Document, target: Document, isOwnBook = false): Promise<Document> {
  const { content } = toProseDoc(source, source.package);
  const copied = withDefinitions(new Slice(content, 0, 0), source, "source");
  // Going through JSON leaves no object shared with the source, so whatever the paste needs must
  // be in the slice itself.
  const slice = Slice.fromJSON(schema, JSON.parse(JSON.stringify(copied)));
  // The slice was marked with "source" as its book; the same name here means that it comes home,
  // another that it arrives in a foreign book.
  const pasted = fitDefinitions(slice, target, isOwnBook ? "source" : "target");
  const before = toProseDoc(target, target.package);
  const { doc } = new Transform(before).insert(before.content.size, pasted.content);
  return parseDocx(await repackDocx(fromProseDoc(doc, target)), { preloadFonts: false });
}

/**
 * Clashes with `BOOK` on purpose of the second case: "Title" is the id of a style with another
 * name, "B" bears the name of "Body" in lower case, and list 1 and footnote 2 exist with other
 * content.
 */
const OTHER_BOOK = {
  "word/styles.xml": part(
    "styles",
    defaults(20, 90),
    style("B", "body", '<w:pPr><w:jc w:val="right"/></w:pPr>'),
    style("Title", "Caption"),
  ),
  "word/numbering.xml": list(level(0, "upperRoman", "%1")),
  "word/footnotes.xml": note("in Porto"),
};

// In the second case "a" takes right alignment and spacing 90 from the target's "body" but keeps
// its own size 30, while "One" keeps its look despite the taken id. The list starts at "1." in its
// own format, and the note still says Lisbon.
test.each<[string, [string, Record<string, string>?], string[]]>([
  [
    "looks the same in a book that defines nothing",
    [p(r("x"))],
    ["One 40 center 0", "a in Lisbon 30 300 0", "1. b", "• c", "• d", "2. e"],
  ],
  [
    "has the styles of a book that knows their names, and lists and notes of its own",
    [item("x", 0), OTHER_BOOK],
    ["One 40 center 0", "a in Lisbon 30 right 90", "1. b 20", "• c 20", "• d 20", "2. e 20"],
  ],
])("a copied chapter %s", async (_what, [text, parts], expected) => {
  const after = await copy(await read(CHAPTER, BOOK), await read(text, parts));
  // The first paragraph is the target's own "x".
  expect(show(after).slice(1)).toEqual(expected);
});

test("text copied within a book adds nothing to what the book defines", async () => {
  const book = await read(CHAPTER, BOOK);
  const { styles, numbering } = book.package;
  const after = await copy(book, book, true);
  // Arrays have to match in length here, so a style or list added by the paste would fail the
  // test.
  expect(after.package).toMatchObject({ styles, numbering });
  // The copy begins after the six paragraphs of the original. Its first item is "3." because it
  // stays in the same list, which had reached "2." with "e".
  expect(show(after).slice(6, 9)).toEqual(["One 40 center 0", "a in Lisbon 30 300 0", "3. b 24"]);
});

test("a header from another book keeps the look that its style gave it there", async () => {
  const { package: source } = await read(styled("Body", r("One")), BOOK);
  const copied = headerFooterToProseDoc(source.document.content, source);
  const { package: target } = await read(p(r("x")), OTHER_BOOK);
  const pasted = schema.nodeFromJSON(JSON.parse(JSON.stringify(copied)));
  const content = proseDocToBlocks(pasted, target.styles);
  // Shown with the target's package, whose defaults are size 20 and spacing 90 and whose "body" is
  // aligned right. That 24, 300 and 0 appear means the content carries these values itself, unlike
  // a copied chapter, which follows the target's style of the same name.
  expect(show({ package: { ...target, document: { content } } })).toEqual(["One 24 300 0"]);
});
