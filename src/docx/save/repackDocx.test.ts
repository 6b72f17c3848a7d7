/*
 * Saves small documents and compares what lands in the package with the XML expected. A test
 * builds a file from XML text, reads it into the model, changes shallow copies of that model and
 * hands them to repackDocx, directly or through `save`, which gives back the parts, the media and
 * the body. Reading comes first because a save takes what was not changed from the original text.
 * The helpers serve both sides: `p` and `r` give XML, while `paragraph`, `run`, `link` and
 * `picture` give records of the model.
 */
import { TextWriter, Uint8ArrayReader, ZipReader } from "@zip.js/zip.js";
import { expect, test, vi } from "vitest";
import type {
  Comment,
  Document,
  DocumentBody,
  DocxPackage,
  HeaderFooter,
} from "../../model/document";
import type { Image } from "../../model/drawing";
import type { Hyperlink, Paragraph, ParagraphContent, Run } from "../../model/paragraph";
import { makeDocx } from "../../model/read/docxFixture";
import { unzipDocx } from "../../model/read/docxPackage";
import { parseDocx } from "../../model/read/parseDocx";
import { NAMESPACES } from "../write/namespaces";
import { repackDocx } from "./repackDocx";
import { p, r, read, save } from "./savingFixture";

const OFFICE = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";
const RELS = "word/_rels/document.xml.rels";
const TYPES = "[Content_Types].xml";
const relationship = (id: string, type: string, target: string) =>
  `<Relationship Id="${id}" Type="${OFFICE}/${type}" Target="${target}"/>`;
const relationships = (...entries: readonly string[]) =>
  `<Relationships>${entries.join("")}</Relationships>`;

const paragraph = (...content: ParagraphContent[]): Paragraph => ({ type: "paragraph", content });
const run = (text: string): Run => ({ type: "run", content: [{ type: "text", text }] });
const link = (href: string, rId?: string): Hyperlink => ({
  type: "hyperlink",
  href,
  ...(rId && { rId }),
  children: [run("a")],
});
/**
 * The default id stands in none of the relationships written here, so such a picture counts as new
 * and its data has to be stored.
 */
const picture = (src: string, rId = "rId_img_1"): Run => {
  const size = { width: 1, height: 1 };
  const image: Image = { type: "image", rId, src, size, wrap: { type: "inline" } };
  return { type: "run", content: [{ type: "drawing", image }] };
};

/**
 * The copy is shallow: blocks that a change leaves alone stay the objects that were read, by which
 * a save knows them as untouched.
 */
const changeParts = (document: Document, parts: Partial<DocxPackage>): Document => ({
  ...document,
  package: { ...document.package, ...parts },
});
const changeBody = (document: Document, body: Partial<DocumentBody>): Document =>
  changeParts(document, { document: { ...document.package.document, ...body } });
const add = (document: Document, ...content: ParagraphContent[]): Document =>
  changeBody(document, {
    content: [...document.package.document.content, paragraph(...content)],
  });

test("parts without which a book is whole may be damaged and have any name", async () => {
  const core = "docProps/core.xml";
  const bytes = await makeDocx(p(r("a")), { "/thumbnail.jpeg": "b", [core]: "<a/>" });
  // A local ZIP header has 30 fixed bytes before the name, so it starts 30 before the first find.
  // That holds as long as the name does not stand earlier in the bytes.
  const headerOf = (name: string) => Buffer.from(bytes).indexOf(name) - 30;
  bytes[headerOf("/thumbnail.jpeg")] = 0;
  // Byte 6 begins the flags of the header. With one bit flipped they differ from those in the
  // central directory, while the data stays whole.
  bytes[headerOf("word/document.xml") + 6]! ^= 2;
  const extraLength = bytes[headerOf(core) + 28]!;
  // The data follows the name and the extra field, whose length was taken from its low byte alone.
  // Flipping all bits of the first data byte is sure to change it.
  bytes[headerOf(core) + 30 + core.length + extraLength]! ^= 255;
  const document = await parseDocx(bytes, { preloadFonts: false });
  const saved = await repackDocx(add(document, run("c")));
  expect((await parseDocx(saved, { preloadFonts: false })).package.document.content).toHaveLength(
    2,
  );
  expect(Buffer.from(saved).includes("/thumbnail.jpeg")).toBe(true);
});

test("a document that nobody changed comes back as it was", async () => {
  const body = `\r\n${p(r("&#228;\r\n"))}<!-- <w:p> -->\n<w:bookmarkStart w:id="1"/><w:bookmarkEnd w:id="1"/><w:p/><w:sectPr><w:pgNumType/></w:sectPr>`;
  const document = await read(body, {
    "word/comments.xml": `<w:comments>${p(r("a"))}</w:comments>`,
    "word/header1.xml": `<w:hdr>${p(r("a"))}</w:hdr>`,
    [RELS]: relationships(relationship("rId1", "header", "header1.xml")),
  });
  const { allXml } = await unzipDocx(document.originalBuffer!);
  // By default a save writes a new modified date, which would make the core properties differ.
  const { parts } = await save(document, { updateModifiedDate: false });
  expect([...parts]).toEqual([...allXml]);
});

test("what looks like tags in a comment neither holds a save up nor is taken for any", async () => {
  const core = "docProps/core.xml";
  // At this length a search that starts over at each seeming tag takes quadratic time and could
  // outlast the time limit of the test.
  const trap = (text: string) => `<!--${text.repeat(100_000)}-->`;
  const dates = trap("<dcterms:modified ");
  const marks = trap('<w:commentReference w:id="1" <w:del w:id="1" <w:showingPlcHdr <A""');
  const document = await read(p(r("a")) + marks, {
    [core]: `${dates}<cp:coreProperties>${dates}</cp:coreProperties>`,
    "word/comments.xml": '<w:comments><w:comment w:id="1"/></w:comments>',
  });
  const reply: Comment = { id: 2, author: "A", content: [], parentId: 1 };
  // Comment 1 is not in the new list, so its marks have to go from the body. Those in the trap
  // name the same id and must stay.
  const edited = changeBody(add(document, run("b")), { comments: [reply] });
  const { parts, body } = await save(edited);
  expect(body).toBe(p(r("a")) + p(r("b")) + marks);
  // With the traps taken out, the anchored pattern has room for just one modified date, which
  // stands inside the element.
  expect(parts.get(core)?.replaceAll(dates, "")).toMatch(
    /^<cp:coreProperties><dcterms:modified [^>]*>[^<]*<\/dcterms:modified><\/cp:coreProperties>$/,
  );
});

test("a part that is written anew keeps its byte order mark", async () => {
  const core = "docProps/core.xml";
  const document = await read(p(r("a")), {
    [core]: "\uFEFF<cp:coreProperties></cp:coreProperties>",
  });
  const saved = new Uint8Array(await repackDocx(document));
  const entries = await new ZipReader(new Uint8ArrayReader(saved)).getEntries();
  const entry = entries.find(({ filename }) => filename === core);
  // A UTF-8 decoder may swallow the byte order mark. Read as latin1, its bytes EF BB BF stay
  // visible as three characters.
  const text = entry && !entry.directory && (await entry.getData(new TextWriter("latin1")));
  expect(text).toMatch(/^\xEF\xBB\xBF<cp:coreProperties><dcterms:modified/);
});

test("new pictures and links get relationships, known ones keep theirs", async () => {
  const document = await read(p(r("a")), {
    [TYPES]: '<Types><Default Extension="xml" ContentType="x"/></Types>',
    [RELS]: relationships(
      relationship("rId8", "image", "media/image3.png"),
      relationship("rId9", "hyperlink", "http://a"),
    ),
    "word/media/image3.png": "abc",
  });
  const known = document.package.media.get("media/image3.png")?.dataUrl ?? "";
  const change: ParagraphContent = {
    type: "insertion",
    info: { id: 1, author: "A" },
    content: [
      link("http://a", "rId9"),
      link("http://b", "rId9"),
      link(" java\tscript:alert(1)", "rId9"),
      picture("data:image/jpeg;base64,AAAA"),
    ],
  };
  // In a replacement string `$&` stands for the whole match, so this address would be garbled if
  // it were inserted as one.
  const edited = add(document, picture(known, "rId8"), link("http://c?d&$&"), change);
  const options = { updateModifiedDate: false };
  const { parts, media, body } = await save(edited, options);

  expect([...media.keys()]).toEqual(["word/media/image3.png", "word/media/image4.jpeg"]);
  expect(parts.get(TYPES)).toContain(
    '<Default Extension="jpeg" ContentType="image/jpeg"/></Types>',
  );
  // Pictures get their ids before links do: rId10 goes to the new picture although it comes last,
  // then rId11 and rId12 to the links in document order.
  expect(parts.get(RELS)).toContain(
    [
      relationship("rId10", "image", "media/image4.jpeg"),
      ...["http://c?d&amp;$&amp;", "http://b"].map((target, index) =>
        relationship(`rId${11 + index}`, "hyperlink", target).replace(
          "/>",
          ' TargetMode="External"/>',
        ),
      ),
    ].join(""),
  );
  expect(body.match(/r:\w+="\w+"/g)).toEqual(
    ["8", "11", "9", "12", "10"].map((id) => expect.stringContaining(`"rId${id}"`)),
  );
  // The document has not been changed, so it can be saved again.
  expect(await repackDocx(edited, options)).toEqual(await repackDocx(edited, options));
});

// The first two can be decoded, one from base64 behind a parameter, one from percent-encoded text
// with a raw letter. The third cannot, and leaves neither a file nor a drawing.
test.each([
  ["data:image/png;charset=x;base64,YWJj", "image1.png", "abc"],
  ["data:image/svg+xml,%3Csvg/>ä", "image1.svg", "<svg/>ä"],
  ["data:image/png;base64,?", undefined, undefined],
])("the picture %s does not keep the author from saving", async (src, name, text) => {
  vi.spyOn(console, "warn").mockReturnValue();
  const { media, body } = await save(add(await read(p(r("a"))), picture(src), run("b")));
  const [[path, data] = []] = media;
  expect([path, data && new TextDecoder().decode(data)]).toEqual([
    name && `word/media/${name}`,
    text,
  ]);
  expect(body).toContain(r("b"));
  expect(body.includes("<w:drawing>")).toBe(Boolean(name));
});

test("headers and footers are written when they changed, with what is theirs", async () => {
  const control = `<w:sdt><w:sdtPr/><w:sdtContent>${p(r("a"))}</w:sdtContent></w:sdt>`;
  const document = await read(p(r("a")), {
    "word/header1.xml": `<w:hdr xmlns:w="w">${control}</w:hdr>`,
    "word/footer1.xml": `<w:ftr>${p(r("a"))}</w:ftr>`,
    [RELS]: relationships(
      // As the strict form of the file format names it.
      relationship("rId1", "header", "header1.xml").replace(OFFICE, "http://purl.oclc.org/ooxml"),
      relationship("rId2", "footer", "footer1.xml"),
    ),
  });
  const header = document.package.headers!.get("rId1")!;
  const content = [...header.content, paragraph(link("http://a"))];
  const added: HeaderFooter = { type: "footer", hdrFtrType: "first", content: [] };
  // These maps replace the old ones whole, so the known footer is carried over beside the added
  // one. The key "new" is no relationship id yet; the save has to make one.
  const edited = changeParts(document, {
    headers: new Map([["rId1", { ...header, content }]]),
    footers: new Map([...document.package.footers!, ["new", added]]),
  });
  const { parts, body } = await save(
    changeBody(edited, {
      finalSectionProperties: {
        headerReferences: [{ type: "first", rId: "elsewhere" }],
        footerReferences: [{ type: "first", rId: "new" }],
      },
    }),
  );

  // The control stays as it was written, and the root gains the prefix that the link needs. Ids
  // count within a part: rId1 is free here, though the document uses it.
  expect(parts.get("word/header1.xml")).toBe(
    `<w:hdr xmlns:w="w" xmlns:r="${OFFICE}">${control}${p(`<w:hyperlink r:id="rId1">${r("a")}</w:hyperlink>`)}</w:hdr>`,
  );
  expect(parts.get("word/_rels/header1.xml.rels")).toContain('Target="http://a"');
  expect(parts.get("word/footer1.xml")).toBe(`<w:ftr>${p(r("a"))}</w:ftr>`);
  expect(parts.get("word/footer2.xml")).toContain("<w:p><w:pPr/></w:p></w:ftr>");
  expect(parts.get(RELS)).toContain(relationship("rId3", "footer", "footer2.xml"));
  // The reference to "elsewhere" leads to no header and is dropped, while "new" has become rId3.
  expect(body).toContain('<w:sectPr><w:footerReference w:type="first" r:id="rId3"/></w:sectPr>');
});

const known =
  '<w:comment w:id="1" w:author="A" w:x="1"><w:p><w:r><w:t>a</w:t></w:r></w:p></w:comment>';
const comment = (id: number, parentId?: number): Comment => ({
  id,
  author: "B",
  content: [{ ...paragraph(run(" b")), paraId: "1F" }],
  ...(parentId && { parentId }),
});
const written = (id: number) =>
  `<w:comment w:id="${id}" w:author="B"><w:p w14:paraId="1F"><w:r><w:rPr><w:rStyle w:val="CommentReference"/></w:rPr><w:annotationRef/></w:r><w:r><w:t xml:space="preserve"> b</w:t></w:r></w:p></w:comment>`;

// The id 1700000000000 becomes 2, one above the known 1, and the known comment is written first
// though the new one leads the list. It gains a paragraph id, by which a reply can name what it
// answers.
test.each<[string, (comments: readonly Comment[]) => readonly Comment[], string]>([
  [
    "new ones join those that are known, and name what they answer",
    (all) => [comment(1700000000000, 1), ...all],
    known.replace("<w:p>", '<w:p w14:paraId="00010000">') + written(2),
  ],
  ["all can go", () => [], ""],
])("comments: %s", async (_what, change, saved) => {
  const document = await read(p(r("a")), {
    "word/comments.xml": `<w:comments>${known}</w:comments>`,
  });
  const { parts } = await save(
    changeBody(document, { comments: change(document.package.document.comments!) }),
  );
  // The start tag may have gained namespaces, so it is cut off before comparing. Without comments
  // the root still stays, with its end tag.
  expect(parts.get("word/comments.xml")?.replace(/<w:comments[^>]*>/, "")).toBe(
    `${saved}</w:comments>`,
  );
});

test("a deleted comment leaves nothing in the text, also where the page does not show it", async () => {
  const on = (id: number, content: string) =>
    `<w:commentRangeStart w:id="${id}"/>${content}<w:commentRangeEnd w:id="${id}"/>`;
  const mark = (id: number) =>
    `<w:r w:rsidR="1"><w:rPr><w:rStyle w:val="a5"/></w:rPr><w:commentReference w:id="${id}"/></w:r>`;
  const link = (content: string) => `<w:hyperlink w:anchor="a">${content}</w:hyperlink>`;
  const kept = p(on(2, r("c")) + mark(2));
  const document = await read(
    p(on(1, on(3, r("a"))) + mark(1) + mark(3) + link(on(4, r("b")) + mark(4))) + kept,
    {
      "word/comments.xml": `<w:comments>${[1, 2, 3, 4].map((id) => `<w:comment w:id="${id}"/>`).join("")}</w:comments>`,
    },
  );
  const comments = document.package.document.comments!.filter(({ id }) => id === 2);
  const { parts, body } = await save(changeBody(document, { comments }));
  // Runs that held just a mark are gone along with the ranges, inside the link too; the link
  // itself and the paragraph with comment 2 stay.
  expect(body).toBe(p(r("a") + link(r("b"))) + kept);
  expect(parts.get("word/comments.xml")).toBe('<w:comments><w:comment w:id="2"/></w:comments>');
});

test("a copied note has the text of its source, with all that the model does not know", async () => {
  const note = (id: number) =>
    `<w:footnote w:id="${id}">${p(r("a", "<w:rPr><w:x/></w:rPr>"))}</w:footnote>`;
  const path = "word/footnotes.xml";
  const part = (notes: string) => `<w:footnotes xmlns:w="${NAMESPACES.w}">${notes}</w:footnotes>`;
  const document = await read(p(r("a")), { [path]: part(note(1)) });
  const [source] = document.package.footnotes ?? [];
  // The copy has the content of its source under another id, and `copyOf` names the note whose
  // text, with its `w:x`, is to be written again.
  const footnotes = [source!, { ...source!, id: 7, copyOf: 1 }];
  const refer = (id: number): Run => ({ type: "run", content: [{ type: "footnoteRef", id }] });
  const { parts, body } = await save(add(changeParts(document, { footnotes }), refer(7), refer(8)));
  expect(parts.get(path)).toBe(part(note(1) + note(7)));
  // The eighth is a note of another book.
  expect(body).toMatch(/<w:footnoteReference w:id="7"\/>.*<w:t>8<\/w:t>/);
});

test("new lists bring their definitions, before those that use them", async () => {
  const lists = (definitions: string, ids: string) =>
    `<w:numbering>${definitions}<w:num w:numId="1"><w:abstractNumId w:val="1"/></w:num>${ids}<w:numIdMacAtCleanup w:val="1"/></w:numbering>`;
  const old = '<w:abstractNum w:abstractNumId="1"><w:nsid w:val="1"/></w:abstractNum>';
  // This root has no end tag, so it has to be opened before it can take the entry checked below.
  const parts = { "word/numbering.xml": lists(old, ""), [TYPES]: "<Types/>" };
  const document = await read(p(r("a")), parts);
  const { abstractNums, nums } = document.package.numbering;
  const saved = await save(
    changeParts(document, {
      numbering: {
        abstractNums: [
          ...abstractNums,
          { abstractNumId: 2, levels: [{ ilvl: 0, numFmt: "bullet", lvlText: "•" }] },
        ],
        nums: [...nums, { numId: 2, abstractNumId: 2 }],
      },
    }),
  );
  const level = '<w:lvl w:ilvl="0"><w:numFmt w:val="bullet"/><w:lvlText w:val="•"/></w:lvl>';
  // Definitions stand before the `w:num` elements that use them. The new definition therefore goes
  // behind the old one and not to the end, and the new `w:num` goes before the closing
  // `w:numIdMacAtCleanup`.
  expect(saved.parts.get("word/numbering.xml")).toBe(
    lists(
      `${old}<w:abstractNum w:abstractNumId="2">${level}</w:abstractNum>`,
      '<w:num w:numId="2"><w:abstractNumId w:val="2"/></w:num>',
    ),
  );
  expect(saved.parts.get(TYPES)).toContain('PartName="/word/numbering.xml"');
  expect(saved.parts.get(RELS)).toContain(relationship("rId1", "numbering", "numbering.xml"));
});
