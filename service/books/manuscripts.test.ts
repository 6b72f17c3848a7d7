/*
 * Checks how manuscripts are made and measured: plain text turned into paragraphs, words and
 * chapters counted, and the first book built. Files are made in memory and go straight to the
 * functions, without a service. Paragraphs are read from the raw XML, so these checks don't depend
 * on the parser.
 */
import { expect, test } from "vitest";
import { makeDocx } from "../../src/model/read/docxFixture";
import { unzipDocx } from "../../src/model/read/docxPackage";
import { parseDocx } from "../../src/model/read/parseDocx";
import { makeFirstBook } from "../firstBook/makeFirstBook";
import { docxOf } from "../serviceFixture";
import { createManuscript } from "./createManuscript";
import { measureText } from "./measureText";
import { textToDocx } from "./textToDocx";

// The line ends differ as well, and the third text has an empty line between its paragraphs.
// Neither that line, nor the mark, nor a line end at the close may become a paragraph.
test.each([
  ["UTF-8", Buffer.from("Zoë’s\r\nsea")],
  ["UTF-8 with a mark", Buffer.from("\ufeffZoë’s\nsea\n")],
  ["UTF-16", Buffer.from("\ufeffZoë’s\r\n\r\nsea", "utf16le")],
  ["an old encoding", Buffer.from([0x5a, 0x6f, 0xeb, 0x92, 0x73, 0x0d, 0x73, 0x65, 0x61])],
])("a plain text in %s keeps its letters and paragraphs", async (_encoding, bytes) => {
  expect(await paragraphsOf(bytes)).toEqual(["Zoë’s", "sea"]);
});

// Where an empty line parts all paragraphs, it takes two of them to make a scene break. Where
// paragraphs follow line by line, a single one is enough. Either way one empty paragraph stands
// for the break.
test.each([
  ["that stand apart", "a\n\nb\n\n\nc", ["a", "b", "", "c"]],
  [
    "that follow one another, with an indent",
    "\ta\n\tb\n\n\tc\n\td",
    ["\ta", "\tb", "", "\tc", "\td"],
  ],
])("scenes are parted between paragraphs %s", async (_how, text, paragraphs) => {
  expect(await paragraphsOf(Buffer.from(text))).toEqual(paragraphs);
});

async function paragraphsOf(bytes: Uint8Array): Promise<string[]> {
  const { documentXml = "" } = await unzipDocx((await textToDocx(bytes)).buffer);
  // The last piece is what follows the last paragraph, and is dropped.
  const paragraphs = documentXml.split("</w:p>").slice(0, -1);
  // Tabs are turned back into characters first, or they would vanish with the other tags.
  return paragraphs.map((xml) => xml.replaceAll("<w:tab/>", "\t").replace(/<[^>]+>/g, ""));
}

test("words are counted as the author reads them, however the file cuts them up", async () => {
  const run = (text: string) => ({ type: "run", content: [{ type: "text", text }] }) as const;
  const tab = { type: "run", content: [{ type: "tab" }] } as const;
  // "Th" and "e sea " join to two words, the double space before "is" adds none, and the tab parts
  // "is" from "wide": four words. The second paragraph adds two.
  const docx = await createManuscript([
    {
      type: "paragraph",
      formatting: { styleId: "Heading1" },
      content: [run("Th"), run("e sea "), run(" is"), tab, run("wide")],
    },
    { type: "paragraph", content: [run("and "), run("deep.")] },
  ]);
  expect(await measureText(docx)).toMatchObject({ wordCount: 6, chapterCount: 1 });
  expect((await measureText(await docxOf("  "))).wordCount).toBe(0);

  // Only "One" counts: deleted text, text moved elsewhere and the text box are left out.
  const edited = await makeDocx(`<w:p><w:r><w:t>One</w:t></w:r><w:del w:id="1"><w:r>
    <w:delText> two</w:delText></w:r></w:del><w:moveFrom w:id="2"><w:r><w:t> three</w:t></w:r></w:moveFrom>
    <w:r><w:pict><w:txbxContent><w:p><w:r><w:t>four</w:t></w:r></w:p></w:txbxContent></w:pict></w:r></w:p>`);
  expect((await measureText(edited)).wordCount).toBe(1);
});

test("the first book has what every screen shows", async () => {
  const docx = await makeFirstBook();
  const { package: book } = await parseDocx(docx, { preloadFonts: false });
  expect(await measureText(docx)).toMatchObject({ chapterCount: 4 });
  // Other types of notes may be in the list too, so only the normal ones are counted.
  expect(book.footnotes?.filter(({ noteType }) => noteType === "normal")).toHaveLength(1);
  expect([...book.media.values()][0]?.mimeType).toBe("image/png");
  expect(book.footers?.size).toBe(1);
  // As JSON, each piece of text begins right after `"text":"`, where the pattern looks for
  // leftover marks; it finds `[^` anywhere.
  const text = JSON.stringify(book.document.content);
  // Nothing of the way in which the story is written down.
  expect(text).not.toMatch(/\[\^|"text":"[#!_-]/);
});
