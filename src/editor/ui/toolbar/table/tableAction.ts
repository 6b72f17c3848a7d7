import type { TablePropsUpdate } from "../../../schema/tables/changeTable";

export type BorderAction =
  | "borderAll"
  | "borderOutside"
  | "borderInside"
  | "borderTop"
  | "borderBottom"
  | "borderLeft"
  | "borderRight"
  | "borderNone";

/** What the author asks for the table around the selection, or its selected cells. */
export type TableAction =
  | BorderAction
  | "addRowAbove"
  | "addRowBelow"
  | "addColumnLeft"
  | "addColumnRight"
  | "mergeCells"
  | "splitCell"
  | "deleteRow"
  | "deleteColumn"
  | "deleteTable"
  /** Six hex digits. */
  | { type: "borderColor"; color: string }
  /** Eighths of a point. */
  | { type: "borderWidth"; size: number }
  /** Six hex digits, or null for none. */
  | { type: "cellFillColor"; color: string | null }
  | { type: "cellVerticalAlign"; align: "top" | "center" | "bottom" }
  | { type: "tableProperties"; props: TablePropsUpdate }
  | { type: "toggleHeaderRow" }
  | { type: "distributeColumns" }
  | { type: "autoFitContents" }
  | { type: "toggleNoWrap" }
  | { type: "openTableProperties" };
