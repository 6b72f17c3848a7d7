/*
 * Turns the children of rPr and pPr elements into formatting objects by way of tables, each of
 * which propertyReader makes into one parser. An entry is either a model field with its reader or,
 * where one element fills several fields, a bare function that returns them together. The
 * paragraph table takes in parseRunProperties for the paragraph mark while the module loads, so
 * that constant must be defined before the table. The style parser reuses the paragraph table
 * without frames and with narrower indents. The change parsers pass the matching parser on, to
 * read the former formatting.
 */
import { anyFields, definedFields } from "../definedFields";
import type {
  FontFamily,
  FrameProperties,
  NumberingReference,
  ParagraphBorders,
  ParagraphFormatting,
  ParagraphPropertyChange,
  RunPropertyChange,
  TabStop,
  TextFormatting,
  UnderlineFormatting,
} from "../formatting";
import { LIST_LEVELS } from "../numberingDefinitions";
import type { Theme } from "../theme";
import { parseBorderSpec } from "./parseBorder";
import { checkedColor, colorOf, lineColorOf } from "./parseColorValue";
import { parseShadingProperties } from "./parseShading";
import { resolveThemeFontRef } from "./parseTheme";
import {
  evenIfEmpty,
  halfPointsValue,
  integerAttribute,
  integerValue,
  oneOf,
  onOffAttribute,
  onOffValue,
  type PropertyTable,
  propertyReader,
  textAttribute,
  textValue,
  valueBy,
} from "./readProperties";
import { parsePropertyChanges } from "./trackedChanges";
import { findChild, findChildren, getAttribute, type XmlElement } from "./xml";

/** What is said of characters, in the order in which it is written. */
export const RUN_PROPERTIES: PropertyTable<TextFormatting> = {
  rStyle: ["styleId", textValue],
  rFonts: ["fontFamily", parseFontFamily],
  b: ["bold", onOffValue],
  bCs: ["boldCs", onOffValue],
  i: ["italic", onOffValue],
  iCs: ["italicCs", onOffValue],
  caps: ["allCaps", onOffValue],
  smallCaps: ["smallCaps", onOffValue],
  strike: ["strike", onOffValue],
  dstrike: ["doubleStrike", onOffValue],
  outline: ["outline", onOffValue],
  shadow: ["shadow", onOffValue],
  emboss: ["emboss", onOffValue],
  imprint: ["imprint", onOffValue],
  vanish: ["hidden", onOffValue],
  color: ["color", (color) => colorOf(color, "val")],
  spacing: ["spacing", integerValue],
  w: ["scale", integerValue],
  kern: ["kerning", halfPointsValue],
  position: ["position", halfPointsValue],
  sz: ["fontSize", halfPointsValue],
  szCs: ["fontSizeCs", halfPointsValue],
  highlight: ["highlight", valueBy(checkedColor)],
  u: ["underline", parseUnderline],
  effect: ["effect", textValue],
  em: ["emphasisMark", textValue],
  shd: ["shading", evenIfEmpty(parseShadingProperties)],
  vertAlign: ["vertAlign", valueBy(oneOf("superscript", "subscript", "baseline"))],
  rtl: ["rtl", onOffValue],
  cs: ["cs", onOffValue],
};

/** The character formatting of a run, a paragraph mark, a style or the document defaults. */
export const parseRunProperties = propertyReader(RUN_PROPERTIES);

/**
 * The style decides whether there is an underline: a colour without one is dropped, and the result
 * is undefined.
 */
function parseUnderline(u: XmlElement): UnderlineFormatting | undefined {
  const style = textValue(u);
  return style ? definedFields({ style, color: lineColorOf(u) }) : undefined;
}

/** An explicit name wins over the theme's, but the reference is kept beside it. */
function parseFontFamily(rFonts: XmlElement, theme?: Theme): FontFamily {
  // The references are read first because each serves twice: to look up a name and as a field of
  // the result.
  const asciiTheme = textAttribute(rFonts, "asciiTheme");
  const hAnsiTheme = textAttribute(rFonts, "hAnsiTheme");
  const eastAsiaTheme = textAttribute(rFonts, "eastAsiaTheme");
  // This attribute is written in lower case throughout, unlike the other three.
  const csTheme = textAttribute(rFonts, "cstheme");
  const nameOf = (script: string, reference: string | undefined) => {
    const name = getAttribute(rFonts, "w", script);
    // An empty name counts as missing. With the default theme, asciiTheme "majorHAnsi" and no
    // ascii name give "Calibri Light", while an hAnsi of "Arial" stays whatever hAnsiTheme says.
    // Without a theme or a reference the name stays as it was read.
    return !name && theme && reference ? resolveThemeFontRef(theme, reference) : name;
  };
  return definedFields<FontFamily>({
    ascii: nameOf("ascii", asciiTheme),
    hAnsi: nameOf("hAnsi", hAnsiTheme),
    eastAsia: nameOf("eastAsia", eastAsiaTheme),
    cs: nameOf("cs", csTheme),
    asciiTheme,
    hAnsiTheme,
    eastAsiaTheme,
    csTheme,
  });
}

/** The same of paragraphs. */
export const PARAGRAPH_PROPERTIES: PropertyTable<ParagraphFormatting> = {
  pStyle: ["styleId", textValue],
  keepNext: ["keepNext", onOffValue],
  keepLines: ["keepLines", onOffValue],
  contextualSpacing: ["contextualSpacing", onOffValue],
  pageBreakBefore: ["pageBreakBefore", onOffValue],
  framePr: ["frame", evenIfEmpty(parseFrameProperties)],
  widowControl: ["widowControl", onOffValue],
  numPr: ["numPr", parseNumberingReference],
  pBdr: ["borders", parseParagraphBorders],
  shd: ["shading", evenIfEmpty(parseShadingProperties)],
  tabs: ["tabs", evenIfEmpty(parseTabStops)],
  suppressLineNumbers: ["suppressLineNumbers", onOffValue],
  suppressAutoHyphens: ["suppressAutoHyphens", onOffValue],
  spacing: parseParagraphSpacing,
  ind: parseIndentation,
  bidi: ["bidi", onOffValue],
  jc: ["alignment", textValue],
  outlineLvl: ["outlineLevel", integerValue],
  rPr: ["runProperties", evenIfEmpty(parseRunProperties)],
};

/** The formatting of a paragraph in the document's text. */
export const parseParagraphProperties = propertyReader(PARAGRAPH_PROPERTIES);

/**
 * framePr is bound only so that the rest leaves it out; a new entry in the paragraph table reaches
 * styles too unless it is taken out here.
 */
const { framePr, ...STYLE_PROPERTIES } = PARAGRAPH_PROPERTIES;

/** The formatting of a paragraph in the style sheet: a style's own or the document defaults. */
export const parseStyleParagraphProperties = propertyReader<ParagraphFormatting>({
  ...STYLE_PROPERTIES,
  ind: parseStyleIndentation,
});

/**
 * One element fills up to six fields, so its table entry is this function alone, without a field
 * name.
 */
function parseParagraphSpacing(spacing: XmlElement): ParagraphFormatting | undefined {
  return anyFields<ParagraphFormatting>({
    spaceBefore: integerAttribute(spacing, "before"),
    spaceAfter: integerAttribute(spacing, "after"),
    lineSpacing: integerAttribute(spacing, "line"),
    lineSpacingRule: textAttribute(spacing, "lineRule"),
    beforeAutospacing: onOffAttribute(spacing, "beforeAutospacing"),
    afterAutospacing: onOffAttribute(spacing, "afterAutospacing"),
  });
}

function parseIndentation(ind: XmlElement): ParagraphFormatting | undefined {
  // The order matters: left and right are spread last and so win over start and end. With left 0,
  // start 720 and end 5 the result is left 0 and right 5. This relies on parseStyleIndentation
  // leaving out the sides it did not find, since a key holding undefined would wipe out the value
  // from start or end.
  return anyFields<ParagraphFormatting>({
    indentLeft: integerAttribute(ind, "start"),
    indentRight: integerAttribute(ind, "end"),
    ...parseStyleIndentation(ind),
  });
}

/** The indents that styles and list levels know: they name the sides left and right only. */
export function parseStyleIndentation(ind: XmlElement): ParagraphFormatting | undefined {
  // Both first-line attributes end in one signed number, and hanging wins: firstLine 720 with
  // hanging 360 gives -360. The tests below compare with undefined, so that a hanging indent of 0
  // still overrides firstLine and sets the flag.
  const hanging = integerAttribute(ind, "hanging");
  return anyFields<ParagraphFormatting>({
    indentLeft: integerAttribute(ind, "left"),
    indentRight: integerAttribute(ind, "right"),
    // Subtracted, since negating 0 would give -0.
    indentFirstLine: hanging === undefined ? integerAttribute(ind, "firstLine") : 0 - hanging,
    hangingIndent: hanging === undefined ? undefined : true,
  });
}

/**
 * Each side is read on its own, so one without a line style drops out and the others stay. The
 * style "nil" is kept as a border, which tells a side switched off from one never mentioned.
 */
function parseParagraphBorders(pBdr: XmlElement): ParagraphBorders | undefined {
  return anyFields<ParagraphBorders>({
    top: parseBorderSpec(findChild(pBdr, "top")),
    bottom: parseBorderSpec(findChild(pBdr, "bottom")),
    left: parseBorderSpec(findChild(pBdr, "left")),
    right: parseBorderSpec(findChild(pBdr, "right")),
    between: parseBorderSpec(findChild(pBdr, "between")),
    bar: parseBorderSpec(findChild(pBdr, "bar")),
  });
}

/** The tab stops that have a position and an alignment, in the order of the file. */
export function parseTabStops(tabs: XmlElement | undefined): readonly TabStop[] | undefined {
  const stops = findChildren(tabs, "tab").flatMap((tab) => {
    const position = integerAttribute(tab, "pos");
    const alignment = textValue(tab);
    // Compared with undefined, because 0 and negative positions are valid: a "clear" stop at -20
    // is kept. The empty array makes flatMap skip the stop.
    if (position === undefined || !alignment) return [];
    return definedFields<TabStop>({ position, alignment, leader: textAttribute(tab, "leader") });
  });
  // An empty list becomes undefined, so callers that need a list must supply it, as
  // parseLevelParagraphProps does.
  return stops.length > 0 ? stops : undefined;
}

function parseNumberingReference(numPr: XmlElement): NumberingReference | undefined {
  const numId = findChild(numPr, "numId");
  const ilvl = findChild(numPr, "ilvl");
  // Only a missing pair of elements counts as no reference. A numId of 0 is kept as a number,
  // since it switches the numbering off.
  if (!numId && !ilvl) return undefined;
  const level = integerValue(ilvl); // any in damaged files
  // The level is forced into the range of levels that a list can have: 1000000000 becomes 8 and -3
  // becomes 0. A missing level stays undefined, so that it is not mistaken for level 0.
  return definedFields({
    numId: integerValue(numId),
    ilvl: level === undefined ? undefined : Math.max(0, Math.min(level, LIST_LEVELS - 1)),
  });
}

/** "text", "margin" or "page". */
export const parseFrameAnchor = oneOf("text", "margin", "page");

export function parseFrameProperties(framePr: XmlElement | undefined): FrameProperties | undefined {
  // An anchor outside the three known words is dropped alone: width 100 with hAnchor "column" and
  // vAnchor "page" keeps the width and the vertical anchor.
  return anyFields<FrameProperties>({
    width: integerAttribute(framePr, "w"),
    height: integerAttribute(framePr, "h"),
    hAnchor: parseFrameAnchor(textAttribute(framePr, "hAnchor")),
    vAnchor: parseFrameAnchor(textAttribute(framePr, "vAnchor")),
    x: integerAttribute(framePr, "x"),
    y: integerAttribute(framePr, "y"),
    xAlign: textAttribute(framePr, "xAlign"),
    yAlign: textAttribute(framePr, "yAlign"),
    wrap: textAttribute(framePr, "wrap"),
  });
}

/** `currentFormatting` is what `parseRunProperties` made of the same element. */
export const parseRunPropertyChanges = (
  rPr: XmlElement | undefined,
  theme: Theme | undefined,
  currentFormatting: TextFormatting | undefined,
): readonly RunPropertyChange[] | undefined =>
  parsePropertyChanges(
    rPr,
    "runPropertyChange",
    (previous) => parseRunProperties(previous, theme),
    currentFormatting,
  );

/** `currentFormatting` is what `parseParagraphProperties` made of the same element. */
export const parseParagraphPropertyChanges = (
  pPr: XmlElement | undefined,
  theme: Theme | undefined,
  currentFormatting: ParagraphFormatting | undefined,
): readonly ParagraphPropertyChange[] | undefined =>
  parsePropertyChanges(
    pPr,
    "paragraphPropertyChange",
    (previous) => parseParagraphProperties(previous, theme),
    currentFormatting,
  );
