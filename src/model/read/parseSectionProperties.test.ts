/*
 * Reads small section elements and compares the whole record, so a case also fails when a field
 * turns up that it does not list. The cases cover units, damaged values, empty elements and
 * children that have to be kept unread.
 */
import { expect, test } from "vitest";
import { parseSectionProperties } from "./parseSectionProperties";
import { findChild, parseXmlDocument } from "./xml";

/**
 * The namespace is declared on the body and not on the section. That makes the last case
 * meaningful: an unread child must bring the declaration along when it is written out alone.
 */
const parse = (children: string) =>
  parseSectionProperties(
    findChild(
      parseXmlDocument(`<w:body xmlns:w="urn:w"><w:sectPr>${children}</w:sectPr></w:body>`),
      "sectPr",
    ),
  );

// Lengths come out in twips, 20 to a point and 1440 to an inch: 612pt is 12240, 11in is 15840 and
// 2.54cm is 1440. In the notes case "pageBottom" is no position for endnotes, so the value goes
// but an empty record stays; a `footnotePr` without children leaves no record. `pgNumType` is
// expected twice, once as read and once as XML.
test.each([
  ["nothing", "", {}],
  [
    "a landscape page with text above its margin",
    `<w:pgSz w:w="15840" w:h="12240" w:orient="landscape"/><w:pgMar w:top="-720"/>`,
    { pageWidth: 15840, pageHeight: 12240, orientation: "landscape", marginTop: -720 },
  ],
  [
    "lengths with their units",
    `<w:pgSz w:w="612pt" w:h="11in"/><w:pgMar w:left="2.54cm"/>`,
    { pageWidth: 12240, pageHeight: 15840, marginLeft: 1440 },
  ],
  ["no page of two billion twips", `<w:pgSz w:w="12240" w:h="2000000000"/>`, { pageWidth: 12240 }],
  [
    "columns",
    `<w:cols w:num="2" w:equalWidth="0" w:sep="0"><w:col w:w="100" w:space="9"/><w:col/></w:cols>`,
    { columnCount: 2, equalWidth: false, columns: [{ width: 100, space: 9 }, {}] },
  ],
  [
    "headers",
    `<w:headerReference w:type="first" r:id="rId7"/><w:headerReference/><w:titlePg w:val="0"/>`,
    {
      headerReferences: [
        { type: "first", rId: "rId7" },
        { type: "default", rId: "" },
      ],
      titlePg: false,
    },
  ],
  [
    "page borders",
    `<w:pgBorders w:offsetFrom="page"><w:top w:color="auto"/><w:left w:themeShade="80"/></w:pgBorders>`,
    {
      pageBorders: {
        offsetFrom: "page",
        top: { style: "none", color: { auto: true } },
        left: { style: "none" },
      },
    },
  ],
  [
    "notes",
    `<w:footnotePr><w:pos w:val="sectEnd"/><w:numRestart w:val="eachSect"/></w:footnotePr>
     <w:endnotePr><w:pos w:val="pageBottom"/></w:endnotePr>`,
    { footnotePr: { position: "sectEnd", numRestart: "eachSect" }, endnotePr: {} },
  ],
  [
    "notes that say nothing",
    "<w:footnotePr/><w:type/><w:vAlign w:val='both'/>",
    { verticalAlign: "both" },
  ],
  [
    "line numbers and a grid",
    "<w:lnNumType/><w:docGrid w:linePitch='360'/>",
    { lineNumbers: {}, docGrid: { linePitch: 360 } },
  ],
  [
    "page numbers and what it does not know",
    `<w:pgNumType w:fmt="lowerRoman" w:start="1"/><w:noEndnote/>`,
    {
      pageNumbers: { start: 1, format: "lowerRoman" },
      unreadChildren: [
        `<w:pgNumType xmlns:w="urn:w" w:fmt="lowerRoman" w:start="1"/>`,
        `<w:noEndnote xmlns:w="urn:w"/>`,
      ],
    },
  ],
])("keeps %s", (_what, xml, properties) => expect(parse(xml)).toEqual(properties));
