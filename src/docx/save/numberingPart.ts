/*
 * Writes list definitions as WordprocessingML, either as a whole new part or as additions to an
 * existing one. Both ways share the same serializers, which go from a definition to its levels and
 * from a list to its overrides. Additions are spliced into the text of the part, so that all it
 * held before stays as it was written.
 */
import type {
  AbstractNumbering,
  LevelOverride,
  ListLevel,
  NumberingDefinitions,
  NumberingInstance,
} from "../../model/numberingDefinitions";
import { getChildElements, parseNumericAttribute } from "../../model/read/xml";
import { buildNamespaceDeclarations, NAMESPACES } from "../write/namespaces";
import { readElement } from "../write/readElement";
import { XML_DECLARATION } from "../write/serializeDocument";
import { serializeParagraphFormatting } from "../write/serializeParagraphFormatting";
import { addPlainColors, serializeTextFormatting } from "../write/serializeTextFormatting";
import { attributes, element, elementOfFlag, elementOfValue } from "../write/xmlText";

/** The part that defines the lists of a document. */
export const serializeNumberingPart = ({ abstractNums, nums }: NumberingDefinitions): string =>
  `${XML_DECLARATION}\n<w:numbering ${buildNamespaceDeclarations({ w: NAMESPACES.w })}>${[
    ...abstractNums.map(serializeAbstractNumbering),
    ...nums.map(serializeInstance),
  ].join("")}</w:numbering>`;

/** Adds to a numbering part the lists that it lacks. */
export function addNumbering(part: string, { abstractNums, nums }: NumberingDefinitions): string {
  const root = readElement(part);
  const children = getChildElements(root);
  // Children with another name put `undefined` into the set, which matches no id.
  const idsOf = (name: string, attribute: string) =>
    new Set(
      children.map((child) =>
        child.localName === name ? parseNumericAttribute(child, "w", attribute) : undefined,
      ),
    );
  const knownAbstracts = idsOf("abstractNum", "abstractNumId");
  const knownNums = idsOf("num", "numId");
  // Only ids are compared. Where the part has the id already, its own definition stays, even if
  // the given one says something else.
  const newAbstracts = abstractNums.filter(
    ({ abstractNumId }) => !knownAbstracts.has(abstractNumId),
  );
  const newNums = nums.filter(({ numId }) => !knownNums.has(numId));
  // The format wants all definitions before all lists.
  const startOf = (names: readonly string[]) =>
    children.find((child) => names.includes(child.localName))?.start ?? root.contentEnd;
  // New definitions go in front of the first list, new lists behind the last one but before
  // `numIdMacAtCleanup`, which must close the part. Without lists both places are the same: the
  // slice between them is empty, and the definitions still come first.
  const lists = startOf(["num", "numIdMacAtCleanup"]);
  const end = startOf(["numIdMacAtCleanup"]);
  return [
    part.slice(0, lists),
    ...newAbstracts.map(serializeAbstractNumbering),
    part.slice(lists, end),
    ...newNums.map(serializeInstance),
    part.slice(end),
  ].join("");
}

/**
 * The schema fixes the order of these children, and a strict reader may refuse another one. The
 * levels come last.
 */
const serializeAbstractNumbering = (abstract: AbstractNumbering): string =>
  element(
    "w:abstractNum",
    { "w:abstractNumId": abstract.abstractNumId },
    [
      elementOfValue("w:multiLevelType", abstract.multiLevelType),
      elementOfValue("w:name", abstract.name),
      elementOfValue("w:styleLink", abstract.styleLink),
      elementOfValue("w:numStyleLink", abstract.numStyleLink),
      ...abstract.levels.map(serializeLevel),
    ].join(""),
  );

/**
 * Here too the order is that of the schema, with the formatting of the paragraph before that of
 * the marker's text. It serves definitions and overrides alike.
 */
const serializeLevel = (level: ListLevel): string =>
  element(
    "w:lvl",
    { "w:ilvl": level.ilvl },
    [
      elementOfValue("w:start", level.start),
      elementOfValue("w:numFmt", level.numFmt),
      elementOfValue("w:lvlRestart", level.lvlRestart),
      elementOfFlag("w:isLgl", level.isLgl),
      elementOfValue("w:suff", level.suffix),
      // Says something even when it is empty: the level shows no marker.
      `<w:lvlText${attributes({ "w:val": level.lvlText }) || ' w:val=""'}/>`,
      elementOfValue("w:lvlJc", level.lvlJc),
      serializeParagraphFormatting(level.pPr),
      addPlainColors(serializeTextFormatting(level.rPr)),
    ].join(""),
  );

/**
 * The reference to the definition has to come before the overrides. A list without overrides
 * consists of that reference alone.
 */
const serializeInstance = ({ numId, abstractNumId, levelOverrides = [] }: NumberingInstance) =>
  element(
    "w:num",
    { "w:numId": numId },
    elementOfValue("w:abstractNumId", abstractNumId) +
      levelOverrides.map(serializeOverride).join(""),
  );

/**
 * An override may change the first number, the whole level or both. The number is written first,
 * and a level is given in full, not as a difference from the definition.
 */
const serializeOverride = ({ ilvl, startOverride, lvl }: LevelOverride): string =>
  element(
    "w:lvlOverride",
    { "w:ilvl": ilvl },
    elementOfValue("w:startOverride", startOverride) + (lvl ? serializeLevel(lvl) : ""),
  );
