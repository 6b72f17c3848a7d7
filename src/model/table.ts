import type { BlockContent } from "./document";
import type {
  BorderSpec,
  FrameAnchor,
  PropertyChange,
  ShadingProperties,
  TrackedChangeInfo,
} from "./formatting";

/** A length with its unit: "dxa" is twips, "pct" fiftieths of a percent (5000 is the full width). */
export type TableMeasurement = Readonly<{
  value: number;
  type: "dxa" | "pct" | "auto" | "nil";
}>;

export type TableBorders = Readonly<{
  top?: BorderSpec;
  bottom?: BorderSpec;
  left?: BorderSpec;
  right?: BorderSpec;
  insideH?: BorderSpec;
  insideV?: BorderSpec;
}>;

export type CellMargins = Readonly<{
  top?: TableMeasurement;
  bottom?: TableMeasurement;
  left?: TableMeasurement;
  right?: TableMeasurement;
}>;

/** Which conditional parts of its style a table shows. */
export type TableLook = Readonly<{
  firstRow?: boolean;
  lastRow?: boolean;
  firstColumn?: boolean;
  lastColumn?: boolean;
  noHBand?: boolean;
  noVBand?: boolean;
}>;

export type FloatingTableProperties = Readonly<{
  horzAnchor?: FrameAnchor;
  vertAnchor?: FrameAnchor;
  tblpX?: number;
  tblpY?: number;
  tblpXSpec?: string;
  tblpYSpec?: string;
  topFromText?: number;
  bottomFromText?: number;
  leftFromText?: number;
  rightFromText?: number;
}>;

/** The parts of the table's style to which a row or cell belongs. */
export type ConditionalFormatStyle = Readonly<{
  firstRow?: true;
  lastRow?: true;
  firstColumn?: true;
  lastColumn?: true;
  oddHBand?: true;
  evenHBand?: true;
  oddVBand?: true;
  evenVBand?: true;
  nwCell?: true;
  neCell?: true;
  swCell?: true;
  seCell?: true;
}>;

export type TableFormatting = Readonly<{
  width?: TableMeasurement;
  justification?: "left" | "center" | "right";
  cellSpacing?: TableMeasurement;
  indent?: TableMeasurement;
  borders?: TableBorders;
  /** The default margins of every cell. */
  cellMargins?: CellMargins;
  layout?: "fixed" | "autofit";
  styleId?: string;
  look?: TableLook;
  shading?: ShadingProperties;
  overlap?: "never" | "overlap";
  floating?: FloatingTableProperties;
  bidi?: boolean;
}>;

export type TableRowFormatting = Readonly<{
  height?: TableMeasurement;
  heightRule?: "auto" | "atLeast" | "exact";
  /** The row repeats at the top of every page. */
  header?: boolean;
  cantSplit?: boolean;
  /** So many columns of the grid are left free before the first cell. */
  gridBefore?: number;
  justification?: "left" | "center" | "right";
  hidden?: boolean;
  conditionalFormat?: ConditionalFormatStyle;
}>;

export type TableCellFormatting = Readonly<{
  width?: TableMeasurement;
  borders?: TableBorders;
  margins?: CellMargins;
  shading?: ShadingProperties;
  verticalAlign?: "top" | "center" | "bottom";
  textDirection?: string;
  /** Grid columns covered, when more than one. */
  gridSpan?: number;
  vMerge?: "restart" | "continue";
  fitText?: boolean;
  noWrap?: boolean;
  hideMark?: boolean;
  conditionalFormat?: ConditionalFormatStyle;
}>;

export type TableStructuralChange<Type extends string> = Readonly<{
  type: Type;
  info: TrackedChangeInfo;
}>;

export type Table = Readonly<{
  type: "table";
  rows: readonly TableRow[];
  formatting?: TableFormatting;
  propertyChanges?: readonly PropertyChange<"tablePropertyChange", TableFormatting>[];
  /** The table grid: the width of each column in twips. */
  columnWidths?: readonly number[];
}>;

export type TableRow = Readonly<{
  type: "tableRow";
  cells: readonly TableCell[];
  formatting?: TableRowFormatting;
  propertyChanges?: readonly PropertyChange<"tableRowPropertyChange", TableRowFormatting>[];
  structuralChange?: TableStructuralChange<"tableRowInsertion" | "tableRowDeletion">;
  /** Who deleted the row after it had been inserted. */
  laterDeletion?: TrackedChangeInfo;
}>;

export type TableCell = Readonly<{
  type: "tableCell";
  /** Never empty. */
  content: readonly BlockContent[];
  formatting?: TableCellFormatting;
  propertyChanges?: readonly PropertyChange<"tableCellPropertyChange", TableCellFormatting>[];
  structuralChange?: TableStructuralChange<
    "tableCellInsertion" | "tableCellDeletion" | "tableCellMerge"
  >;
}>;

export type TablePart = Table | TableRow | TableCell;

/** What stands directly in a table, row or cell. */
export function partsOf(part: TablePart): readonly (BlockContent | TablePart)[] {
  switch (part.type) {
    case "table":
      return part.rows;
    case "tableRow":
      return part.cells;
    case "tableCell":
      return part.content;
  }
}
