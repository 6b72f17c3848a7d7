/*
 * Checks how styles are read from a style sheet and how inheritance fills them. Most tests go
 * through parseStyles, which gives styles by id with their ancestors merged in, and the last one
 * checks the whole result of parseStyleDefinitions. Small sheets are written as strings, and the
 * expected objects show both what is inherited and what must stay behind.
 */
import { expect, test } from "vitest";
import type { Style } from "../styleDefinitions";
import { parseStyleDefinitions, parseStyles } from "./parseStyles";
import { DEFAULT_THEME } from "./parseTheme";

/**
 * The wrapper matters: only style elements directly under the root are collected.
 */
const read = (styles: string) => parseStyles(`<w:styles>${styles}</w:styles>`, DEFAULT_THEME);

/** A paragraph style with these properties and another one based on it. */
function inherit(parent: string, child: string): Style | undefined {
  // The child stands before its parent, so inheritance must not depend on the order in the sheet.
  // The name and qFormat of the parent are there to show that they are not inherited.
  return read(`
    <w:style w:styleId="Child"><w:basedOn w:val="Parent"/>${child}</w:style>
    <w:style w:styleId="Parent"><w:name w:val="p"/><w:qFormat/>${parent}</w:style>`).get("Child");
}

// Each case gives a label, the properties of the parent, those of the child, and the formatting
// expected on top of the child's id, type and basedOn. A field inherited by mistake would make the
// comparison fail. In the last case neither style has a type, so both count as paragraph styles
// and the table properties of the parent stay behind.
test.each([
  [
    "fonts script by script",
    `<w:rPr><w:b/><w:rFonts w:ascii="Georgia" w:hAnsi="Georgia"/></w:rPr>`,
    `<w:rPr><w:b w:val="0"/><w:rFonts w:eastAsia="SimSun"/></w:rPr>`,
    {
      rPr: { bold: false, fontFamily: { ascii: "Georgia", hAnsi: "Georgia", eastAsia: "SimSun" } },
    },
  ],
  [
    "the colour under a tint",
    `<w:rPr><w:color w:val="4472C4" w:themeColor="accent1"/></w:rPr>`,
    `<w:rPr><w:color w:themeTint="99"/></w:rPr>`,
    { rPr: { color: { rgb: "4472C4", themeColor: "accent1", themeTint: "99" } } },
  ],
  [
    "no theme colour under a plain one, which it would hide",
    `<w:rPr><w:color w:val="2F5496" w:themeColor="accent1" w:themeShade="BF"/></w:rPr>`,
    `<w:rPr><w:color w:val="000000"/></w:rPr>`,
    { rPr: { color: { rgb: "000000" } } },
  ],
  [
    "the list, but not its level",
    `<w:pPr><w:numPr><w:ilvl w:val="0"/><w:numId w:val="3"/></w:numPr></w:pPr>`,
    `<w:pPr><w:numPr><w:ilvl w:val="1"/></w:numPr></w:pPr>`,
    { pPr: { numPr: { numId: 3, ilvl: 1 } } },
  ],
  [
    "tab stops beside its own, but no shading under it",
    `<w:pPr><w:tabs><w:tab w:val="left" w:pos="9"/></w:tabs><w:shd w:val="clear" w:fill="AAAAAA"/></w:pPr>`,
    `<w:pPr><w:tabs><w:tab w:val="right" w:pos="7"/></w:tabs><w:shd w:val="solid"/></w:pPr>`,
    {
      pPr: {
        tabs: [
          { position: 7, alignment: "right" },
          { position: 9, alignment: "left" },
        ],
        shading: { pattern: "solid" },
      },
    },
  ],
  [
    "no hanging under a first-line indent",
    `<w:pPr><w:ind w:left="360" w:hanging="360"/></w:pPr>`,
    `<w:pPr><w:ind w:firstLine="720"/></w:pPr>`,
    { pPr: { indentLeft: 360, indentFirstLine: 720 } },
  ],
  [
    "no indents that the list has to give",
    `<w:pPr><w:ind w:left="360" w:right="9" w:firstLine="360"/></w:pPr>`,
    `<w:pPr><w:numPr><w:numId w:val="3"/></w:numPr></w:pPr>`,
    { pPr: { indentRight: 9, numPr: { numId: 3 } } },
  ],
  ["no table formatting", "<w:tblPr><w:tblInd/><w:jc w:val='left'/></w:tblPr>", "", {}],
])("a style inherits %s", (_what, parent, child, expected) =>
  expect(inherit(parent, child)).toEqual({
    styleId: "Child",
    type: "paragraph",
    basedOn: "Parent",
    ...expected,
  }),
);

// Covers a parent that does not exist, a style based on itself, and two styles based on each
// other. None of them may loop for ever or lose its own formatting.
test("a chain ends at a missing style and where it comes round again", () => {
  const based = (id: string, on: string, properties: string) =>
    `<w:style w:styleId="${id}"><w:basedOn w:val="${on}"/><w:rPr>${properties}</w:rPr></w:style>`;
  // For A the walk goes to B and back to A, where it stops. A gets the italics of B but keeps its
  // own size 20, and B gets the bold of A but keeps its own size 30.
  const styles = read(
    based("Lost", "Nowhere", "<w:i/>") +
      based("Self", "Self", "<w:i/>") +
      based("A", "B", `<w:b/><w:sz w:val="20"/>`) +
      based("B", "A", `<w:i/><w:sz w:val="30"/>`),
  );
  expect([...styles.values()].map((style) => style.rPr)).toEqual([
    { italic: true },
    { italic: true },
    { bold: true, italic: true, fontSize: 20 },
    { bold: true, italic: true, fontSize: 30 },
  ]);
});

// The merge goes one level deep: justification comes from Plain, but the borders of Grid replace
// those of Plain as a whole, so the top border is gone. The conditional part for the last row is
// not inherited, and the part without a type is dropped.
test("a table style lays its fields over those of the one below, but keeps to its own parts", () => {
  const borders = (side: string) => `<w:tblBorders><w:${side} w:val="single"/></w:tblBorders>`;
  const grid = read(`
    <w:style w:type="table" w:styleId="Plain">
      <w:tblPr><w:jc w:val="center"/>${borders("top")}</w:tblPr>
      <w:tblStylePr w:type="lastRow"/>
    </w:style>
    <w:style w:type="table" w:styleId="Grid"><w:basedOn w:val="Plain"/>
      <w:tblPr>${borders("left")}</w:tblPr>
      <w:tblStylePr w:type="firstRow"><w:rPr><w:b/></w:rPr></w:tblStylePr><w:tblStylePr/>
    </w:style>`).get("Grid");
  expect(grid).toEqual({
    styleId: "Grid",
    type: "table",
    basedOn: "Plain",
    tblPr: { justification: "center", borders: { left: { style: "single" } } },
    tblStylePr: [{ type: "firstRow", rPr: { bold: true } }],
  });
});

// Heading1 occurs twice: the later definition wins but keeps the place of the first, so it comes
// before Normal. The style without an id is left out.
test("the style sheet as a whole", () => {
  const definitions = parseStyleDefinitions(
    `<w:styles>
      <w:docDefaults><w:rPrDefault><w:rPr><w:sz w:val="22"/></w:rPr></w:rPrDefault></w:docDefaults>
      <w:latentStyles w:defLockedState="true" w:defQFormat="1" w:count="376"/>
      <w:style w:styleId="Heading1"><w:name w:val="old"/></w:style>
      <w:style w:styleId="Normal" w:default="1"><w:uiPriority w:val="1"/></w:style>
      <w:style><w:name w:val="without an id"/></w:style>
      <w:style w:styleId="Heading1" w:default="on"><w:name w:val="heading 1"/></w:style>
    </w:styles>`,
    DEFAULT_THEME,
  );
  // A latent flag is on only for "1", so defLockedState="true" reads as false, and flags that are
  // not given are false too. The default "on" of the heading is likewise expected to be false.
  expect(definitions).toEqual({
    docDefaults: { rPr: { fontSize: 22 } },
    latentStyles: {
      defLockedState: false,
      defSemiHidden: false,
      defUnhideWhenUsed: false,
      defQFormat: true,
      count: 376,
    },
    styles: [
      { styleId: "Heading1", type: "paragraph", default: false, name: "heading 1" },
      { styleId: "Normal", type: "paragraph", default: true, uiPriority: 1 },
    ],
  });
});
