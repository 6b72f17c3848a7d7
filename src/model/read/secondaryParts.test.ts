/*
 * Checks the readers of the parts around the main text: notes, comments, headers and footers, and
 * layout settings. Each test hands small XML strings to a reader and compares the records it
 * answers. The tests share one `numbering`, yet the lists in the notes and in the footer both
 * begin at "1.", so the running counts must not be kept in that map.
 */
import { expect, test } from "vitest";
import { getFootnoteText } from "../noteText";
import { parseComments } from "./parseComments";
import { parseHeadersAndFooters } from "./parseHeadersFooters";
import { parseLayoutSettings } from "./parseLayoutSettings";
import { parseNotesContent } from "./parseNotes";
import { parseNumbering } from "./parseNumbering";
import { parseRelationships, RELATIONSHIP_TYPES } from "./relationships";

/**
 * List 1 points to abstract list 0, whose pattern "%1." gives "1." for the first item. Neither a
 * start nor a number format is stated, so the expected markers rest on the defaults.
 */
const numbering = parseNumbering(`<w:numbering>
  <w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:lvlText w:val="%1."/></w:lvl></w:abstractNum>
  <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num></w:numbering>`);
const paragraph = (text: string) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`;
/**
 * An item of list 1 without any text, so whatever it shows comes from its marker.
 */
const item = `<w:p><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr></w:p>`;

test("notes: the author's own, with all the text that a reader sees", () => {
  const notes = parseNotesContent(
    {
      footnotesXml: `<w:footnotes>
        <w:footnote w:id="-1" w:type="separator">${paragraph("---")}</w:footnote>
        <w:footnote w:id="1">${paragraph("First")}${paragraph("Second")}</w:footnote>
        <w:footnote w:id="2"><w:tbl/><w:p>
          <w:r><w:t>See </w:t></w:r>
          <w:hyperlink w:anchor="a"><w:r><w:t>here</w:t></w:r></w:hyperlink>
          <w:ins w:id="1"><w:r><w:t>, p. </w:t></w:r></w:ins>
          <w:del w:id="2"><w:r><w:delText>page</w:delText></w:r></w:del>
          <w:fldSimple w:instr="PAGEREF a"><w:r><w:t>7</w:t></w:r></w:fldSimple>
        </w:p></w:footnote>
        <w:footnote w:id="3">${item}</w:footnote><w:footnote w:id="4">${item}</w:footnote>
      </w:footnotes>`,
    },
    { numbering },
  );
  // The separator with id -1 is left out. In note 2 the text of the link, the insertion and the
  // field count and the deleted "page" does not: "See " + "here" + ", p. " + "7". The empty table
  // adds no line, and the list items of notes 3 and 4 give "" because markers are not part of the
  // text.
  expect(notes.footnotes.map((note) => [note.id, getFootnoteText(note)])).toEqual([
    [1, "First\nSecond"],
    [2, "See here, p. 7"],
    [3, ""],
    [4, ""],
  ]);
  // The count runs on from one note to the next: the items stand in notes 3 and 4 and are numbered
  // 1 and 2.
  const markers = notes.footnotes.map((note) => note.content[0]?.listRendering?.marker);
  expect(markers.slice(2)).toEqual(["1.", "2."]);
  expect(notes.endnotes).toEqual([]);
});

test("comments: who, when and what, and no lists", () => {
  const comments = parseComments(
    `<w:comments>
      <w:comment w:id="0" w:author="Ann" w:initials="A" w:date="2024-01-01T00:00:00Z">${item}</w:comment>
      <w:comment w:id="x"/><w:comment/>
    </w:comments>`,
    { numbering },
  );
  // An unreadable id gives -1 and a missing one 0, so ids need not be unique here.
  expect(comments).toMatchObject([
    { id: 0, author: "Ann", initials: "A", date: "2024-01-01T00:00:00Z" },
    { id: -1, author: "Unknown", content: [] },
    { id: 0, author: "Unknown", content: [] },
  ]);
  // The item names a list and the numbering is supplied, but paragraphs in comments still get no
  // marker.
  expect(comments[0]?.content[0]?.listRendering).toBeUndefined();
});

test("headers and footers are found by the relationships of the main part", () => {
  // The strict form has another address before the same last word, and must be recognised as a
  // header too.
  const types = {
    ...RELATIONSHIP_TYPES,
    strictHeader: "http://purl.oclc.org/ooxml/officeDocument/relationships/header",
  };
  // The array turns into text with commas between its elements, so the reader has to pass over
  // stray text. All entries are marked "External", the headers and footers included, which must
  // not keep those from being found.
  const relationships = (...entries: [keyof typeof types, id: string, target: string][]) =>
    `<Relationships>${entries.map(
      ([type, id, target]) =>
        `<Relationship Id="${id}" Type="${types[type]}" Target="${target}" TargetMode="External"/>`,
    )}</Relationships>`;
  const link = `<w:hdr><w:p><w:hyperlink r:id="rId1"/></w:p></w:hdr>`;
  // "rId1" exists both in the main part and in the first header, which shows whose relationships
  // apply. The stored name HEADER1.xml differs in case from its target and from its own
  // relationships file, and has to be found all the same.
  const { headers, footers } = parseHeadersAndFooters(
    {
      mainPart: "word/document.xml",
      allXml: new Map([
        ["word/HEADER1.xml", link],
        [
          "word/_rels/header1.xml.rels",
          relationships(["hyperlink", "rId1", "https://own.example"]),
        ],
        ["word/header.xml", link],
        ["parts/footer1.xml", `<w:ftr>${item}<w:tbl/></w:ftr>`],
      ]),
    },
    {
      numbering,
      rels: parseRelationships(
        relationships(
          ["hyperlink", "rId1", "https://main.example"],
          ["header", "rId2", "header1.xml"],
          ["strictHeader", "rId3", "header.xml"],
          ["header", "rId4", "missing.xml"],
          ["footer", "rId5", "/parts/footer1.xml"],
        ),
      ),
    },
  );
  // The first header resolves the link by its own relationships; the second has none and falls
  // back on those of the main part. "rId4" leads to no stored part and gets no entry.
  expect([...headers]).toMatchObject([
    ["rId2", { content: [{ content: [{ href: "https://own.example" }] }] }],
    ["rId3", { content: [{ content: [{ href: "https://main.example" }] }] }],
  ]);
  // The leading slash makes the target a path from the root of the package, not from "word/".
  expect([...footers]).toMatchObject([
    ["rId5", { content: [{ listRendering: { marker: "1." } }, { type: "table" }] }],
  ]);
});

const plainSpaces = "w:doNotUseHTMLParagraphAutoSpacing";
const version = (number: number) =>
  `<w:compatSetting w:name="compatibilityMode" w:val="${number}"/>`;

// `toEqual` treats undefined fields as absent, so a case lists only what is set. The flag counts
// as on without a value and as off with "0". A tab interval of -567 is dropped, while 567 is kept.
test.each([
  [
    "of an older program",
    `<w:compat><${plainSpaces}/>${version(14)}</w:compat>`,
    { addsSpaces: true, automaticSpace: 100, alignsTableText: true },
  ],
  [
    "of a newer one",
    `<w:defaultTabStop w:val="567"/><w:compat><${plainSpaces} w:val="0"/>${version(15)}</w:compat>`,
    { tabInterval: 567 },
  ],
  [
    "with stops that would never lead on",
    '<w:defaultTabStop w:val="-567"/>',
    { alignsTableText: true },
  ],
])("settings %s", (_which, content, expected) => {
  expect(parseLayoutSettings(`<w:settings>${content}</w:settings>`)).toEqual(expected);
});

// Differs from the case of settings that lack a `compat` element: with no settings at all,
// `addsSpaces` is set as well.
test("a file without settings is laid out as older programs did it", () =>
  expect(parseLayoutSettings(undefined)).toEqual({ addsSpaces: true, alignsTableText: true }));
