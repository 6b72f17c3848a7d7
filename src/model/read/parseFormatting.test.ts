/*
 * Feeds small XML fragments to the formatting parsers and compares the objects that come back. The
 * two tables cover run and paragraph properties, one fragment per row, and the tests after them
 * cover the narrower parser for styles, tracked changes and deleted text. Run cases are read with
 * DEFAULT_THEME, so a theme font resolves to a real name, while paragraph cases pass no theme.
 */
import { expect, test } from "vitest";
import {
  parseParagraphProperties,
  parseRunProperties,
  parseRunPropertyChanges,
  parseStyleParagraphProperties,
} from "./parseFormatting";
import { DEFAULT_THEME } from "./parseTheme";
import { normalizeDeletionContentElement } from "./trackedChanges";
import { getTextContent, parseXmlDocument, serializeElement } from "./xml";

const rPr = (children: string) => parseXmlDocument(`<w:rPr>${children}</w:rPr>`);
const pPr = (children: string) => parseXmlDocument(`<w:pPr>${children}</w:pPr>`);

// An expected undefined means that no element gave a value, while {} means that an element was
// there but said nothing usable: a bare underline colour gives undefined, a bare shading tint
// gives {}. toEqual ignores keys whose value is undefined but does not take undefined for {}, so
// the two stay distinct. In the row with two sz elements the first one counts even though it is
// unreadable, and 21.5 is cut to 21.
test.each([
  ["nothing", "<w:unknown/>", undefined],
  [
    "switches",
    `<w:b/><w:i w:val="0"/><w:caps w:val="off"/><w:strike w:val=""/>`,
    { bold: true, italic: false, allCaps: false, strike: true },
  ],
  [
    "the first of two",
    `<w:sz w:val="x"/><w:sz w:val="24"/><w:szCs w:val="21.5"/>`,
    { fontSizeCs: 21 },
  ],
  ["an empty colour", "<w:color/>", { color: {} }],
  [
    "colours that would load something",
    `<w:color w:val="f;background:url(a)"/><w:highlight w:val="url(a)"/><w:shd w:fill="url(a)"/>`,
    { color: {} },
  ],
  ["an automatic colour", `<w:color w:val="auto"/>`, { color: { auto: true } }],
  [
    "an underline",
    `<w:u w:val="single" w:color="FF0000" w:themeColor="accent2"/>`,
    { underline: { style: "single", color: { rgb: "FF0000", themeColor: "accent2" } } },
  ],
  ["an underline without style", `<w:u w:color="FF0000"/>`, undefined],
  ["a wrong position", `<w:vertAlign w:val="Superscript"/>`, undefined],
  ["fonts without names", `<w:rFonts w:hint="eastAsia"/>`, { fontFamily: {} }],
  [
    "fonts of the theme, and one that wins over it",
    `<w:rFonts w:asciiTheme="majorHAnsi" w:hAnsi="Arial" w:hAnsiTheme="minorHAnsi"/>`,
    {
      fontFamily: {
        ascii: "Calibri Light",
        asciiTheme: "majorHAnsi",
        hAnsi: "Arial",
        hAnsiTheme: "minorHAnsi",
      },
    },
  ],
  [
    "an automatic shading",
    `<w:shd w:val="clear" w:fill="auto"/>`,
    { shading: { pattern: "clear" } },
  ],
  ["a shading that says nothing", `<w:shd w:themeFillTint="33"/>`, {}],
])("reads %s from a run", (_what, xml, formatting) =>
  expect(parseRunProperties(rPr(xml), DEFAULT_THEME)).toEqual(formatting),
);

// toEqual tells 0 from -0, so the row with a hanging indent of 0 also guards the sign of the
// result. The level row shows the clamp: 1000000000 becomes 8, the last level. In the last row
// rPrChange adds nothing, since the run table has no entry for it.
test.each([
  [
    "a hanging indent over a first-line indent",
    `<w:ind w:firstLine="720" w:hanging="360"/>`,
    { indentFirstLine: -360, hangingIndent: true },
  ],
  [
    "a hanging indent of nothing",
    `<w:ind w:hanging="0"/>`,
    { indentFirstLine: 0, hangingIndent: true },
  ],
  [
    "a start indent only beside no left one",
    `<w:ind w:left="0" w:start="720" w:end="5"/>`,
    { indentLeft: 0, indentRight: 5 },
  ],
  [
    "only the tab stops that have a place",
    `<w:tabs><w:tab w:val="left"/><w:tab w:val="clear" w:pos="-20"/></w:tabs>`,
    { tabs: [{ position: -20, alignment: "clear" }] },
  ],
  ["no tab stop at all", `<w:tabs><w:tab w:val="left"/></w:tabs>`, {}],
  ["a numbering switched off", `<w:numPr><w:numId w:val="0"/></w:numPr>`, { numPr: { numId: 0 } }],
  [
    "a level that no list has",
    `<w:numPr><w:ilvl w:val="1000000000"/></w:numPr>`,
    { numPr: { ilvl: 8 } },
  ],
  [
    "borders with a line style",
    `<w:pBdr><w:top w:val="nil" w:shadow="on"/><w:left w:sz="4"/></w:pBdr>`,
    { borders: { top: { style: "nil", shadow: false } } },
  ],
  [
    "a frame",
    `<w:framePr w:w="100" w:hAnchor="column" w:vAnchor="page"/>`,
    { frame: { width: 100, vAnchor: "page" } },
  ],
  ["the paragraph mark", `<w:rPr><w:b/><w:rPrChange/></w:rPr>`, { runProperties: { bold: true } }],
])("reads %s from a paragraph", (_what, xml, formatting) =>
  expect(parseParagraphProperties(pPr(xml))).toEqual(formatting),
);

test("styles know neither frames nor start and end indents", () => {
  // Both the frame and the start indent would be read from a paragraph in the text; here only the
  // right indent of 9 is left.
  const xml = `<w:framePr w:w="1"/><w:ind w:start="720" w:right="9"/>`;
  expect(parseStyleParagraphProperties(pPr(xml))).toEqual({ indentRight: 9 });
});

test("a tracked change of formatting keeps what was and who changed it", () => {
  // The formatting in force stands beside the change element, and the former formatting stands
  // inside it, here empty.
  const changed = (w: string) =>
    rPr(
      `${w}<w:rPrChange w:id="-4" w:author="  " w:date=" 2024 " w:rsid="00A1"><w:rPr/></w:rPrChange>`,
    );
  // With no formatting before and none now there is no change to report.
  expect(parseRunPropertyChanges(changed(""), undefined, undefined)).toBeUndefined();

  const current = { bold: true };
  const changes = parseRunPropertyChanges(changed("<w:b/>"), undefined, current);
  // The damaged details are mended: the id -4 becomes 0, a blank author becomes "Unknown" and the
  // date loses its spaces.
  expect(changes).toEqual([
    {
      type: "runPropertyChange",
      info: { id: 0, author: "Unknown", date: "2024", rsid: "00A1" },
      currentFormatting: current,
    },
  ]);
  // toBe checks identity: the caller's object is handed on, not a copy of it.
  expect(changes?.[0]?.currentFormatting).toBe(current);
});

test("deleted text reads like any other", () => {
  const run = parseXmlDocument(
    `<w:r><w:delText xml:space="preserve"> a</w:delText><delText>b</delText><w:delInstrText>c</w:delInstrText></w:r>`,
  );
  if (!run) throw new Error("The run does not parse.");
  const copy = normalizeDeletionContentElement(run);
  // The prefix, or its absence, and the attributes survive the renaming; only the local names
  // change.
  expect(serializeElement(copy)).toBe(
    `<w:r><w:t xml:space="preserve"> a</w:t><t>b</t><w:instrText>c</w:instrText></w:r>`,
  );
  expect(getTextContent(copy)).toBe(" abc");
});
