/*
 * Sends formatting through a saved file and back, to catch properties that the writer, the reader
 * or the editor's conversion loses. The first test puts full model records into a document, saves
 * and parses it, and compares the records found with those put in. The second changes attributes
 * and marks in an editor transaction, converts the result to the model, saves, parses and converts
 * back to a ProseMirror doc. Both share `reopen` and the sample values at the top, so a change to
 * one of those values reaches both tests.
 */
import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import { repackDocx } from "../../../docx/save/repackDocx";
import { p, r, read } from "../../../docx/save/savingFixture";
import type { BlockContent, Document, DocumentBody } from "../../../model/document";
import type { BorderSpec, ParagraphFormatting, TextFormatting } from "../../../model/formatting";
import { parseDocx } from "../../../model/read/parseDocx";
import type { SectionProperties } from "../../../model/section";
import type {
  TableCellFormatting,
  TableFormatting,
  TableMeasurement,
  TableRowFormatting,
} from "../../../model/table";
import type { MarkName } from "../../schema/base/editorSchema";
import type { MarkAttrs } from "../../schema/base/markAttrs";
import type { TableAttrs, TableCellAttrs, TableRowAttrs } from "../../schema/base/nodeAttrs";
import { STYLE_ATTRS } from "../../schema/base/styleAttrs";
import { schema } from "../../schema/schema";
import { fromProseDoc } from "./fromProseDoc";
import { toProseDoc } from "./toProseDoc";

// Each record has every property that there is: a new one does not compile until it is here, and does not
// pass until it comes back from a file.

const color = { rgb: "AA0000", themeColor: "accent1", themeTint: "80", themeShade: "40" };
/**
 * Shared by paragraphs, tables, cells and the section, so a border that fails to come back may
 * show up in several records at once.
 */
const border: BorderSpec = { style: "single", color, size: 4, space: 1, shadow: true, frame: true };
const shading = { pattern: "pct10", color: { rgb: "0000AA" }, fill: color };
const sides = { top: border, bottom: border, left: border, right: border };
/**
 * `dxa` is a twentieth of a point, so `length(5000)` is 250 points.
 */
const length = (value: number): TableMeasurement => ({ value, type: "dxa" });
/**
 * The four values differ so that a mix-up of two sides shows.
 */
const margins = { top: length(1), bottom: length(2), left: length(3), right: length(4) };

/**
 * `Required` makes the compiler ask for each property, but only at the top level: an optional
 * field added inside `underline` or `fontFamily` has to be put here by hand. Numbers differ
 * between fields, such as 21 for `fontSize` and 22 for `fontSizeCs`, so that a value read into the
 * wrong field fails the comparison.
 */
const text: Required<TextFormatting> = {
  bold: true,
  boldCs: true,
  italic: true,
  italicCs: true,
  underline: { style: "double", color: { rgb: "00AA00" } },
  strike: true,
  doubleStrike: true,
  vertAlign: "superscript",
  smallCaps: true,
  allCaps: true,
  hidden: true,
  color,
  highlight: "yellow",
  shading,
  fontSize: 21,
  fontSizeCs: 22,
  fontFamily: { ascii: "A", hAnsi: "B", eastAsia: "C", cs: "D" },
  spacing: 23,
  position: 24,
  scale: 90,
  kerning: 25,
  effect: "shimmer",
  emphasisMark: "dot",
  emboss: true,
  imprint: true,
  outline: true,
  shadow: true,
  rtl: true,
  cs: true,
  styleId: "Strong",
};

/**
 * `indentFirstLine` is negative because `hangingIndent` is true: the two belong together and have
 * to come back together. `runProperties` reuses `text`, so the run properties of a paragraph are
 * tested with the same full set as those of a run.
 */
const paragraph: Required<ParagraphFormatting> = {
  alignment: "center",
  bidi: true,
  spaceBefore: 1,
  spaceAfter: 2,
  lineSpacing: 300,
  lineSpacingRule: "exact",
  beforeAutospacing: true,
  afterAutospacing: true,
  indentLeft: 3,
  indentRight: 4,
  indentFirstLine: -5,
  hangingIndent: true,
  borders: { ...sides, between: border, bar: border },
  shading,
  tabs: [{ position: 6, alignment: "left", leader: "dot" }],
  keepNext: true,
  keepLines: true,
  widowControl: true,
  pageBreakBefore: true,
  contextualSpacing: true,
  numPr: { numId: 7, ilvl: 1 },
  outlineLevel: 2,
  styleId: "Quote",
  frame: {
    width: 8,
    height: 9,
    hAnchor: "page",
    vAnchor: "page",
    x: 10,
    y: 11,
    xAlign: "left",
    yAlign: "top",
    wrap: "around",
  },
  suppressLineNumbers: true,
  suppressAutoHyphens: true,
  runProperties: text,
};

const table: Required<TableFormatting> = {
  width: length(5000),
  justification: "center",
  cellSpacing: length(1),
  indent: length(2),
  borders: { ...sides, insideH: border, insideV: border },
  cellMargins: margins,
  layout: "fixed",
  styleId: "TableGrid",
  look: {
    firstRow: true,
    lastRow: true,
    firstColumn: true,
    lastColumn: true,
    noHBand: true,
    noVBand: true,
  },
  shading,
  overlap: "never",
  floating: {
    horzAnchor: "page",
    vertAnchor: "page",
    tblpX: 3,
    tblpY: 4,
    tblpXSpec: "left",
    tblpYSpec: "top",
    topFromText: 5,
    bottomFromText: 6,
    leftFromText: 7,
    rightFromText: 8,
  },
  bidi: true,
};

const row: Required<TableRowFormatting> = {
  height: length(1),
  heightRule: "exact",
  header: true,
  cantSplit: true,
  gridBefore: 2,
  justification: "center",
  hidden: true,
  conditionalFormat: { firstRow: true },
};

const cell: Required<TableCellFormatting> = {
  width: length(1),
  borders: { ...sides, insideH: border, insideV: border },
  margins,
  shading,
  verticalAlign: "bottom",
  textDirection: "btLr",
  gridSpan: 2,
  vMerge: "restart",
  fitText: true,
  noWrap: true,
  hideMark: true,
  conditionalFormat: { firstRow: true },
};

/** All but what leads to other parts of the file, or stands in one. */
const section: Required<
  Omit<SectionProperties, "headerReferences" | "footerReferences" | "background">
> = {
  pageWidth: 9000,
  pageHeight: 8000,
  orientation: "landscape",
  marginTop: 1,
  marginBottom: 2,
  marginLeft: 3,
  marginRight: 4,
  headerDistance: 5,
  footerDistance: 6,
  gutter: 7,
  columnCount: 2,
  columnSpace: 8,
  equalWidth: false,
  separator: true,
  columns: [{ width: 9, space: 10 }],
  sectionStart: "oddPage",
  verticalAlign: "center",
  bidi: true,
  titlePg: true,
  evenAndOddHeaders: true,
  lineNumbers: { start: 11, countBy: 12, distance: 13, restart: "newPage" },
  pageBorders: { ...sides, display: "firstPage", offsetFrom: "page", zOrder: "back" },
  footnotePr: { position: "beneathText", numFmt: "chicago", numStart: 2, numRestart: "eachPage" },
  endnotePr: { position: "sectEnd", numFmt: "chicago", numStart: 3, numRestart: "eachSect" },
  docGrid: { type: "lines", linePitch: 14, charSpace: 15 },
  paperSrcFirst: 16,
  paperSrcOther: 17,
  pageNumbers: { start: 5 },
  unreadChildren: [
    '<w:pgNumType xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main" w:start="5"/>',
  ],
};

/**
 * Goes through the packed file, not just through the model, so what the writer leaves out or the
 * reader skips is gone from the result. Only the document part is returned; callers that need
 * styles or numbering take them from the document they started with.
 */
const reopen = async (document: Document) =>
  (await parseDocx(await repackDocx(document), { preloadFonts: false })).package.document;

test("all that a file can say comes back from it", async () => {
  // The empty paragraph only serves to get a complete package; its content and section are
  // replaced below.
  const document = await read("<w:p/>");
  const content: BlockContent[] = [
    {
      type: "paragraph",
      formatting: paragraph,
      content: [{ type: "run", formatting: text, content: [] }],
    },
    {
      type: "table",
      formatting: table,
      rows: [
        {
          type: "tableRow",
          formatting: row,
          cells: [{ type: "tableCell", formatting: cell, content: [] }],
        },
      ],
    },
  ];
  const saved = await reopen({
    ...document,
    package: { ...document.package, document: { content, finalSectionProperties: section } },
  });
  // The order is that of the walk in `formattingIn`: a part comes before what it holds, and the
  // section is last. `toEqual` also compares the length, so a further part with a `formatting` key
  // would fail the test.
  expect(formattingIn(saved)).toEqual([paragraph, text, table, row, cell, section]);
});

/**
 * Collects formatting depth first, so the result can be compared as one flat list.
 */
function formattingIn({ content, finalSectionProperties }: DocumentBody) {
  const found: unknown[] = [];
  // Goes by the keys that a part has, not by its type: a kind of part that keeps its children
  // under another name would be passed over until that name is added to the list.
  const visit = (part: object) => {
    if ("formatting" in part) found.push(part.formatting);
    for (const list of ["content", "rows", "cells"]) {
      for (const child of (part as Record<string, object[]>)[list] ?? []) visit(child);
    }
  };
  visit({ content });
  return [...found, finalSectionProperties];
}

/** All attributes but those that are no formatting. */
type Look<Attrs, Others extends keyof Attrs> = {
  /**
   * `NonNullable` rules out null as a value, so each attribute left in needs a real one. A new
   * attribute of the node does not compile until it is added to the look or named in `Others`.
   */
  [Name in Exclude<keyof Attrs, Others | "_origins" | "_originalFormatting">]: NonNullable<
    Attrs[Name]
  >;
};
/**
 * Attributes hold widths and margins as plain numbers, with the unit of the width in `widthType`,
 * where the model has a measurement with value and type. The one entry in `columnWidths` fits the
 * table with a single cell that the test reads.
 */
const tableLook: Look<TableAttrs, "_definitions"> = {
  styleId: "TableGrid",
  width: 5000,
  widthType: "dxa",
  justification: "center",
  columnWidths: [5000],
  floating: table.floating,
  cellMargins: { top: 1, bottom: 2, left: 3, right: 4 },
  look: table.look,
};
const rowLook: Look<TableRowAttrs, "markChange"> = {
  height: 1,
  heightRule: "exact",
  isHeader: true,
};
/**
 * Margins of 5 to 8 differ from the 1 to 4 in `tableLook`, so a cell that came back with the
 * margins of its table would be noticed.
 */
const cellLook: Look<TableCellAttrs, "colspan" | "rowspan" | "colwidth" | "markChange"> = {
  width: 1,
  widthType: "dxa",
  verticalAlign: "bottom",
  backgroundColor: "AA0000",
  borders: sides,
  margins: { top: 5, bottom: 6, left: 7, right: 8 },
  textDirection: "btLr",
  noWrap: true,
};

type LookMark = Exclude<
  MarkName,
  "hyperlink" | "footnoteRef" | "comment" | "insertion" | "deletion"
>;
/**
 * Marks without attributes have null here, and the mapped type demands an entry for each name in
 * `LookMark`. Each gets a paragraph of its own in the test, so `superscript` and `subscript` do
 * not meet on the same text.
 */
const marks: { [Name in LookMark]: Name extends keyof MarkAttrs ? MarkAttrs[Name] : null } = {
  bold: { isOwn: null },
  italic: { isOwn: null },
  underline: { style: "double", color: { rgb: "00AA00" } },
  strike: { double: true },
  textColor: color,
  highlight: { color: "yellow" },
  fontSize: { size: 21 },
  fontFamily: { ascii: "A", hAnsi: "B", asciiTheme: null },
  superscript: null,
  subscript: null,
  allCaps: null,
  smallCaps: null,
  characterSpacing: { spacing: 1, position: 2, scale: 90, kerning: 3 },
  emboss: null,
  imprint: null,
  textShadow: null,
  emphasisMark: { type: "comma" },
  textOutline: null,
};

test("all that an author can change comes back from the file", async () => {
  // The index of a look is also the position of its node: the table is at 0, its row at 1, the
  // cell at 2 and the paragraph in the cell at 3, each being the first child of the one before.
  // The order must stay as it is.
  const looks = [
    tableLook,
    rowLook,
    cellLook,
    Object.fromEntries(STYLE_ATTRS.map((name) => [name, paragraph[name]])),
  ];
  const marked = Object.entries(marks).map(([name, attrs]) => schema.mark(name, attrs));
  const cellOf = (content: string) => `<w:tbl><w:tr><w:tc>${content}</w:tc></w:tr></w:tbl>`;
  // One table with a single cell, then one paragraph with the letter "b" for each mark.
  const document = await read(cellOf(p(r("a"))) + p(r("b")).repeat(marked.length));
  const { tr } = EditorState.create({ doc: toProseDoc(document) });
  for (const [pos, look] of looks.entries()) {
    // `setNodeMarkup` replaces the attributes as a whole, so the present ones are spread first to
    // keep those that the look does not name. Node sizes stay the same, which keeps the later
    // positions valid.
    tr.setNodeMarkup(pos, null, { ...tr.doc.nodeAt(pos)?.attrs, ...look });
  }
  // The document's content starts at 0, so the size of the table is the position of the first
  // paragraph after it.
  const behindTable = tr.doc.child(0).nodeSize;
  for (const [index, mark] of marked.entries()) {
    // A paragraph with one letter takes 3 positions: its opening, the letter and its end. With a
    // table of size 9, the first starts at 9 and has its letter from 10 to 11, the second starts
    // at 12 with its letter from 13 to 14.
    const pos = behindTable + 3 * index;
    tr.addMark(pos + 1, pos + 2, mark);
  }
  const body = await reopen(fromProseDoc(tr.doc, document));
  // The body that was read goes back into the original package, so both conversions to the editor
  // work with the same styles and other parts.
  const found = toProseDoc({ ...document, package: { ...document.package, document: body } });
  // `toMatchObject` lets the nodes have further attributes, such as those that the `Look` types
  // leave out.
  expect(looks.map((_look, pos) => found.nodeAt(pos)?.attrs)).toMatchObject(looks);
  // The table is skipped, and the exact comparison fails both when a mark is lost and when another
  // one comes along with it.
  expect(found.children.slice(1).map((node) => node.child(0).marks)).toEqual(
    marked.map((mark) => [mark]),
  );
});
