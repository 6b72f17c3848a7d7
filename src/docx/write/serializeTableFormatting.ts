/*
 * Writes the properties of tables, rows and cells as `w:tblPr`, `w:trPr` and `w:tcPr`. Each of the
 * three writers lists its children in a fixed order, and a child with nothing to say is empty
 * text; when all of them are, the element itself is left out and the caller gets empty text.
 * Tracked property changes come last and run the old formatting through the same writer again.
 */
import type {
  CellMargins,
  ConditionalFormatStyle,
  FloatingTableProperties,
  Table,
  TableBorders,
  TableCell,
  TableLook,
  TableRow,
} from "../../model/table";
import { serializeSide } from "./serializeParagraphFormatting";
import { serializeShading } from "./serializeTextFormatting";
import { serializePropertyChange, serializeTrackedChangeAttributes } from "./trackedChangeText";
import {
  element,
  elementOfAttributes,
  elementOfChildren,
  elementOfValue,
  serializeMeasurement,
} from "./xmlText";

/** Tables, rows and cells say only what is on: their styles switch nothing on. */
const elementIf = (name: string, flag: boolean | undefined) => (flag ? `<${name}/>` : "");

/**
 * `formatting` may be lacking while there are changes: each read goes through `?.`, so the element
 * then holds the changes alone.
 */
export const serializeTableFormatting = (
  formatting: Table["formatting"],
  propertyChanges: Table["propertyChanges"] = [],
): string =>
  elementOfChildren("w:tblPr", [
    elementOfValue("w:tblStyle", formatting?.styleId),
    serializeFloatingTableProperties(formatting?.floating),
    elementIf("w:bidiVisual", formatting?.bidi),
    serializeMeasurement(formatting?.width, "tblW"),
    elementOfValue("w:jc", formatting?.justification),
    serializeMeasurement(formatting?.cellSpacing, "tblCellSpacing"),
    serializeMeasurement(formatting?.indent, "tblInd"),
    serializeTableBorders(formatting?.borders, "tblBorders"),
    serializeCellMargins(formatting?.cellMargins, "tblCellMar"),
    elementOfAttributes("w:tblLayout", { "w:type": formatting?.layout }),
    serializeShading(formatting?.shading),
    serializeTableLook(formatting?.look),
    elementOfValue("w:tblOverlap", formatting?.overlap),
    ...propertyChanges.map(serializeTablePropertyChange),
  ]);

/**
 * A height rule counts only beside a height: `{ heightRule: "exact" }` alone gives empty text,
 * while a height of 0 is written, since the test is on the measurement and not on its value. A row
 * that was inserted and deleted later gets both marks, `w:ins` from `structuralChange` and then
 * `w:del` from `laterDeletion`.
 */
export const serializeTableRowFormatting = (
  formatting: TableRow["formatting"],
  propertyChanges: TableRow["propertyChanges"] = [],
  structuralChange?: TableRow["structuralChange"],
  laterDeletion?: TableRow["laterDeletion"],
): string =>
  elementOfChildren("w:trPr", [
    serializeConditionalFormatStyle(formatting?.conditionalFormat),
    elementOfValue("w:gridBefore", formatting?.gridBefore),
    elementIf("w:cantSplit", formatting?.cantSplit),
    elementIf("w:tblHeader", formatting?.header),
    elementOfAttributes("w:trHeight", {
      "w:val": formatting?.height?.value,
      "w:hRule": formatting?.height && formatting.heightRule,
    }),
    elementOfValue("w:jc", formatting?.justification),
    elementIf("w:hidden", formatting?.hidden),
    serializeStructuralChange(structuralChange),
    serializeStructuralChange(laterDeletion && { type: "tableRowDeletion", info: laterDeletion }),
    ...propertyChanges.map(serializeTableRowPropertyChange),
  ]);

/**
 * The schema gives the children of `w:tcPr` a fixed sequence, so a new one has to go in at its
 * place. A span is written from 2 on, as a cell without `w:gridSpan` covers one column anyway. A
 * merge that goes on is a bare `<w:vMerge/>`, which the format reads as "continue"; only "restart"
 * needs its value.
 */
export const serializeTableCellFormatting = (
  formatting: TableCell["formatting"],
  propertyChanges: TableCell["propertyChanges"] = [],
  structuralChange?: TableCell["structuralChange"],
): string =>
  elementOfChildren("w:tcPr", [
    serializeConditionalFormatStyle(formatting?.conditionalFormat),
    serializeMeasurement(formatting?.width, "tcW"),
    elementOfValue("w:gridSpan", (formatting?.gridSpan ?? 1) > 1 ? formatting?.gridSpan : null),
    formatting?.vMerge
      ? element("w:vMerge", { "w:val": formatting.vMerge === "restart" ? "restart" : null })
      : "",
    serializeTableBorders(formatting?.borders, "tcBorders"),
    serializeShading(formatting?.shading),
    elementIf("w:noWrap", formatting?.noWrap),
    serializeCellMargins(formatting?.margins, "tcMar"),
    elementOfValue("w:textDirection", formatting?.textDirection),
    elementIf("w:tcFitText", formatting?.fitText),
    elementOfValue("w:vAlign", formatting?.verticalAlign),
    elementIf("w:hideMark", formatting?.hideMark),
    serializeStructuralChange(structuralChange),
    ...propertyChanges.map(serializeTableCellPropertyChange),
  ]);

/**
 * From the `type` of a structural change to the name of its element, without the prefix that
 * serializeStructuralChange puts before it.
 */
const CHANGE_ELEMENTS = {
  tableRowInsertion: "ins",
  tableRowDeletion: "del",
  tableCellInsertion: "cellIns",
  tableCellDeletion: "cellDel",
  tableCellMerge: "cellMerge",
};

/**
 * The attributes come without a leading blank, so the one after the name belongs here. They are
 * never empty: a bad id becomes 0 and a lacking author "Unknown". The `rsid` is not passed on and
 * so not written.
 */
const serializeStructuralChange = (
  change: TableRow["structuralChange"] | TableCell["structuralChange"],
) =>
  change
    ? `<w:${CHANGE_ELEMENTS[change.type]} ${serializeTrackedChangeAttributes(change.info)}/>`
    : "";

/**
 * The type of one entry in an owner's list of changes. The list is optional, and `undefined` has
 * to be taken off before it can be indexed.
 */
type ChangeOf<Owner extends Readonly<{ propertyChanges?: readonly unknown[] }>> = NonNullable<
  Owner["propertyChanges"]
>[number];

/**
 * The old formatting is written without a list of changes, so the default empty one ends the
 * recursion after one step. Should it come out as empty text, serializePropertyChange puts an
 * empty `<w:tblPr/>` inside; the row and the cell below work alike.
 */
export const serializeTablePropertyChange = (change: ChangeOf<Table>): string =>
  serializePropertyChange("tblPr", change, serializeTableFormatting(change.previousFormatting));

export const serializeTableRowPropertyChange = (change: ChangeOf<TableRow>): string =>
  serializePropertyChange("trPr", change, serializeTableRowFormatting(change.previousFormatting));

export const serializeTableCellPropertyChange = (change: ChangeOf<TableCell>): string =>
  serializePropertyChange("tcPr", change, serializeTableCellFormatting(change.previousFormatting));

/** They name the lines that are lacking too: the style of the table may give them. */
export const serializeTableBorders = (
  borders: TableBorders | undefined,
  name: "tblBorders" | "tcBorders",
): string =>
  elementOfChildren(`w:${name}`, [
    serializeSide(borders?.top, "top"),
    serializeSide(borders?.left, "left"),
    serializeSide(borders?.bottom, "bottom"),
    serializeSide(borders?.right, "right"),
    serializeSide(borders?.insideH, "insideH"),
    serializeSide(borders?.insideV, "insideV"),
  ]);

/**
 * A side that is lacking is skipped, but one with the value 0 is written, as it is the measurement
 * that is tested.
 */
export const serializeCellMargins = (
  margins: CellMargins | undefined,
  name: "tblCellMar" | "tcMar",
): string =>
  elementOfChildren(`w:${name}`, [
    serializeMeasurement(margins?.top, "top"),
    serializeMeasurement(margins?.left, "left"),
    serializeMeasurement(margins?.bottom, "bottom"),
    serializeMeasurement(margins?.right, "right"),
  ]);

/**
 * A flag that is off reads the same as one that is lacking, so a look with no flag on gives no
 * `w:tblLook` at all.
 */
const attributeIf = (flag: boolean | undefined) => (flag ? "1" : undefined);

export const serializeTableLook = (look: TableLook | undefined): string =>
  elementOfAttributes("w:tblLook", {
    "w:firstRow": attributeIf(look?.firstRow),
    "w:lastRow": attributeIf(look?.lastRow),
    "w:firstColumn": attributeIf(look?.firstColumn),
    "w:lastColumn": attributeIf(look?.lastColumn),
    "w:noHBand": attributeIf(look?.noHBand),
    "w:noVBand": attributeIf(look?.noVBand),
  });

/**
 * An offset of 0 is kept: `{ tblpX: 0 }` gives `<w:tblpPr w:tblpX="0"/>`. Only lacking and empty
 * values drop out.
 */
export const serializeFloatingTableProperties = (
  floating: FloatingTableProperties | undefined,
): string =>
  elementOfAttributes("w:tblpPr", {
    "w:horzAnchor": floating?.horzAnchor,
    "w:vertAnchor": floating?.vertAnchor,
    "w:tblpX": floating?.tblpX,
    "w:tblpXSpec": floating?.tblpXSpec,
    "w:tblpY": floating?.tblpY,
    "w:tblpYSpec": floating?.tblpYSpec,
    "w:topFromText": floating?.topFromText,
    "w:bottomFromText": floating?.bottomFromText,
    "w:leftFromText": floating?.leftFromText,
    "w:rightFromText": floating?.rightFromText,
  });

/** Twelve digits, one for each part of the table's style. */
export function serializeConditionalFormatStyle(style: ConditionalFormatStyle = {}): string {
  // The place of a digit is its meaning, so this order must stay. With `firstRow` and `oddHBand`
  // on, the first and the seventh are set: "100000100000".
  const digits = [
    style.firstRow,
    style.lastRow,
    style.firstColumn,
    style.lastColumn,
    style.oddVBand,
    style.evenVBand,
    style.oddHBand,
    style.evenHBand,
    style.nwCell,
    style.neCell,
    style.swCell,
    style.seCell,
  ].map((flag) => (flag ? "1" : "0"));
  // Twelve zeros would say nothing, so without a "1" among them the element is left out. The same
  // goes for a lacking style, which the default turns into an empty one.
  return elementOfValue("w:cnfStyle", digits.includes("1") ? digits.join("") : undefined);
}
