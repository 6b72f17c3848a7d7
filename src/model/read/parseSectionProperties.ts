/*
 * Reads a section's properties into a flat record that holds just what the element states. The
 * table `PROPERTIES` drives most of it: `propertyReader` matches children by name and hands each
 * to its reader. `parseSectionProperties` adds what does not fit the table, namely page numbers,
 * header and footer references, and the XML of children that nothing has read. Values that are not
 * understood are mostly left out, so a caller can't tell them from absent ones.
 */
import { anyFields, definedFields } from "../definedFields";
import type {
  DocumentGrid,
  EndnoteProperties,
  FootnoteProperties,
  HeaderFooterKind,
  HeaderFooterReference,
  LineNumbering,
  PageBackground,
  PageBorders,
  PageNumbers,
  SectionColumn,
  SectionProperties,
} from "../section";
import { parsePageBorderSpec } from "./parseBorder";
import { colorOf } from "./parseColorValue";
import {
  evenIfEmpty,
  integerAttribute,
  integerValue,
  oneOf,
  onOffAttribute,
  onOffValue,
  type PropertyTable,
  propertyReader,
  textAttribute,
  valueBy,
} from "./readProperties";
import {
  findChild,
  findChildren,
  getAttribute,
  getChildElements,
  serializeStandalone,
  type XmlElement,
} from "./xml";

/**
 * Like the lists below, this accepts exactly these words. Any other gives undefined, and the field
 * is left out.
 */
export const parseSectionStart = oneOf(
  "continuous",
  "nextPage",
  "oddPage",
  "evenPage",
  "nextColumn",
);
export const parseOrientation = oneOf("portrait", "landscape");
export const parseVerticalAlign = oneOf("top", "center", "both", "bottom");
export const parseLineNumberRestart = oneOf("continuous", "newPage", "newSection");

export const parseFootnotePosition = oneOf("pageBottom", "beneathText", "sectEnd", "docEnd");
/**
 * Endnotes have fewer places than footnotes: "pageBottom" is valid above but gives no position
 * here.
 */
export const parseEndnotePosition = oneOf("sectEnd", "docEnd");
export const parseNumberRestart = oneOf("continuous", "eachSect", "eachPage");
export const parseNoteNumberFormat = oneOf(
  "decimal",
  "upperRoman",
  "lowerRoman",
  "upperLetter",
  "lowerLetter",
  "ordinal",
  "cardinalText",
  "ordinalText",
  "bullet",
  "chicago",
  "none",
);

/**
 * With `evenIfEmpty`, a setting whose value is not understood still makes the record exist. An
 * `endnotePr` with just an invalid position is read as `{}`, not as absent. The footnote and
 * endnote readers share these three entries and differ in the position.
 */
const NOTE_NUMBERING = {
  numFmt: ["numFmt", evenIfEmpty(valueBy(parseNoteNumberFormat))],
  numStart: ["numStart", evenIfEmpty(integerValue)],
  numRestart: ["numRestart", evenIfEmpty(valueBy(parseNumberRestart))],
} as const;
export const parseFootnoteProperties = propertyReader<FootnoteProperties>({
  pos: ["position", evenIfEmpty(valueBy(parseFootnotePosition))],
  ...NOTE_NUMBERING,
});
export const parseEndnoteProperties = propertyReader<EndnoteProperties>({
  pos: ["position", evenIfEmpty(valueBy(parseEndnotePosition))],
  ...NOTE_NUMBERING,
});

/**
 * Keys are local names of elements. A pair names the field that takes the reader's result; a bare
 * function gives several section fields at once, as the page size does. The table is built when
 * the module loads, so readers held in constants have to stand above it, while function
 * declarations may follow below.
 */
const PROPERTIES: PropertyTable<SectionProperties> = {
  pgSz: parsePageSize,
  pgMar: parsePageMargins,
  cols: parseColumns,
  type: ["sectionStart", valueBy(parseSectionStart)],
  vAlign: ["verticalAlign", valueBy(parseVerticalAlign)],
  bidi: ["bidi", onOffValue],
  titlePg: ["titlePg", onOffValue],
  evenAndOddHeaders: ["evenAndOddHeaders", onOffValue],
  lnNumType: ["lineNumbers", parseLineNumbering],
  pgBorders: ["pageBorders", parsePageBorders],
  background: ["background", parseBackground],
  footnotePr: ["footnotePr", parseFootnoteProperties],
  endnotePr: ["endnotePr", parseEndnoteProperties],
  docGrid: ["docGrid", parseDocumentGrid],
  paperSrc: parsePaperSource,
};
const readProperties = propertyReader(PROPERTIES);
/**
 * Built from the table, so a new entry there also stops its element from being listed as unread.
 * The references are added by hand because they are read outside the table. `pgNumType` is not in
 * the set, which is why it appears both in `pageNumbers` and among the unread children.
 */
const NAMES_READ = new Set([...Object.keys(PROPERTIES), "headerReference", "footerReference"]);

/** Only what the element says: who needs a width or a margin that it leaves out has his own default. */
export function parseSectionProperties(sectPr: XmlElement | undefined): SectionProperties {
  // Without an element every reader finds nothing, and the result is an empty record. References
  // keep their document order, and unread children are kept as XML that can stand alone.
  return definedFields<SectionProperties>({
    ...readProperties(sectPr),
    pageNumbers: parsePageNumbers(findChild(sectPr, "pgNumType")),
    headerReferences: listOrNothing(
      findChildren(sectPr, "headerReference").map(parseHeaderReference),
    ),
    footerReferences: listOrNothing(
      findChildren(sectPr, "footerReference").map(parseFooterReference),
    ),
    unreadChildren: listOrNothing(
      getChildElements(sectPr)
        .filter((child) => !NAMES_READ.has(child.localName))
        .map(serializeStandalone),
    ),
  });
}

/**
 * Gives no record when neither attribute is there. The format is kept as written, without a check
 * against a list of known words.
 */
const parsePageNumbers = (pgNumType: XmlElement | undefined) =>
  anyFields<PageNumbers>({
    start: integerAttribute(pgNumType, "start"),
    format: textAttribute(pgNumType, "fmt"),
  });

/**
 * Turns an empty list into undefined, so that the field is left out of the record.
 */
const listOrNothing = <Item>(list: readonly Item[]) => (list.length > 0 ? list : undefined);

/** For the last section of a document that says nothing about it: a letter page with inch margins. */
export const getDefaultSectionProperties = (): SectionProperties => ({
  pageWidth: 12240,
  pageHeight: 15840,
  orientation: "portrait",
  marginTop: 1440,
  marginBottom: 1440,
  marginLeft: 1440,
  marginRight: 1440,
  headerDistance: 720,
  footerDistance: 720,
  gutter: 0,
  columnCount: 1,
  columnSpace: 720,
  equalWidth: true,
  sectionStart: "nextPage",
  verticalAlign: "top",
});

/** Three metres in twips. No sheet is longer: a damaged length counts as missing. */
const MOST_PAGE_LENGTH = 170_079;

/**
 * Each length is judged by itself: with a width of 12240 and a height of 2000000000, the width
 * stays and the height is dropped. Three metres are 3000 / 25.4 * 1440, about 170078.7, which
 * rounds up to the limit; the limit itself is still accepted.
 */
function parsePageSize(pgSz: XmlElement): SectionProperties {
  const parseLength = (name: string) => {
    const length = integerAttribute(pgSz, name);
    return length !== undefined && length > MOST_PAGE_LENGTH ? undefined : length;
  };
  return definedFields<SectionProperties>({
    pageWidth: parseLength("w"),
    pageHeight: parseLength("h"),
    orientation: parseOrientation(textAttribute(pgSz, "orient")),
  });
}

/**
 * Margins may be negative: a top of -720 is kept, for text that begins above the margin. The limit
 * on page lengths does not apply here.
 */
function parsePageMargins(pgMar: XmlElement): SectionProperties {
  return definedFields<SectionProperties>({
    marginTop: integerAttribute(pgMar, "top"),
    marginBottom: integerAttribute(pgMar, "bottom"),
    marginLeft: integerAttribute(pgMar, "left"),
    marginRight: integerAttribute(pgMar, "right"),
    headerDistance: integerAttribute(pgMar, "header"),
    footerDistance: integerAttribute(pgMar, "footer"),
    gutter: integerAttribute(pgMar, "gutter"),
  });
}

function parseColumns(cols: XmlElement): SectionProperties {
  // A `col` without attributes stays in the list as `{}`, so that the position of each column is
  // still right.
  const columns = findChildren(cols, "col").map((col) =>
    definedFields<SectionColumn>({
      width: integerAttribute(col, "w"),
      space: integerAttribute(col, "space"),
    }),
  );
  // `columnCount` comes from the attribute and not from the number of `col` elements. A separator
  // that is off is left out, whereas `equalWidth` has to keep its false, which says something
  // other than silence.
  return definedFields<SectionProperties>({
    columnCount: integerAttribute(cols, "num"),
    columnSpace: integerAttribute(cols, "space"),
    equalWidth: parseEqualWidth(textAttribute(cols, "equalWidth")),
    separator: onOffAttribute(cols, "sep") || undefined,
    columns: listOrNothing(columns),
  });
}

/**
 * Has three answers: true, false, and undefined for a missing or unknown word. The plain on/off
 * reader used for `sep` would not do, as its false is dropped there.
 */
function parseEqualWidth(text: string | undefined): boolean | undefined {
  if (text === "1" || text === "true") return true;
  return text === "0" || text === "false" ? false : undefined;
}

/**
 * An element without attributes gives `{}`, and the section keeps it as `lineNumbers`. The
 * presence of the record therefore means something even when it is empty.
 */
function parseLineNumbering(lnNumType: XmlElement): LineNumbering {
  return definedFields<LineNumbering>({
    start: integerAttribute(lnNumType, "start"),
    countBy: integerAttribute(lnNumType, "countBy"),
    distance: integerAttribute(lnNumType, "distance"),
    restart: parseLineNumberRestart(textAttribute(lnNumType, "restart")),
  });
}

const parseBorderDisplay = oneOf("allPages", "firstPage", "notFirstPage");
const parseBorderOffset = oneOf("page", "text");
const parseBorderOrder = oneOf("front", "back");

/**
 * A side without an element is left out. One that has an element but no border style is kept with
 * the style "none", as the tests show.
 */
function parsePageBorders(pgBorders: XmlElement): PageBorders {
  return definedFields<PageBorders>({
    top: parsePageBorderSpec(findChild(pgBorders, "top")),
    bottom: parsePageBorderSpec(findChild(pgBorders, "bottom")),
    left: parsePageBorderSpec(findChild(pgBorders, "left")),
    right: parsePageBorderSpec(findChild(pgBorders, "right")),
    display: parseBorderDisplay(textAttribute(pgBorders, "display")),
    offsetFrom: parseBorderOffset(textAttribute(pgBorders, "offsetFrom")),
    zOrder: parseBorderOrder(textAttribute(pgBorders, "zOrder")),
  });
}

function parseBackground(background: XmlElement): PageBackground {
  // `rgb` moves into a `color` record of its own and `auto` is left out, since the background has
  // no place for it. The remaining theme parts go next to `color`, not inside it.
  const { rgb, auto: _, ...themeColor } = colorOf(background, "color");
  return definedFields<PageBackground>({ color: rgb ? { rgb } : undefined, ...themeColor });
}

const parseGridType = oneOf("default", "lines", "linesAndChars", "snapToChars");

/**
 * Attributes stand on their own, so a grid that gives just a line pitch of 360 is read as `{
 * linePitch: 360 }`.
 */
function parseDocumentGrid(docGrid: XmlElement): DocumentGrid {
  return definedFields<DocumentGrid>({
    type: parseGridType(textAttribute(docGrid, "type")),
    linePitch: integerAttribute(docGrid, "linePitch"),
    charSpace: integerAttribute(docGrid, "charSpace"),
  });
}

/**
 * Both values become fields of the section itself, not of a nested record, which is why the table
 * lists this function without a field name.
 */
function parsePaperSource(paperSrc: XmlElement): SectionProperties {
  return definedFields<SectionProperties>({
    paperSrcFirst: integerAttribute(paperSrc, "first"),
    paperSrcOther: integerAttribute(paperSrc, "other"),
  });
}

/**
 * "default" is not in the list because it needs no match: a missing, unknown or literal "default"
 * all end in the fallback below.
 */
const parseReferenceKind = oneOf("first", "even");

export const parseHeaderFooterType = (text: string | undefined): HeaderFooterKind =>
  parseReferenceKind(text) ?? "default";

/**
 * A reference without an id gets an empty string and stays in the list, so callers have to expect
 * an id that leads nowhere.
 */
export const parseHeaderReference = (reference: XmlElement): HeaderFooterReference => ({
  type: parseHeaderFooterType(textAttribute(reference, "type")),
  rId: getAttribute(reference, "r", "id") ?? "",
});
/**
 * Headers and footers are written with the same attributes, so one reader serves both; the field
 * that receives the result tells them apart.
 */
export const parseFooterReference = parseHeaderReference;
