/*
 * Turns the attributes of table, row and cell nodes back into the formatting records of the model,
 * the way back from tableToNode.ts. Each converter first builds a formatting from the attributes
 * alone and then brings it together with the stored `_originalFormatting`. With `loaded`, the
 * stored record, the look at first and the look now all go to followChanges; without it, the
 * fields that the node shows are laid over the stored record. The inference of table borders
 * stands apart and reads finished model rows.
 */
import { anyFields, definedFields } from "../../../model/definedFields";
import type { BorderSpec, ShadingProperties } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import type {
  CellMargins,
  TableBorders,
  TableCellFormatting,
  TableFormatting,
  TableMeasurement,
  TableRow,
  TableRowFormatting,
} from "../../../model/table";
import type {
  SideMargins,
  TableAttrs,
  TableCellAttrs,
  TableRowAttrs,
} from "../../schema/base/nodeAttrs";
import { setFields } from "../../schema/base/setFields";
import { followChanges } from "./followChanges";
import { PERCENT_UNITS } from "./tableToNode";

// Of a table, row or cell that was read, `loaded` holds the attributes that it was shown with at
// first: only what the author changed since follows the node.

export function tableAttrsToFormatting(
  attrs: TableAttrs,
  loaded?: TableAttrs,
): TableFormatting | undefined {
  const stored = attrs._originalFormatting ?? undefined;
  const formatting = formattingOfTable(attrs);
  if (loaded) return followChanges(stored, formattingOfTable(loaded), formatting);
  if (!stored) return anyFields(formatting);
  // The node holds null where the stored record has no width, hence the comparison with null. An
  // untouched width keeps its stored record instead of passing through `measurement`, which turns
  // a type it does not know into "dxa".
  const keepsWidth =
    attrs.width === (stored.width?.value ?? null) &&
    attrs.widthType === (stored.width?.type ?? null);
  // Fields named after the spread win even when they are undefined, so a justification taken off
  // the node does not come back from the stored record. Only width and margins can fall back to
  // it.
  return definedFields<TableFormatting>({
    ...stored,
    styleId: formatting.styleId,
    justification: formatting.justification,
    floating: formatting.floating,
    look: formatting.look,
    width: keepsWidth ? stored.width : formatting.width,
    cellMargins: formatting.cellMargins ?? stored.cellMargins,
  });
}

const formattingOfTable = (attrs: TableAttrs): TableFormatting =>
  definedFields<TableFormatting>({
    styleId: attrs.styleId || undefined,
    width: measurement(attrs.width, attrs.widthType),
    justification: attrs.justification || undefined,
    floating: attrs.floating ?? undefined,
    cellMargins: marginMeasurements(attrs.cellMargins),
    look: attrs.look ?? undefined,
  });

export function tableRowAttrsToFormatting(
  attrs: TableRowAttrs,
  loaded?: TableRowAttrs,
): TableRowFormatting | undefined {
  const stored = attrs._originalFormatting ?? undefined;
  const formatting = formattingOfRow(attrs);
  if (loaded) return anyFields(followChanges(stored, formattingOfRow(loaded), formatting) ?? {});
  // A height rule alone is not enough here: without a height or a header mark the row has no
  // formatting.
  if (!stored) return formatting.height || formatting.header ? formatting : undefined;
  // Only the values are compared, and 0 counts as no height on both sides. A stored height of 0
  // with null on the node is therefore kept, along with its type.
  const keepsHeight = (attrs.height || undefined) === (stored.height?.value || undefined);
  return definedFields<TableRowFormatting>({
    ...stored,
    height: keepsHeight ? stored.height : formatting.height,
    heightRule: formatting.heightRule,
    header: formatting.header,
  });
}

const formattingOfRow = (attrs: TableRowAttrs): TableRowFormatting =>
  definedFields<TableRowFormatting>({
    height: attrs.height ? measurement(attrs.height, "dxa") : undefined,
    heightRule: attrs.heightRule || undefined,
    header: attrs.isHeader || undefined,
  });

/** In a table that got another style, `isRestyled`, a cell says itself what it took over before. */
export function tableCellAttrsToFormatting(
  attrs: TableCellAttrs,
  loaded?: TableCellAttrs,
  isRestyled = false,
): TableCellFormatting | undefined {
  const stored = attrs._originalFormatting ?? undefined;
  const shown = formattingOfCell(attrs);
  const formatting = isRestyled ? withFullLook(shown) : shown;
  if (loaded) {
    const shownBefore = formattingOfCell(loaded);
    // After a change of style only the cell's own borders and fill count as there before. A fill
    // "h1" that came from the old style is missing from `before` but present in `formatting`, so
    // it counts as a change that the cell has to record.
    const ownLook = { borders: stored?.borders, shading: stored?.shading && shownBefore.shading };
    const before = isRestyled ? { ...shownBefore, ...ownLook } : shownBefore;
    // A fill that is not the cell's own comes from the table's style.
    const off = { borders: NO_BORDERS, ...(!stored?.shading && { shading: NO_FILL }) };
    const updated = followChanges(stored, before, formatting, off);
    // Getting the very same object back ends the work here, also when both are undefined, so an
    // unchanged cell keeps its stored record by identity.
    if (updated === stored) return stored;
    const { borders, margins } = formatting;
    // Equal borders leave the stored ones alone. Otherwise NO_BORDERS lies beneath the new ones,
    // so that a side that was removed is compared as "none" and not as missing.
    const isSame = formattingEquals(before.borders, borders);
    return anyFields<TableCellFormatting>({
      ...updated,
      // Each side for itself: those that the table gives shall go on following the table.
      borders: isSame
        ? stored?.borders
        : followChanges(stored?.borders, before.borders ?? {}, { ...NO_BORDERS, ...borders }),
      margins: followChanges(stored?.margins, before.margins ?? {}, margins ?? {}),
    });
  }
  if (!stored) return anyFields(formatting);
  // Shading, alignment and merging follow the node even when it has none, while width, borders and
  // margins fall back to the stored ones.
  return definedFields<TableCellFormatting>({
    ...stored,
    gridSpan: formatting.gridSpan,
    vMerge: formatting.vMerge,
    width: formatting.width ?? stored.width,
    verticalAlign: formatting.verticalAlign,
    textDirection: formatting.textDirection,
    shading: formatting.shading,
    borders: formatting.borders ?? stored.borders,
    margins: formatting.margins ?? stored.margins,
  });
}

const NO_BORDER: BorderSpec = { style: "none" };

/** A side that a cell does not name would have the border of the table. */
const NO_BORDERS: TableBorders = {
  top: NO_BORDER,
  bottom: NO_BORDER,
  left: NO_BORDER,
  right: NO_BORDER,
};

/**
 * It has no rgb value but is still a shading, so convertModelTableCell takes it before the fill of
 * the table style and the cell shows no colour.
 */
const NO_FILL: ShadingProperties = { pattern: "clear", fill: { auto: true } };

/**
 * A cell with only a bottom border comes out with that border and "none" on the other three sides;
 * a cell without a fill gets NO_FILL.
 */
const withFullLook = (formatting: TableCellFormatting): TableCellFormatting => ({
  ...formatting,
  borders: { ...NO_BORDERS, ...formatting.borders },
  shading: formatting.shading ?? NO_FILL,
});

/**
 * Spans of 1 are left out, being what a missing value means. A taller cell is only marked as the
 * start of a merge, since its height is not part of this record.
 */
const formattingOfCell = (attrs: TableCellAttrs): TableCellFormatting =>
  definedFields<TableCellFormatting>({
    gridSpan: attrs.colspan > 1 ? attrs.colspan : undefined,
    vMerge: attrs.rowspan > 1 ? "restart" : undefined,
    width: cellWidth(attrs),
    verticalAlign: attrs.verticalAlign || undefined,
    textDirection: attrs.textDirection || undefined,
    shading: attrs.backgroundColor ? { fill: { rgb: attrs.backgroundColor } } : undefined,
    borders: attrs.borders ?? undefined,
    margins: marginMeasurements(attrs.margins),
    noWrap: attrs.noWrap || undefined,
  });

function cellWidth({ width, widthType }: TableCellAttrs): TableMeasurement | undefined {
  if (width === null) return undefined;
  // The node counts whole percent and the model fiftieths: 25 becomes 1250. Rounding keeps the
  // stored value whole.
  return widthType === "pct"
    ? { value: Math.round(width * PERCENT_UNITS), type: "pct" }
    : measurement(width, widthType);
}

function measurement(value: number | null, type: string | null): TableMeasurement | undefined {
  // A type without a value still counts: null with "auto" gives the value 0 and the type "auto".
  if (value === null && !type) return undefined;
  return { value: value ?? 0, type: UNITS.find((unit) => unit === type) ?? "dxa" };
}
const UNITS = ["dxa", "pct", "auto", "nil"] as const;

function marginMeasurements(margins: SideMargins | null): CellMargins | undefined {
  if (!margins) return undefined;
  const sides = Object.entries(setFields(margins));
  // marginValues in tableToNode.ts keeps only the numbers, so the unit has to be put back here.
  return Object.fromEntries(sides.map(([side, value]) => [side, { value, type: "dxa" }]));
}

/** The borders for a table that has only those of its cells: what the first bordered cell shows. */
export function inferTableBorders(rows: readonly TableRow[]): TableBorders | undefined {
  const borders = rows.flatMap(({ cells }) => cells).find(({ formatting }) => formatting?.borders)
    ?.formatting?.borders;
  if (!borders) return undefined;
  const { top, left, right, bottom, insideH, insideV } = borders;
  // One side is enough to fill all six: with only `bottom` set, each of them becomes that border.
  // A borders record that names no side gives undefined.
  const base = top ?? left ?? right ?? bottom ?? insideH ?? insideV;
  if (!base) return undefined;
  return {
    top: top ?? base,
    bottom: bottom ?? base,
    left: left ?? base,
    right: right ?? base,
    insideH: insideH ?? bottom ?? base,
    insideV: insideV ?? right ?? base,
  };
}
