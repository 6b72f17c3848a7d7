/*
 * Feeds the same property elements to the readers for a table's own formatting and to those for
 * table styles, and pins down where they differ. The readers for own formatting fill in defaults
 * and drop switches that are off, while the style readers keep an explicit "off" and leave unclear
 * values out.
 */
import { expect, test } from "vitest";
import {
  parseStyleTableCellProperties,
  parseStyleTableProperties,
  parseStyleTableRowProperties,
} from "./parseStyleTableProperties";
import {
  parseTableCellProperties,
  parseTableProperties,
  parseTableRowProperties,
} from "./parseTableProperties";
import { parseXmlDocument } from "./xml";

const element = (children: string) => parseXmlDocument(`<w:properties>${children}</w:properties>`);

// Each case has a label, the XML, the result for a table and the result for a style. An empty
// object means that the element was there but gave nothing usable; undefined means no formatting
// at all. Percentages are counted in fiftieths, so 50% becomes 50 × 50 = 2500. The tint of a plain
// fill is kept only in the style.
test.each([
  [
    "a percentage",
    `<w:tblW w:w="50%" w:type="pct"/>`,
    { width: { value: 2500, type: "pct" } },
    { width: { value: 2500, type: "pct" } },
  ],
  ["a width without unit", `<w:tblW w:w="9"/>`, { width: { value: 9, type: "dxa" } }, {}],
  ["a side by another name", `<w:jc w:val="end"/>`, { justification: "right" }, undefined],
  [
    "borders",
    `<w:tblBorders><w:top/><w:end w:val="single" w:themeTint="33"/></w:tblBorders>`,
    { borders: { top: { style: "none" }, right: { style: "single", color: { themeTint: "33" } } } },
    {},
  ],
  [
    "margins",
    `<w:tblCellMar><w:start w:w="108" w:type="dxa"/></w:tblCellMar>`,
    { cellMargins: { left: { value: 108, type: "dxa" } } },
    {},
  ],
  [
    "a shading",
    `<w:shd w:fill="FFFFFF" w:themeFillTint="33"/>`,
    { shading: { fill: { rgb: "FFFFFF" } } },
    { shading: { fill: { rgb: "FFFFFF", themeTint: "33" } } },
  ],
  [
    "a look whose parts disagree",
    `<w:tblLook w:val="0420" w:firstRow="0"/>`,
    { look: { firstRow: true, noVBand: true } },
    {
      look: {
        firstRow: false,
        lastRow: false,
        firstColumn: false,
        lastColumn: false,
        noHBand: false,
        noVBand: true,
      },
    },
  ],
  ["a switch that is off", `<w:bidiVisual w:val="0"/>`, undefined, { bidi: false }],
  [
    "a place on the page",
    `<w:tblpPr w:horzAnchor="page" w:vertAnchor="sky" w:tblpXSpec="center" w:tblpY="-5"/>`,
    { floating: { horzAnchor: "page", tblpXSpec: "center", tblpY: -5 } },
    undefined,
  ],
])("reads %s from a table and from a table style", (_what, xml, ofTable, ofStyle) => {
  // The XML is parsed anew for each reader, so neither can affect what the other sees.
  expect(parseTableProperties(element(xml))).toEqual(ofTable);
  expect(parseStyleTableProperties(element(xml))).toEqual(ofStyle);
});

test("reads a row", () => {
  const row = element(`<w:trHeight w:hRule="exact"/><w:tblHeader/><w:cantSplit w:val="false"/>
    <w:gridBefore w:val="2000000000"/><w:jc w:val="start"/><w:cnfStyle w:val="000010000000" w:lastRow="1"/>`);
  // A missing height becomes 0, the huge gridBefore is limited to 63, and a switch that is off
  // disappears. The conditional format joins the fifth digit of the value, oddVBand, with the
  // separate lastRow attribute.
  expect(parseTableRowProperties(row)).toEqual({
    height: { value: 0, type: "dxa" },
    heightRule: "exact",
    header: true,
    gridBefore: 63,
    conditionalFormat: { lastRow: true, oddVBand: true },
  });
  // The style keeps the switch that is off, makes up no height, and does not accept "start" as a
  // side.
  expect(parseStyleTableRowProperties(row)).toEqual({
    heightRule: "exact",
    header: true,
    cantSplit: false,
  });
});

test("reads a cell", () => {
  const cell = element(`<w:gridSpan w:val="1"/><w:vMerge/><w:vAlign w:val="both"/>
    <w:textDirection w:val="btLr"/><w:noWrap w:val="0"/><w:cnfStyle w:val="1"/>`);
  // A span of 1 and a noWrap that is off are left out here but kept for the style below. Neither
  // reader takes "both" as a vertical alignment, and a vMerge without a value means "continue" in
  // each.
  expect(parseTableCellProperties(cell)).toEqual({ vMerge: "continue", textDirection: "btLr" });
  expect(parseStyleTableCellProperties(cell)).toEqual({
    gridSpan: 1,
    vMerge: "continue",
    textDirection: "btLr",
    noWrap: false,
  });
});
