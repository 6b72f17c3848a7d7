/*
 * Covers the two ways to a package without a file: the empty one, and one built from a model
 * alone. Both are read back with the parser, so the tests compare models, not the XML that was
 * written.
 */
import { expect, test } from "vitest";
import { unzipDocx } from "../../model/read/docxPackage";
import { parseDocx } from "../../model/read/parseDocx";
import { createDocx } from "./createDocx";
import { createEmptyDocx } from "./createEmptyDocx";
import { p, r, read } from "./savingFixture";

test("an empty package holds one empty paragraph on a letter page", async () => {
  const buffer = await createEmptyDocx();
  const { allXml } = await unzipDocx(buffer);
  // The list is compared in order, so moving a part in the template fails here too.
  expect([...allXml.keys()]).toEqual([
    "[Content_Types].xml",
    "_rels/.rels",
    "word/_rels/document.xml.rels",
    "word/settings.xml",
    "word/document.xml",
    "word/styles.xml",
    "docProps/core.xml",
    "docProps/app.xml",
  ]);
  const { document, styles } = (await parseDocx(buffer, { preloadFonts: false })).package;
  expect(document.content).toHaveLength(1);
  expect(document.finalSectionProperties).toMatchObject({ pageWidth: 12240, marginLeft: 1440 });
  // The size counts half points: 22 is 11 points.
  expect(styles?.docDefaults?.rPr).toMatchObject({ fontSize: 22 });
});

test("a document without a package is written whole", async () => {
  const reference = '<w:r><w:footnoteReference w:id="1"/></w:r>';
  const heading = '<w:pPr><w:pStyle w:val="H"/><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr>';
  // The sources cover styles, numbering, notes, comments and a header, each with just enough
  // content to be recognised after the round trip.
  const sources = {
    "word/styles.xml":
      '<w:styles><w:style w:type="paragraph" w:styleId="H"><w:name w:val="heading 1"/><w:rPr><w:b/></w:rPr></w:style></w:styles>',
    "word/numbering.xml":
      '<w:numbering><w:abstractNum w:abstractNumId="1"><w:lvl w:ilvl="0"><w:numFmt w:val="decimal"/><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="1"/></w:num></w:numbering>',
    "word/footnotes.xml": `<w:footnotes><w:footnote w:id="1">${p(r("note"))}</w:footnote></w:footnotes>`,
    "word/comments.xml": `<w:comments>${[1, 1700000000000].map((id) => `<w:comment w:id="${id}" w:author="A">${p(r("b"))}</w:comment>`).join("")}</w:comments>`,
    "word/header1.xml": `<w:hdr>${p(r("header"))}</w:hdr>`,
    "word/_rels/document.xml.rels":
      '<Relationships><Relationship Id="rId7" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/header" Target="header1.xml"/></Relationships>',
  };
  const section = '<w:sectPr><w:headerReference w:type="default" r:id="rId7"/></w:sectPr>';
  const { package: parts } = await read(p(r("a") + reference, heading) + section, sources);
  // Only the package is handed on, so nothing can be copied from the file it was read from.
  const again = (await parseDocx(await createDocx({ package: parts }), { preloadFonts: false }))
    .package;

  expect(again.document.content).toEqual(parts.document.content);
  // The second comment came in with the id 1700000000000 and comes back as 2, while 1 stays as it
  // was.
  expect(again.document.comments).toMatchObject([{ id: 1, author: "A" }, { id: 2 }]);
  expect(again.styles?.styles).toMatchObject(parts.styles?.styles ?? []);
  expect(again.numbering).toEqual(parts.numbering);
  expect(again.footnotes).toMatchObject([{ id: 1 }]);
  // The header may get another relationship id than rId7, so the id is taken from the result, and
  // the section must refer to that same one.
  const [[id, header] = []] = again.headers ?? [];
  expect(header?.content).toEqual(parts.headers?.get("rId7")?.content);
  expect(again.document.finalSectionProperties?.headerReferences).toEqual([
    { type: "default", rId: id },
  ]);
});
