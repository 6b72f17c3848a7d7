/*
 * Changes attributes of the current row, of the table, or of the table and its cells together,
 * without adding or removing a node. Positions worked out before the first change therefore stay
 * valid throughout a command. Column widths are kept both as a list on the table and as a width on
 * each cell, so the commands that set them write both and clear the cells' `colwidth`.
 */
import { sum } from "../../../model/sum";
import { type TableAttrs, type TableRowAttrs, tableAttrs, tableRowAttrs } from "../base/nodeAttrs";
import { setNodeAttrs, tableCommand } from "./tableCommand";
import { buildTableGrid } from "./tableGrid";
import { DEFAULT_TABLE_WIDTH } from "./tableWidth";

const changeRow = (change: (attrs: TableRowAttrs) => Partial<TableRowAttrs>) =>
  tableCommand((tr, { table, tablePos, rowIndex }) => {
    const rowPos = tr.doc.resolve(tablePos + 1).posAtIndex(rowIndex);
    setNodeAttrs(tr, rowPos, change(tableRowAttrs(table.child(rowIndex))));
  });

/** Twips; without a height the row takes what its text needs. */
export const setRowHeight = (
  height: number | null,
  rule: TableRowAttrs["heightRule"] = "atLeast",
) => changeRow(() => ({ height, heightRule: height ? rule : null }));

export const toggleHeaderRow = () => changeRow(({ isHeader }) => ({ isHeader: !isHeader }));

export const distributeColumns = () =>
  tableCommand((tr, { table, tablePos, columnCount }) => {
    const total = sum(tableAttrs(table).columnWidths ?? []) || DEFAULT_TABLE_WIDTH;
    // Rounded down: 9360 twips over 7 columns give 1337 each, one twip less in all.
    const width = Math.floor(total / columnCount);
    for (const pos of buildTableGrid(table, tablePos).cellByPos.keys()) {
      setNodeAttrs(tr, pos, { width, widthType: "dxa", colwidth: null });
    }
    const columnWidths = Array.from({ length: columnCount }, () => width);
    tr.setNodeAttribute(tablePos, "columnWidths", columnWidths);
  });

/** `columnWidths` are those that the contents need, in twips; without them it is left to who shows the table. */
export const autoFitContents = (columnWidths: readonly number[] | null = null) =>
  tableCommand((tr, { table, tablePos }) => {
    for (const { pos, colIdx, colspan } of buildTableGrid(table, tablePos).cellByPos.values()) {
      // With columns of 1000, 2000 and 1500, a cell over the last two gets 3500. Without a list
      // the width is null, and so is its type.
      const width = columnWidths && sum(columnWidths.slice(colIdx, colIdx + colspan));
      setNodeAttrs(tr, pos, { width, widthType: width && "dxa", colwidth: null });
    }
    setNodeAttrs(tr, tablePos, { columnWidths, width: null, widthType: "auto" });
  });

export type TablePropsUpdate = Partial<Pick<TableAttrs, "width" | "widthType" | "justification">>;

/** What `props` does not name stays; what it names without a value is cleared. */
export const setTableProperties = (props: TablePropsUpdate) =>
  tableCommand((tr, { tablePos }) => {
    for (const name of ["width", "widthType", "justification"] as const) {
      // `in` tells a name given as undefined, which becomes null, from one that is left out.
      if (name in props) tr.setNodeAttribute(tablePos, name, props[name] ?? null);
    }
  });
