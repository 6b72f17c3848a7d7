/*
 * Turns the property elements of a table style into formatting for a table, its rows and its
 * cells. Three readers map child element names to target fields and hand each child to a parser,
 * and the helper functions below read the nested elements such as borders, margins and heights. A
 * helper gives undefined where the style says nothing usable, so that a later merge can keep the
 * value of the style it is based on.
 */
import { anyFields } from "../definedFields";
import type {
  CellMargins,
  TableBorders,
  TableCellFormatting,
  TableFormatting,
  TableLook,
  TableMeasurement,
  TableRowFormatting,
} from "../table";
import { parseBorderSpec } from "./parseBorder";
import { parseShadingProperties } from "./parseShading";
import {
  measuredValue,
  parseHeightRule,
  parseMeasurementType,
  parseTableLayout,
  parseVerticalMerge,
  readLook,
} from "./parseTableProperties";
import {
  evenIfEmpty,
  integerValue,
  oneOf,
  onOffValue,
  propertyReader,
  textAttribute,
  textValue,
  valueBy,
} from "./readProperties";
import { findChild, type XmlElement } from "./xml";

// In a style a flag that is off is stored as false, since it may have to undo one of the style
// below, and what a style does not say clearly is left to that style.

/** The table formatting that a style gives; `parseTableProperties` reads a table's own. */
export const parseStyleTableProperties = propertyReader<TableFormatting>({
  tblW: ["width", evenIfEmpty(parseStyleTableMeasurement)],
  jc: ["justification", valueBy(oneOf("left", "center", "right"))],
  tblCellSpacing: ["cellSpacing", evenIfEmpty(parseStyleTableMeasurement)],
  tblInd: ["indent", evenIfEmpty(parseStyleTableMeasurement)],
  tblBorders: ["borders", evenIfEmpty(parseStyleTableBorders)],
  tblCellMar: ["cellMargins", evenIfEmpty(parseStyleCellMargins)],
  tblLayout: ["layout", parseTableLayout],
  tblStyle: ["styleId", textValue],
  tblLook: ["look", evenIfEmpty(parseStyleTableLook)],
  shd: ["shading", evenIfEmpty(parseShadingProperties)],
  bidiVisual: ["bidi", onOffValue],
});

/**
 * The height entry is a bare function and not a pair with a field name, because one element fills
 * two fields, height and heightRule. Only the three listed sides are accepted, so a justification
 * of "start" is left out.
 */
export const parseStyleTableRowProperties = propertyReader<TableRowFormatting>({
  trHeight: parseStyleRowHeight,
  tblHeader: ["header", onOffValue],
  cantSplit: ["cantSplit", onOffValue],
  jc: ["justification", valueBy(oneOf("left", "center", "right"))],
  hidden: ["hidden", onOffValue],
});

/**
 * A span of 1 and a flag that is off are kept here, since either may have to override a style
 * below.
 */
export const parseStyleTableCellProperties = propertyReader<TableCellFormatting>({
  tcW: ["width", evenIfEmpty(parseStyleTableMeasurement)],
  tcBorders: ["borders", evenIfEmpty(parseStyleTableBorders)],
  tcMar: ["margins", evenIfEmpty(parseStyleCellMargins)],
  shd: ["shading", evenIfEmpty(parseShadingProperties)],
  vAlign: ["verticalAlign", valueBy(oneOf("top", "center", "bottom"))],
  textDirection: ["textDirection", textValue],
  gridSpan: ["gridSpan", integerValue],
  vMerge: ["vMerge", parseVerticalMerge],
  tcFitText: ["fitText", onOffValue],
  noWrap: ["noWrap", onOffValue],
  hideMark: ["hideMark", onOffValue],
});

/**
 * Value and type must both be there: w="9" without a type gives nothing, while w="50%" with type
 * "pct" gives 2500.
 */
function parseStyleTableMeasurement(element: XmlElement | undefined): TableMeasurement | undefined {
  if (!element) return undefined;
  const value = measuredValue(element);
  const type = parseMeasurementType(textAttribute(element, "type"));
  // The value is compared with undefined because 0 is a valid measurement that a plain truth test
  // would lose.
  return value === undefined || !type ? undefined : { value, type };
}

/**
 * Sides are looked up as "left" and "right" only, so a border under "end" is not taken over.
 */
function parseStyleTableBorders(borders: XmlElement): TableBorders | undefined {
  return anyFields<TableBorders>({
    top: parseBorderSpec(findChild(borders, "top")),
    bottom: parseBorderSpec(findChild(borders, "bottom")),
    left: parseBorderSpec(findChild(borders, "left")),
    right: parseBorderSpec(findChild(borders, "right")),
    insideH: parseBorderSpec(findChild(borders, "insideH")),
    insideV: parseBorderSpec(findChild(borders, "insideV")),
  });
}

/**
 * As with borders, a margin under "start" is not read. A side without a clear type is left to the
 * style below.
 */
function parseStyleCellMargins(margins: XmlElement): CellMargins | undefined {
  return anyFields<CellMargins>({
    top: parseStyleTableMeasurement(findChild(margins, "top")),
    bottom: parseStyleTableMeasurement(findChild(margins, "bottom")),
    left: parseStyleTableMeasurement(findChild(margins, "left")),
    right: parseStyleTableMeasurement(findChild(margins, "right")),
  });
}

/** An attribute of its own wins over the bit of "val". */
function parseStyleTableLook(tblLook: XmlElement): TableLook | undefined {
  // The value is hexadecimal, and where it is missing this is NaN, which leaves undecided each
  // part that has no attribute.
  const bits = Number.parseInt(textValue(tblLook) ?? "", 16);
  return readLook((name, bit) => {
    // The text "0" is truthy, so it decides as well: with val="0420" and firstRow="0" the first
    // row is off although its bit is set. Only "1" counts as on.
    const attribute = textAttribute(tblLook, name);
    if (attribute) return attribute === "1";
    return Number.isNaN(bits) ? undefined : (bits & bit) > 0;
  });
}

/**
 * A rule without a height is kept alone and no height of 0 is made up, so the height can still
 * come from the style below.
 */
function parseStyleRowHeight(trHeight: XmlElement): TableRowFormatting | undefined {
  const value = integerValue(trHeight);
  return anyFields<TableRowFormatting>({
    height: value === undefined ? undefined : { value, type: "dxa" },
    heightRule: parseHeightRule(textAttribute(trHeight, "hRule")),
  });
}
