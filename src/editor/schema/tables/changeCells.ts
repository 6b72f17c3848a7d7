import { definedFields } from "../../../model/definedFields";
import { type SideMargins, type TableCellAttrs, tableCellAttrs } from "../base/nodeAttrs";
import { setNodeAttrs, tableCommand } from "./tableCommand";
import { getTargetCellPositions } from "./targetCells";

const changeCells = (change: (attrs: TableCellAttrs) => Partial<TableCellAttrs>) =>
  tableCommand((tr, _context, state) => {
    for (const { pos, node } of getTargetCellPositions(state)) {
      setNodeAttrs(tr, pos, change(tableCellAttrs(node)));
    }
  });

/** Hex digits with or without "#"; none clears the fill. */
export const setCellFillColor = (color?: string | null) =>
  changeCells(() => ({ backgroundColor: color?.replace(/^#/, "") || null }));

export const setCellVerticalAlign = (align: TableCellAttrs["verticalAlign"]) =>
  changeCells(() => ({ verticalAlign: align }));

/** Twips; a side that is left out keeps its margin. */
export const setCellMargins = (margins: SideMargins) =>
  changeCells((attrs) => ({ margins: { ...attrs.margins, ...definedFields(margins) } }));

export const setCellTextDirection = (direction?: string | null) =>
  changeCells(() => ({ textDirection: direction || null }));

/** Each cell for itself, so that a mixed selection stays mixed. */
export const toggleNoWrap = () => changeCells(({ noWrap }) => ({ noWrap: !noWrap }));
