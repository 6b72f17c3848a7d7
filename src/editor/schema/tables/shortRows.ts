import type { EditorState, Selection, Transaction } from "prosemirror-state";
import { CellSelection, TableMap } from "prosemirror-tables";
import type { EditorSchema } from "../base/editorSchema";
import { createParagraph } from "../base/paragraphStyles";
import { getTableContext } from "./tableContext";

// The toolkit writes a gap as 0, and takes that for the place of the table's first row.
const GAP = 0;

/** Whether places without a cell are selected; the toolkit would act on the whole first row there. */
export function selectsGap(selection: Selection): boolean {
  if (!(selection instanceof CellSelection)) return false;
  const { $anchorCell, $headCell } = selection;
  const grid = TableMap.get($anchorCell.node(-1));
  const start = $anchorCell.start(-1);
  const rect = grid.rectBetween($anchorCell.pos - start, $headCell.pos - start);
  return grid.cellsInRect(rect).includes(GAP);
}

/** Puts cells into the gaps of the table around the selection; null when there is nothing to do. */
export function fillGaps(state: EditorState): Transaction | null {
  const context = getTableContext(state);
  if (!context.isInTable) return null;
  const { table, tablePos } = context;
  const { nodes }: EditorSchema = state.schema;
  const { map, width } = TableMap.get(table);
  const { tr } = state;
  table.forEach((row, offset, index) => {
    const gaps = map.slice(index * width, (index + 1) * width).filter((pos) => pos === GAP);
    const cells = gaps.map(() => nodes.tableCell.create(null, createParagraph(state)));
    if (cells.length > 0) tr.insert(tr.mapping.map(tablePos + offset + row.nodeSize), cells);
  });
  return tr.docChanged ? tr.setMeta("addToHistory", false) : null;
}
