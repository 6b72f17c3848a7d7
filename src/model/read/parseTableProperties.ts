/*
 * Turns the property elements of tables, rows and cells into plain formatting records. Three
 * lookup tables handed to `propertyReader` map the local name of a child element to a field and
 * the function that fills it. A reader that finds nothing answers undefined, which leaves its
 * field out, and the whole record is undefined when no child gave anything. The tables can name
 * readers that are defined further down because those are hoisted function declarations; the
 * constants these rely on are first touched when an element is read.
 */
import { anyFields, definedFields } from "../definedFields";
import type {
  CellMargins,
  ConditionalFormatStyle,
  FloatingTableProperties,
  TableBorders,
  TableCellFormatting,
  TableFormatting,
  TableLook,
  TableMeasurement,
  TableRowFormatting,
} from "../table";
import { parseTableBorderSpec } from "./parseBorder";
import { parseFrameAnchor } from "./parseFormatting";
import { parseShading } from "./parseShading";
import {
  integerAttribute,
  integerValue,
  oneOf,
  onOffAttribute,
  onValue,
  propertyReader,
  textAttribute,
  textValue,
  valueBy,
} from "./readProperties";
import { findChild, type XmlElement } from "./xml";

/** The formatting of a table in the document's text; `parseStyleTableProperties` reads a style's. */
export const parseTableProperties = propertyReader<TableFormatting>({
  tblW: ["width", parseTableMeasurement],
  jc: ["justification", valueBy(parseTableJustification)],
  tblCellSpacing: ["cellSpacing", parseTableMeasurement],
  tblInd: ["indent", parseTableMeasurement],
  tblBorders: ["borders", parseTableBorders],
  tblCellMar: ["cellMargins", parseCellMargins],
  tblLayout: ["layout", parseTableLayout],
  tblStyle: ["styleId", textValue],
  tblLook: ["look", parseTableLook],
  shd: ["shading", parseShading],
  tblOverlap: ["overlap", valueBy(oneOf("never", "overlap"))],
  tblpPr: ["floating", parseFloatingTableProperties],
  bidiVisual: ["bidi", onValue],
});

/**
 * `trHeight` names no field because its reader fills two, `height` and `heightRule`, which
 * `propertyReader` merges into the row's record.
 */
export const parseTableRowProperties = propertyReader<TableRowFormatting>({
  trHeight: parseRowHeight,
  tblHeader: ["header", onValue],
  cantSplit: ["cantSplit", onValue],
  gridBefore: ["gridBefore", parseColumnCount],
  jc: ["justification", valueBy(oneOf("left", "center", "right"))],
  hidden: ["hidden", onValue],
  cnfStyle: ["conditionalFormat", parseConditionalFormatStyle],
});

/**
 * A cell without a `vMerge` element gets no such field, while an empty `vMerge` reads as
 * "continue", so the two cases stay distinct.
 */
export const parseTableCellProperties = propertyReader<TableCellFormatting>({
  tcW: ["width", parseTableMeasurement],
  tcBorders: ["borders", parseTableBorders],
  tcMar: ["margins", parseCellMargins],
  shd: ["shading", parseShading],
  vAlign: ["verticalAlign", valueBy(oneOf("top", "center", "bottom"))],
  textDirection: ["textDirection", textValue],
  gridSpan: ["gridSpan", parseGridSpan],
  vMerge: ["vMerge", parseVerticalMerge],
  tcFitText: ["fitText", onValue],
  noWrap: ["noWrap", onValue],
  hideMark: ["hideMark", onValue],
  cnfStyle: ["conditionalFormat", parseConditionalFormatStyle],
});

/** "auto", "dxa", "nil" or "pct". */
export const parseMeasurementType = oneOf("auto", "dxa", "nil", "pct");

/**
 * Answers a record even for an empty element, 0 with type "dxa", so the field it fills is set
 * whenever the element is there. An unknown type also becomes "dxa".
 */
export function parseTableMeasurement(element: XmlElement): TableMeasurement {
  return {
    value: measuredValue(element) ?? 0,
    type: parseMeasurementType(textAttribute(element, "type")) ?? "dxa",
  };
}

/** Some programs write a percentage as such, "50%", instead of in fiftieths of a percent. */
export function measuredValue(element: XmlElement): number | undefined {
  // The group holds the digits without the sign, "33.3" for "33.3%". Negative percentages do not
  // match and are left to `integerAttribute`.
  const percentage = /^(\d+(\.\d+)?)%$/.exec(textAttribute(element, "w") ?? "")?.[1];
  // `percentage` is still text here, so "0" is truthy and "0%" gives 0. "50%" gives 50 * 50 = 2500
  // and "33.3%" gives 1665, but only if the type is "pct"; otherwise the number would be stored
  // under another unit.
  return percentage && textAttribute(element, "type") === "pct"
    ? Math.round(Number(percentage) * 50)
    : integerAttribute(element, "w");
}

function parseTableJustification(text: string | undefined): TableFormatting["justification"] {
  // "start" and "end" become fixed sides here, without regard to the table's own direction in
  // `bidiVisual`.
  switch (text) {
    case "left":
    case "start":
      return "left";
    case "center":
      return "center";
    case "right":
    case "end":
      return "right";
    default:
      return undefined;
  }
}

const parseLayoutType = oneOf("fixed", "autofit");

export function parseTableLayout(tblLayout: XmlElement): TableFormatting["layout"] {
  return parseLayoutType(textAttribute(tblLayout, "type"));
}

export function parseTableBorders(borders: XmlElement): TableBorders | undefined {
  // Takes the names in order of preference. If both `left` and `start` are present, `left` wins,
  // even when its border spec yields nothing.
  const border = (...names: string[]) => {
    const element = firstChild(borders, names);
    return element && parseTableBorderSpec(element);
  };
  return anyFields<TableBorders>({
    top: border("top"),
    bottom: border("bottom"),
    left: border("left", "start"),
    right: border("right", "end"),
    insideH: border("insideH"),
    insideV: border("insideV"),
  });
}

export function parseCellMargins(margins: XmlElement): CellMargins | undefined {
  // A margin element that is present but empty becomes 0 "dxa", whereas a missing one stays
  // undefined, so an explicit zero can be told from no statement.
  const margin = (...names: string[]) => {
    const element = firstChild(margins, names);
    return element && parseTableMeasurement(element);
  };
  return anyFields<CellMargins>({
    top: margin("top"),
    bottom: margin("bottom"),
    left: margin("left", "start"),
    right: margin("right", "end"),
  });
}

/** The child of the first of `names` that there is. */
function firstChild(parent: XmlElement, names: readonly string[]): XmlElement | undefined {
  // The order of `names` decides, not the order in the document: a `start` that precedes `left` in
  // the XML is still passed over.
  for (const name of names) {
    const child = findChild(parent, name);
    if (child) return child;
  }
  return undefined;
}

/** The flags stand in attributes of their own, in the bits of "val", or in both. */
export function parseTableLook(tblLook: XmlElement): TableLook | undefined {
  // Without a "val" this is NaN, and `NaN & bit` is 0, so the attributes alone decide. "04A0" is
  // 0x0400 + 0x0080 + 0x0020 and sets `noVBand`, `firstColumn` and `firstRow`.
  const bits = Number.parseInt(textValue(tblLook) ?? "", 16);
  // Either source can switch a flag on, and neither can switch it off: an attribute of "0" still
  // yields to a set bit. The last step turns false into undefined, so a flag is true or absent.
  return readLook((name, bit) => onOffAttribute(tblLook, name) || (bits & bit) > 0 || undefined);
}

/**
 * Keeps the pairing of names and bits in one place; `flag` says where the answer comes from, so
 * flags held in another form can be read with the same table.
 */
export const readLook = (flag: (name: keyof TableLook, bit: number) => boolean | undefined) =>
  anyFields<TableLook>({
    firstRow: flag("firstRow", 0x0020),
    lastRow: flag("lastRow", 0x0040),
    firstColumn: flag("firstColumn", 0x0080),
    lastColumn: flag("lastColumn", 0x0100),
    noHBand: flag("noHBand", 0x0200),
    noVBand: flag("noVBand", 0x0400),
  });

export function parseFloatingTableProperties(
  tblpPr: XmlElement,
): FloatingTableProperties | undefined {
  // Positions and distances are in twips, also when written with a unit: "12pt" gives 240. The two
  // `Spec` attributes are passed on as text without a check against known values.
  return anyFields<FloatingTableProperties>({
    horzAnchor: parseFrameAnchor(textAttribute(tblpPr, "horzAnchor")),
    vertAnchor: parseFrameAnchor(textAttribute(tblpPr, "vertAnchor")),
    tblpX: integerAttribute(tblpPr, "tblpX"),
    tblpY: integerAttribute(tblpPr, "tblpY"),
    tblpXSpec: textAttribute(tblpPr, "tblpXSpec"),
    tblpYSpec: textAttribute(tblpPr, "tblpYSpec"),
    topFromText: integerAttribute(tblpPr, "topFromText"),
    bottomFromText: integerAttribute(tblpPr, "bottomFromText"),
    leftFromText: integerAttribute(tblpPr, "leftFromText"),
    rightFromText: integerAttribute(tblpPr, "rightFromText"),
  });
}

/** The flags stand in attributes of their own, in the twelve digits of "val", or in both. */
export function parseConditionalFormatStyle(
  cnfStyle: XmlElement,
): ConditionalFormatStyle | undefined {
  const value = textValue(cnfStyle);
  // A digit means something only by its position, so a value of any other length is ignored as a
  // whole. Indexing the empty text then gives undefined for each flag, which leaves the attributes
  // to decide.
  const digits = value?.length === 12 ? value : "";
  const flag = (name: string, index: number) =>
    onOffAttribute(cnfStyle, name) || digits[index] === "1" || undefined;
  // The attributes name corners by row and column, the record by compass point: "000000001000" has
  // its 1 at index 8 and sets `nwCell` alone.
  return anyFields<ConditionalFormatStyle>({
    firstRow: flag("firstRow", 0),
    lastRow: flag("lastRow", 1),
    firstColumn: flag("firstColumn", 2),
    lastColumn: flag("lastColumn", 3),
    oddVBand: flag("oddVBand", 4),
    evenVBand: flag("evenVBand", 5),
    oddHBand: flag("oddHBand", 6),
    evenHBand: flag("evenHBand", 7),
    nwCell: flag("firstRowFirstColumn", 8),
    neCell: flag("firstRowLastColumn", 9),
    swCell: flag("lastRowFirstColumn", 10),
    seCell: flag("lastRowLastColumn", 11),
  });
}

export const parseHeightRule = oneOf("auto", "atLeast", "exact");

function parseRowHeight(trHeight: XmlElement): TableRowFormatting {
  // The height is set even when "val" is missing, as 0; an unknown rule is undefined rather than
  // "auto".
  return definedFields<TableRowFormatting>({
    height: { value: integerValue(trHeight) ?? 0, type: "dxa" },
    heightRule: parseHeightRule(textAttribute(trHeight, "hRule")),
  });
}

function parseGridSpan(gridSpan: XmlElement): number | undefined {
  // A span of 1 is what a cell has anyway, so it counts as no span. A span of 5000 comes back from
  // `parseColumnCount` as 63.
  const span = parseColumnCount(gridSpan);
  return span !== undefined && span > 1 ? span : undefined;
}

/** As many as a table can have; damaged files ask for millions. */
const MOST_COLUMNS = 63;

function parseColumnCount(element: XmlElement): number | undefined {
  const count = integerValue(element);
  // Zero and negative counts are treated as missing instead of being raised to 1. For `gridBefore`
  // a count of 1 is kept, unlike in `parseGridSpan`.
  return count !== undefined && count > 0 ? Math.min(count, MOST_COLUMNS) : undefined;
}

/** Everything but a restart continues the merge above, a missing value too. */
export function parseVerticalMerge(vMerge: XmlElement): TableCellFormatting["vMerge"] {
  return textValue(vMerge) === "restart" ? "restart" : "continue";
}
