/*
 * Works out what a table style gives to a cell through the parts of the table in which the cell
 * lies. One step looks up each part in the style and keeps the formats found in a map; the other
 * folds the formats of a cell's parts into one. The order of the list of parts decides which
 * format wins, since later parts are laid over earlier ones.
 */
import { definedFields } from "../../../model/definedFields";
import type { TextFormatting } from "../../../model/formatting";
import { mergeFields } from "../../../model/mergeFormatting";
import type { TableCellFormatting } from "../../../model/table";
import { mergeTextFormatting, resolveTextFormatting, type StyleResolver } from "./styleResolver";

/** The parts of a table that a table style can format, in the order in which they cover each other. */
const TABLE_REGIONS = [
  "wholeTable",
  "band1Horz",
  "band2Horz",
  "band1Vert",
  "band2Vert",
  "firstRow",
  "lastRow",
  "firstCol",
  "lastCol",
  "nwCell",
  "neCell",
  "swCell",
  "seCell",
] as const;
export type TableRegion = (typeof TABLE_REGIONS)[number];

/** What one part of a table style gives to the cells that belong to it. */
export type ConditionalCellFormat = Readonly<{
  tcPr?: TableCellFormatting;
  rPr?: TextFormatting;
}>;

export type ConditionalFormats = ReadonlyMap<TableRegion, ConditionalCellFormat>;

/**
 * Parts that the style doesn't format get no entry. Without a resolver or a style the map is
 * empty, for which `combineFormats` gives undefined at once.
 */
export function conditionalFormatsOf(
  resolver: StyleResolver | undefined,
  styleId: string | undefined,
): ConditionalFormats {
  const formats = new Map<TableRegion, ConditionalCellFormat>();
  for (const part of TABLE_REGIONS) {
    const format = resolveTableStyleConditional(resolver, styleId, part);
    if (format) formats.set(part, format);
  }
  return formats;
}

function resolveTableStyleConditional(
  resolver: StyleResolver | undefined,
  styleId: string | undefined,
  part: TableRegion,
): ConditionalCellFormat | undefined {
  const style = styleId ? resolver?.getStyle(styleId) : undefined;
  const found = style?.tblStylePr?.find(({ type }) => type === part);
  if (!found) return undefined;
  // The text formatting in the part's paragraph properties lies below its own `rPr`, which wins
  // where both set a field.
  return definedFields<ConditionalCellFormat>({
    tcPr: found.tcPr,
    rPr: mergeTextFormatting(
      resolveTextFormatting(found.pPr?.runProperties, resolver),
      resolveTextFormatting(found.rPr, resolver),
    ),
  });
}

/** Lays the formats of all parts to which a cell belongs over each other. */
export function combineFormats(
  formats: ConditionalFormats,
  belongsTo: ReadonlySet<TableRegion>,
): ConditionalCellFormat | undefined {
  if (formats.size === 0) return undefined;
  // Filtering the list, not the set, keeps the covering order however `belongsTo` was filled: for
  // a cell in `firstRow` and `band1Horz`, the band comes first and the row covers it.
  return TABLE_REGIONS.filter((part) => belongsTo.has(part))
    .map((part) => formats.get(part))
    .reduce(mergeConditionalStyles, undefined);
}

function mergeConditionalStyles(
  base: ConditionalCellFormat | undefined,
  overlay: ConditionalCellFormat | undefined,
): ConditionalCellFormat | undefined {
  if (!base || !overlay) return overlay ?? base;
  return definedFields<ConditionalCellFormat>({
    tcPr: mergeCellFormatting(base.tcPr, overlay.tcPr),
    rPr: mergeTextFormatting(base.rPr, overlay.rPr),
  });
}

function mergeCellFormatting(
  base: TableCellFormatting | undefined,
  overlay: TableCellFormatting | undefined,
): TableCellFormatting | undefined {
  if (!base || !overlay) return overlay ?? base;
  // Fields that the overlay leaves undefined must not erase those of the base. Borders, shading
  // and margins are merged one level deeper, so an overlay with only a top border keeps the other
  // borders of the base.
  return definedFields<TableCellFormatting>({
    ...base,
    ...definedFields(overlay),
    borders: mergeFields(base.borders, overlay.borders),
    shading: mergeFields(base.shading, overlay.shading),
    margins: mergeFields(base.margins, overlay.margins),
  });
}
