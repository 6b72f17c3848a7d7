/*
 * Feeds small packages built in memory through the whole reader and checks the document, the
 * progress reports or the error that comes out. Helpers build WordprocessingML snippets for the
 * body, and one flattens the resulting blocks to plain strings, so that an expectation fits on one
 * line. The console is silenced around every test, because a refused file is also logged there.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { BlockContent, Document } from "../document";
import { getParagraphFullText } from "../paragraphText";
import { makeDocx, makePackage } from "./docxFixture";
import { type DocxInput, type ParseDocxOptions, parseDocx } from "./parseDocx";

/**
 * Fonts are off unless a test turns them on: the options are spread last and so win over the
 * default.
 */
const read = (input: DocxInput, options?: ParseDocxOptions) =>
  parseDocx(input, { preloadFonts: false, ...options });

const p = (text: string, properties = "") =>
  `<w:p><w:pPr>${properties}</w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`;
/**
 * Refers to list 1, which exists in a package only when the numbering part below is added to it.
 */
const inList = `<w:numPr><w:numId w:val="1"/></w:numPr>`;
const sdt = (content: string) => `<w:sdt><w:sdtContent>${content}</w:sdtContent></w:sdt>`;
const cell = (content: string) => `<w:tbl><w:tr><w:tc>${content}</w:tc></w:tr></w:tbl>`;

/** Every paragraph in document order, with its list marker before its text. */
const textsOf = (blocks: readonly BlockContent[]): string[] =>
  blocks.flatMap((block) =>
    block.type === "table"
      ? block.rows.flatMap((row) => row.cells.flatMap((each) => textsOf(each.content)))
      : (block.listRendering?.marker ?? "") + getParagraphFullText(block),
  );

/**
 * One level with the pattern "%1.", so the third paragraph of a list gets the marker "3.".
 */
const numbering = `<w:numbering>
  <w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum>
  <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`;

beforeEach(() => {
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "error").mockReturnValue();
});
// Puts the real console methods back, so that the spies don't pile up from test to test.
afterEach(() => vi.restoreAllMocks());

// The cell goes on counting after "a" and gives 2. Both content controls begin again at 1, also
// the inner one, which therefore doesn't follow "c" with 2. The custom XML element counts as part
// of the body, so "e" goes on from "b" with 3. The odd case of the part's name checks that parts
// are found whatever their case.
test("list numbers run on through tables, and start anew in a content control", async () => {
  const body = [
    p("a", inList),
    cell(p("b", inList)),
    sdt(p("c", inList) + sdt(p("d", inList))),
    `<w:customXml>${p("e", inList)}</w:customXml>`,
  ].join("");
  const document = await read(await makeDocx(body, { "WORD/Numbering.XML": numbering }));
  expect(textsOf(document.package.document.content)).toEqual(["1.a", "2.b", "1.c", "1.d", "3.e"]);
});

// Hiding has to reach the run itself, whether it comes from a character style or a paragraph
// style, and here also through a style's parent. The run "d" switches it off directly, and that
// must win over its paragraph's style.
test("text that its style hides says so itself", async () => {
  const run = (text: string, properties = "") =>
    `<w:r><w:rPr>${properties}</w:rPr><w:t>${text}</w:t></w:r>`;
  const style = (id: string) =>
    `<w:style w:styleId="${id}"><w:rPr><w:vanish/></w:rPr></w:style><w:style w:styleId="${id}Child"><w:basedOn w:val="${id}"/></w:style>`;
  const secret = run("b", `<w:rStyle w:val="SecretChild"/>`);
  const body = [
    `<w:p>${run("a")}${secret}<w:hyperlink>${secret}</w:hyperlink></w:p>`,
    `<w:p><w:pPr><w:pStyle w:val="Notes"/></w:pPr>${run("c")}${run("d", `<w:vanish w:val="0"/>`)}</w:p>`,
  ].join("");
  const styles = `<w:styles>${style("Secret")}${style("Notes")}</w:styles>`;
  const { content } = (await read(await makeDocx(body, { "word/styles.xml": styles }))).package
    .document;
  // Leans on the order of the serialized fields: the flag of a run comes after its text. The
  // pattern takes texts of a single character, so every text in this test must stay that short.
  const hidden = JSON.stringify(content).match(/"text":"\w"|"hidden":\w+/g);
  expect(hidden?.join(" ").replaceAll('"', "")).toBe(
    "text:a text:b hidden:true text:b hidden:true text:c hidden:true text:d hidden:false",
  );
});

// A start marker moves into the paragraph that follows, even one inside a table cell, and an end
// marker into the one before. The last bookmark start has nothing after it, so it joins the end of
// "b".
test("markers between blocks go into the paragraphs beside them", async () => {
  const body = `
    <w:bookmarkStart w:id="1"/>${cell(p("a"))}<w:bookmarkEnd w:id="1"/>
    <w:commentRangeStart w:id="2"/>${p("b")}<w:commentRangeEnd w:id="2"/><w:bookmarkStart w:id="3"/>`;
  const { content } = (await read(await makeDocx(body))).package.document;
  const types = (block: BlockContent | undefined): unknown[] =>
    block?.type === "paragraph"
      ? block.content.map((item) => item.type)
      : types(block?.rows[0]?.cells[0]?.content[0]);
  expect(content.map(types)).toEqual([
    ["bookmarkStart", "run", "bookmarkEnd"],
    ["commentRangeStart", "run", "commentRangeEnd", "bookmarkStart"],
  ]);
});

// Section properties inside a paragraph close the section that this paragraph still belongs to:
// "b" is in the first section, "c" opens the second. A break in the very last paragraph must not
// leave an empty section behind it, while an empty body still has one section. The bodies without
// properties of their own expect the width 12240.
test.each([
  ["nothing", "", [[]], 12240],
  ["no section break", p("a") + cell(p("b")), [["a", "b"]], 12240],
  [
    "a break",
    p("a") + p("b", `<w:sectPr><w:pgSz w:w="1"/></w:sectPr>`) + p("c"),
    [["a", "b"], ["c"]],
    1,
  ],
  ["a break at the end", p("a", `<w:sectPr><w:pgSz w:w="1"/></w:sectPr>`), [["a"]], 1],
])("a body with %s has its sections", async (_what, body, texts, firstWidth) => {
  const { sections = [] } = (await read(await makeDocx(body))).package.document;
  expect(sections.map((section) => textsOf(section.content))).toEqual(texts);
  expect(sections[0]?.properties.pageWidth).toBe(firstWidth);
});

// The repeated name in the table cell is dropped, and the order is that of first appearance. Names
// with spaces around them or with a digit in front don't count as placeholders.
test("finds the placeholders of the body, each once", async () => {
  const body =
    p("Dear {first_name} {last.name} { spaced } {9lives}") + cell(p("{first_name}{x-1}"));
  expect((await read(await makeDocx(body))).templateVariables).toEqual([
    "first_name",
    "last.name",
    "x-1",
  ]);
});

test("hands out the body before the rest of the package is read", async () => {
  const stages: string[] = [];
  const partial: Document[] = [];
  const comments = `<w:comments><w:comment w:id="4" w:author="Ann">${p("?")}</w:comment></w:comments>`;
  const document = await read(await makeDocx(p("a"), { "word/comments.xml": comments }), {
    parseHeadersFooters: false,
    // Both callbacks write into the same list, so the position of "body" shows when the first
    // document was handed out.
    onProgress: (stage, percent) => stages.push(`${percent} ${stage}`),
    onFirstPhaseComplete: (first) => {
      partial.push(first);
      stages.push("body");
    },
  });
  // Leaves out the start and end reports of the six stages before the body. A stage that is
  // switched off reports a single "Skipping" line in place of the two.
  expect(stages.slice(12)).toEqual([
    "40 Parsing document body...",
    "55 Parsed document body",
    "body",
    "65 Skipping headers/footers",
    "65 Parsing footnotes/endnotes...",
    "75 Parsed footnotes/endnotes",
    "75 Parsing comments...",
    "75 Detecting template variables...",
    "80 Detected variables",
    "95 Skipping font loading",
    "95 Assembling document...",
    "100 Complete",
  ]);
  expect(partial[0]?.package).not.toHaveProperty("footnotes");
  // The same object, not a copy: the comments are set on the body after the first document was
  // handed out, so whoever holds that one sees them appear.
  expect(partial[0]?.package.document).toBe(document.package.document);
  expect(document.package.document.comments?.map(({ id }) => id)).toEqual([4]);
  // Checks that the key is missing altogether; a field holding undefined would fail here.
  expect(document.package).not.toHaveProperty("headers");
});

// The target begins with a slash and differs in case from the stored path, and both differences
// must be bridged.
test("finds a main part with another name", async () => {
  const relationship = `<Relationship Id="a" Type="x/officeDocument" Target="/word/Main.xml"/>`;
  const renamed = await makePackage({
    "word/main.xml": `<w:document><w:body>${p("a")}</w:body></w:document>`,
    "_rels/.rels": `<Relationships>${relationship}</Relationships>`,
  });
  expect(textsOf((await read(renamed)).package.document.content)).toEqual(["a"]);
});

const book = await makeDocx(p("a".repeat(500)));
/**
 * Works on a copy, since the intact bytes are still needed for the cut-off case below.
 */
const damaged = book.slice();
// Overwrites three bytes in the middle and leaves the end of the archive as it was, unlike the
// cut-off book, which loses the closing record by which a ZIP archive is read.
damaged.set([7, 7, 7], 150);

// The reasons are plain strings, so each needs to occur somewhere in the message and need not be
// the whole of it.
test.each([
  ["a text", new TextEncoder().encode("Chapter 1"), "the file is not a DOCX document"],
  ["a cut-off book", book.slice(0, -30), "the file is damaged or incomplete"],
  ["a damaged book", damaged, "the file is damaged or incomplete"],
  [
    "an encrypted book",
    new Uint8Array([0xd0, 0xcf, 0x11, 0xe0, 0xa1]),
    "the file is protected by a password or stored in an older format",
  ],
  ["a book of another format", await makePackage({ "content.xml": "<a/>" }), "is not a DOCX"],
  ["a book without text", await makePackage({ "word/document.xml": "" }), "there is no text"],
  ["malformed text", await makeDocx(`${p("a")}<w:p>`), "the file is damaged near its end"],
  [
    "malformed notes",
    await makeDocx("", { "word/footnotes.xml": "<a>" }),
    "the notes in the file are damaged",
  ],
  ["a book that would fill the stack", await makeDocx("<w:a>".repeat(9000)), "inside each other"],
])("refuses %s with one sentence", async (_what, bytes, reason) => {
  // Turns the failure into a value. Should the reader accept the file, the document lands here
  // instead and the next check fails.
  const error = await read(bytes).catch((failure: Error) => failure);
  expect(error).toBeInstanceOf(Error);
  // Splits at the first colon to check the prefix by itself; joining the rest again keeps any
  // further colons of the reason.
  const [prefix, ...rest] = ("message" in error ? error.message : "").split(": ");
  expect(prefix).toBe("Failed to parse DOCX");
  expect(rest.join(": ")).toMatch(reason);
});
