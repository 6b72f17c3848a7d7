/*
 * Reads list definitions, and the numbered instances that refer to them, into the map that the
 * rest of the model asks for levels. Each abstract definition holds levels, and an instance names
 * a definition and may override some of its levels. Entries without a usable id are dropped one by
 * one, so that damage to one list leaves the others intact. The helpers for levels keep a smaller
 * set of formatting than the parsers for runs and paragraphs do.
 */
import { definedFields } from "../definedFields";
import type { ColorValue, FontFamily, ParagraphFormatting, TextFormatting } from "../formatting";
import {
  type AbstractNumbering,
  type LevelOverride,
  LIST_LEVELS,
  type ListLevel,
  type NumberingInstance,
} from "../numberingDefinitions";
import { createNumberingMap, type NumberingMap } from "../numberingMap";
import { colorOf } from "./parseColorValue";
import { parseStyleIndentation, parseTabStops } from "./parseFormatting";
import {
  halfPointsValue,
  integerAttribute,
  integerValue,
  oneOf,
  onOffValue,
  textValue,
} from "./readProperties";
import { findChild, findChildren, getAttribute, parseXmlDocument, type XmlElement } from "./xml";

/** Reads the numbering part; a missing or damaged one gives a map without any list. */
export function parseNumbering(numberingXml: string | undefined): NumberingMap {
  const root = numberingXml ? parseXmlDocument(numberingXml) : undefined;
  // The empty array in place of undefined makes flatMap leave out an entry that could not be read.
  return createNumberingMap({
    abstractNums: findChildren(root, "abstractNum").flatMap((e) => parseAbstractNumbering(e) ?? []),
    nums: findChildren(root, "num").flatMap((e) => parseNumberingInstance(e) ?? []),
  });
}

const parseMultiLevelType = oneOf("hybridMultilevel", "multilevel", "singleLevel");

export function parseAbstractNumbering(element: XmlElement): AbstractNumbering | undefined {
  const abstractNumId = integerAttribute(element, "abstractNumId");
  // Instances find a definition by this id, so one without it could not be reached.
  if (abstractNumId === undefined) return undefined;
  // Sorting puts the levels in order whatever the file does, but gaps remain: levels 2 and 0
  // become 0 and 2, so a position in the array is not a level number. Levels with the same number
  // keep their file order.
  return definedFields<AbstractNumbering>({
    abstractNumId,
    levels: findChildren(element, "lvl")
      .flatMap((lvl) => parseListLevel(lvl) ?? [])
      .toSorted((a, b) => a.ilvl - b.ilvl),
    multiLevelType: parseMultiLevelType(textValue(findChild(element, "multiLevelType"))),
    name: textValue(findChild(element, "name")),
    numStyleLink: textValue(findChild(element, "numStyleLink")),
    styleLink: textValue(findChild(element, "styleLink")),
  });
}

export function parseNumberingInstance(element: XmlElement): NumberingInstance | undefined {
  const numId = integerAttribute(element, "numId");
  const abstractNumId = integerValue(findChild(element, "abstractNumId"));
  // Both ids are needed, but 0 is a valid number and passes.
  if (numId === undefined || abstractNumId === undefined) return undefined;
  const overrides = findChildren(element, "lvlOverride");
  // No override elements at all give undefined, while elements that are all unusable give an empty
  // array.
  return definedFields<NumberingInstance>({
    numId,
    abstractNumId,
    levelOverrides:
      overrides.length > 0 ? overrides.flatMap((e) => parseLevelOverride(e) ?? []) : undefined,
  });
}

function parseLevelOverride(element: XmlElement): LevelOverride | undefined {
  const ilvl = integerAttribute(element, "ilvl");
  if (ilvl === undefined) return undefined;
  const lvl = findChild(element, "lvl");
  // An override may bring a new start, a whole level or both. The inner level is checked by its
  // own ilvl, so it can be undefined while the start is kept.
  return definedFields<LevelOverride>({
    ilvl,
    startOverride: integerValue(findChild(element, "startOverride")),
    lvl: lvl && parseListLevel(lvl),
  });
}

const parseLevelAlignment = oneOf("left", "center", "right");
const parseSuffix = oneOf("tab", "space", "nothing");

export function parseListLevel(element: XmlElement): ListLevel | undefined {
  const ilvl = integerAttribute(element, "ilvl");
  // Levels outside 0 to LIST_LEVELS - 1 are dropped, not clamped as in a paragraph's reference:
  // moving level 12 to 8 could give two definitions of the same level.
  if (ilvl === undefined || ilvl < 0 || ilvl >= LIST_LEVELS) return undefined;
  const isLgl = findChild(element, "isLgl");
  const legacy = findChild(element, "legacy");
  const pPr = findChild(element, "pPr");
  const rPr = findChild(element, "rPr");
  // The format and the text have fallbacks, "decimal" and an empty string, so a level has both.
  // Switches such as isLgl stay undefined when their element is missing, which differs from false.
  return definedFields<ListLevel>({
    ilvl,
    numFmt: parseNumberFormat(textValue(findChild(element, "numFmt"))),
    lvlText: textValue(findChild(element, "lvlText")) ?? "",
    start: integerValue(findChild(element, "start")),
    lvlJc: parseLevelAlignment(textValue(findChild(element, "lvlJc"))),
    suffix: parseSuffix(textValue(findChild(element, "suff"))),
    isLgl: isLgl && onOffValue(isLgl),
    lvlRestart: integerValue(findChild(element, "lvlRestart")),
    legacy:
      legacy &&
      definedFields({
        legacy: onOffValue(legacy),
        legacySpace: integerAttribute(legacy, "legacySpace"),
        legacyIndent: integerAttribute(legacy, "legacyIndent"),
      }),
    pPr: pPr && parseLevelParagraphProps(pPr),
    rPr: rPr && parseLevelRunProps(rPr),
  });
}

/**
 * Splitting at runs of white space lets the list span several indented lines without empty names
 * getting in. The match is exact, including case.
 */
const NUMBER_FORMATS = new Set(
  `decimal upperRoman lowerRoman upperLetter lowerLetter ordinal cardinalText ordinalText hex
  chicago bullet none decimalZero ganada chosung ideographDigital japaneseCounting aiueo iroha
  decimalFullWidth decimalHalfWidth japaneseLegal japaneseDigitalTenThousand decimalEnclosedCircle
  decimalFullWidth2 aiueoFullWidth irohaFullWidth decimalEnclosedFullstop decimalEnclosedParen
  decimalEnclosedCircleChinese ideographEnclosedCircle ideographTraditional ideographZodiac
  ideographZodiacTraditional taiwaneseCounting ideographLegalTraditional taiwaneseCountingThousand
  taiwaneseDigital chineseCounting chineseLegalSimplified chineseCountingThousand koreanDigital
  koreanCounting koreanLegal koreanDigital2 vietnameseCounting russianLower russianUpper
  numberInDash hebrew1 hebrew2 arabicAlpha arabicAbjad hindiVowels hindiConsonants hindiNumbers
  hindiCounting thaiLetters thaiNumbers thaiCounting`.split(/\s+/),
);

/**
 * A missing, empty or unknown format counts as "decimal": "bullet" stays, while "Bullet" becomes
 * "decimal".
 */
export const parseNumberFormat = (numFmt: string | undefined) =>
  numFmt && NUMBER_FORMATS.has(numFmt) ? numFmt : "decimal";

/** Of a level's paragraph formatting only the indents and the tab stops are kept. */
export function parseLevelParagraphProps(pPr: XmlElement): ParagraphFormatting {
  const ind = findChild(pPr, "ind");
  const tabs = findChild(pPr, "tabs");
  // A tabs element without usable stops gives an empty list, while a missing one gives undefined.
  return definedFields<ParagraphFormatting>({
    ...(ind && parseStyleIndentation(ind)),
    tabs:
      tabs &&
      (parseTabStops(tabs) ?? []).map(({ position, alignment, leader }) =>
        definedFields({
          position,
          alignment: parseTabAlignment(alignment),
          leader: parseTabLeader(leader),
        }),
      ),
  });
}

const parseKnownAlignment = oneOf("left", "center", "right", "decimal", "bar", "clear", "num");
/**
 * A stop needs an alignment, so an unknown word such as "start" becomes "left". An unknown leader
 * has no such fallback and becomes undefined.
 */
export const parseTabAlignment = (text: string) => parseKnownAlignment(text) ?? "left";
export const parseTabLeader = oneOf("none", "dot", "hyphen", "underscore", "heavy", "middleDot");

/**
 * No theme is passed in, so only explicit font names are read and references to theme fonts are
 * ignored. Whatever else the element says is dropped.
 */
export function parseLevelRunProps(rPr: XmlElement): TextFormatting {
  const rFonts = findChild(rPr, "rFonts");
  const bold = findChild(rPr, "b");
  const italic = findChild(rPr, "i");
  // A missing bold or italic element gives undefined, but one with the value "0" gives false, so a
  // level can switch either off.
  return definedFields<TextFormatting>({
    fontFamily:
      rFonts &&
      definedFields<FontFamily>({
        ascii: getAttribute(rFonts, "w", "ascii"),
        hAnsi: getAttribute(rFonts, "w", "hAnsi"),
        eastAsia: getAttribute(rFonts, "w", "eastAsia"),
        cs: getAttribute(rFonts, "w", "cs"),
      }),
    fontSize: halfPointsValue(findChild(rPr, "sz")),
    color: parseLevelColor(findChild(rPr, "color")),
    bold: bold && onOffValue(bold),
    italic: italic && onOffValue(italic),
  });
}

/** An automatic colour, or else the theme's, or else the plain one. */
function parseLevelColor(element: XmlElement | undefined): ColorValue | undefined {
  if (!element) return undefined;
  // The parts of the colour are separated so that only one kind is returned: FF0000 together with
  // accent2 gives the theme colour without the rgb value. A colour element that says nothing gives
  // undefined here, where parseRunProperties would give an empty object.
  const { rgb, auto, ...themeColor } = colorOf(element, "val");
  if (auto) return { auto };
  if (themeColor.themeColor) return themeColor;
  return rgb ? { rgb } : undefined;
}
