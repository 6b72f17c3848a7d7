/*
 * Checks the agent from reading to saving, on small packages made from a string of body XML. The
 * helpers build paragraphs and table rows, and `open` parses the package into an agent. The tests
 * then compare text, counts and outline, follow edits and template values from one agent to the
 * next, and read saved bytes back to see what has survived.
 */
import { expect, test } from "vitest";
import type { Document } from "../../model/document";
import { unzipDocx } from "../../model/read/docxPackage";
import { DocumentAgent } from "./DocumentAgent";
import { makeTemplate } from "./templateFixture";

const open = async (body: string) => DocumentAgent.fromBuffer(await makeTemplate(body));
const p = (text: string, properties = "") =>
  `<w:p>${properties}<w:r><w:t>${text}</w:t></w:r></w:p>`;
const row = (...texts: readonly string[]) =>
  `<w:tr>${texts.map((text) => `<w:tc>${p(text)}</w:tc>`).join("")}</w:tr>`;

// The table case counts separators as characters: 5 letters, a line break, then 4 letters with 3
// tabs make 13, and 9 without white space. With 501 words the text is one over the 500 of a page,
// hence 2 pages.
test.each([
  ["an empty body", "", { text: "", words: 0, characters: 0, letters: 0, pages: 1 }],
  [
    "a table",
    `${p("Hello")}<w:tbl>${row("a", "b")}${row("c", "d")}</w:tbl>`,
    { text: "Hello\na\tb\tc\td", words: 5, characters: 13, letters: 9, pages: 1 },
  ],
  [
    "more than a page",
    p("It ".repeat(501)),
    { text: "It ".repeat(501), words: 501, characters: 1503, letters: 1002, pages: 2 },
  ],
])("counting %s", async (_what, body, expected) => {
  const agent = await open(body);
  expect({
    text: agent.getText(),
    words: agent.getWordCount(),
    characters: agent.getCharacterCount(),
    letters: agent.getCharacterCount(false),
    pages: agent.getPageCount(),
  }).toEqual(expected);
});

test.each([
  ["Heading1", true, 1],
  ["heading 2", true, 2],
  ["Heading12", true, 1],
  ["MyHeadingStyle", true, undefined],
  ["Title", false, undefined],
])("a paragraph of the style %s", async (style, isHeading, headingLevel) => {
  // The limit of 7 characters cuts "Chapter One" down to the preview "Chapter".
  const agent = await open(p("Chapter One", `<w:pPr><w:pStyle w:val="${style}"/></w:pPr>`));
  expect(agent.getAgentContext(7).outline).toEqual([
    {
      index: 0,
      preview: "Chapter",
      style,
      isHeading,
      headingLevel,
      isListItem: false,
      isEmpty: false,
    },
  ]);
});

test("segments are formatted alike and know their link", async () => {
  const link = `<w:hyperlink w:anchor="end"><w:r><w:t>there</w:t></w:r></w:hyperlink>`;
  // Neither the tab after the text nor the run that holds just a tab may show up in the segments.
  const bold = "<w:r><w:rPr><w:b/></w:rPr><w:t>Go </w:t><w:tab/></w:r><w:r><w:tab/></w:r>";
  expect((await open(`<w:p>${bold}${link}</w:p>`)).getFormattedText()).toEqual([
    { text: "Go ", formatting: { bold: true } },
    { text: "there", isHyperlink: true, hyperlinkUrl: "#end" },
  ]);
});

test("a document is edited, filled and saved, and what was not touched stays as it was", async () => {
  const french = '<w:r><w:rPr><w:i/><w:lang w:val="fr-FR"/></w:rPr><w:t>mot</w:t></w:r>';
  const untouched = `<w:p w:rsidR="00AA">${french}</w:p>`;
  const first = p("Dear {name}, hello").replace("</w:p>", `${french}</w:p>`);
  const agent = await open(first + untouched);
  // "Dear {name}, " is 13 characters long, so offsets 13 to 18 cover "hello". The break goes in at
  // 13 again, after the replacement, and so falls right before "goodbye".
  const start = { paragraphIndex: 0, offset: 13 };
  const edited = agent
    .setVariable("name", "Ann & Bob")
    .replaceRange({ start, end: { paragraphIndex: 0, offset: 18 } }, "goodbye")
    .insertParagraphBreak(start);
  // The edits went into new agents, so the text of the first one is unchanged.
  expect(agent.getText()).toBe("Dear {name}, hellomot\nmot");

  const filled = await edited.applyVariables();
  expect(filled.getText()).toBe("Dear Ann & Bob, \ngoodbyemot\nmot");
  expect(filled.getPendingVariables()).toEqual({});
  // Looks at the raw XML, because equal text would not show whether the language mark and the
  // paragraph's attribute were kept.
  const { documentXml } = await unzipDocx(await filled.toBuffer());
  expect(documentXml).toContain(`${french}</w:p>${untouched}</w:body>`);
});

test("values for variables belong to one agent", async () => {
  const agent = (await open(p("a"))).setVariables({ name: "Ann" });
  const at = { paragraphIndex: 0, offset: 0 };
  // The edit takes "Ann" along into a new agent, and "Bob" replaces it there alone.
  const edited = agent.insertText(at, "x").setVariable("name", "Bob");
  expect(edited.getPendingVariables()).toEqual({ name: "Bob" });
  expect(agent.getPendingVariables()).toEqual({ name: "Ann" });
  expect(agent.executeCommands([]).getPendingVariables()).toEqual({});
  // With no values left there is nothing to fill, so the very same agent must come back.
  expect(await agent.clearPendingVariables().applyVariables()).toBe(agent);
});

test("bytes that were not read come back as they are, or filled", async () => {
  const bytes = new Uint8Array(await makeTemplate(p("{name}")));
  // The view leaves out one byte at either end of its buffer; taking the whole buffer would make
  // the comparison below fail.
  const agent = new DocumentAgent(new Uint8Array([0, ...bytes, 0]).subarray(1, -1));
  // The package does hold a paragraph, but the constructor has not read it.
  expect(agent.getParagraphCount()).toBe(0);
  expect(new Uint8Array(await agent.toBuffer())).toEqual(bytes);
  expect((await agent.applyVariables({ name: "Ann" })).getText()).toBe("Ann");
});

test("a document that was made here is written whole, but is no template", async () => {
  // Without its original bytes the document has to be built from the model when saved, and there
  // is no template to fill.
  const { originalBuffer, ...empty } = new DocumentAgent(new ArrayBuffer(0)).getDocument();
  const document: Document = {
    ...empty,
    package: {
      ...empty.package,
      document: { content: [{ type: "paragraph", content: [] }] },
    },
  };
  const agent = DocumentAgent.fromDocument(document).insertText(
    { paragraphIndex: 0, offset: 0 },
    "New",
  );
  expect((await DocumentAgent.fromBuffer(await agent.toBlob())).getText()).toBe("New");
  await expect(agent.applyVariables({ name: "Ann" })).rejects.toThrow(
    "Cannot apply variables: no original buffer for processing",
  );
});
