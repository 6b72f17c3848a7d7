/*
 * Checks the table operations and the actions built on them by drawing tables as short strings.
 * tableOf turns a drawing into a table and draw turns the result back, so a case reads as one
 * drawing before and one after. Column widths have no place in a drawing and get a test of their
 * own. The last test also follows the selected cell.
 */
import { expect, test } from "vitest";
import { getParagraphFullText } from "../../../model/paragraphText";
import type { Table, TableCell } from "../../../model/table";
import { applyTableAction, createTableContext } from "./tableActions";
import { addColumn, addRow, deleteColumnAt, deleteRowAt, splitCellAt } from "./tableOperations";

// Tables as text: rows end with "/", and a name that is repeated is one cell over several columns.
// "↓" stands behind the name of a cell that goes on below, "↑" for its part there, "." for no text.

function tableOf(drawing: string): Table {
  // The back reference gathers a repeated name into one match: "a a b" gives "a a" and "b". A dot
  // matches by itself, so ". ." is two empty cells and not a wide one.
  const cellsIn = (row: string) =>
    [...row.matchAll(/([^\s.]+)( \1)*|\./g)].map(([places, name = ""]): TableCell => {
      // The arrow is notation for the merge and must not end up in the cell's text.
      const text = name.replace(/[↓↑]/, "");
      // One column for each repetition: "a a a" spans 3.
      const span = places.split(" ").length;
      // Spreading false adds nothing, so a plain cell has neither gridSpan nor vMerge.
      return {
        type: "tableCell",
        formatting: {
          ...(span > 1 && { gridSpan: span }),
          ...(/[↓↑]/.test(name) && { vMerge: name.endsWith("↓") ? "restart" : "continue" }),
        },
        content: [
          { type: "paragraph", content: [{ type: "run", content: [{ type: "text", text }] }] },
        ],
      };
    });
  return {
    type: "table",
    rows: drawing.split(" / ").map((row) => ({ type: "tableRow", cells: cellsIn(row) })),
  };
}

const draw = ({ rows }: Table) =>
  rows.map(({ cells }) => cells.map(drawCell).join(" ")).join(" / ");

function drawCell({ content, formatting = {} }: TableCell): string {
  const { gridSpan = 1, vMerge } = formatting;
  const text = content
    .map((block) => (block.type === "paragraph" ? getParagraphFullText(block) : ""))
    .join("");
  // A continuing cell is drawn as "↑" whatever text it holds; for others an empty text becomes "."
  // so that the place stays visible.
  const name = vMerge === "continue" ? "↑" : (text || ".") + (vMerge ? "↓" : "");
  return Array.from({ length: gridSpan }, () => name).join(" ");
}

// The tables are irregular on purpose. Adding after column 0 in "a a b / c d e" puts the new cell
// behind the whole wide cell in the first row but right behind "c" in the second. In the split
// over three rows, the merge that starts at "b↓" must stay, since a restart ends the one above.
test.each<[string, Table, string]>([
  ["a row above", addRow(tableOf("a a b / c"), 0, "before"), ". . . / a a b / c"],
  ["a row like a short one", addRow(tableOf("a a b / c↓ / ↑"), 1), "a a b / c↓ / . . . / ↑"],
  ["a column before", addColumn(tableOf("a b / c"), 1, "before"), "a . b / c ."],
  ["a column beside a wide cell", addColumn(tableOf("a a b / c d e"), 0), "a a . b / c . d e"],
  ["a row less", deleteRowAt(tableOf("a / b"), 1), "a"],
  ["the only row", deleteRowAt(tableOf("a"), 0), "a"],
  ["a column less", deleteColumnAt(tableOf("a a b / c d e / f"), 1), "a b / c e / f"],
  ["the only column", deleteColumnAt(tableOf("a / b"), 0), "a / b"],
  ["a wide cell split", splitCellAt(tableOf("a a a / b c d"), 0, 1), "a . . / b c d"],
  [
    "a cell over three rows split, not the next below",
    splitCellAt(tableOf("a↓ a↓ / ↑ ↑ / ↑ ↑ / b↓ b↓ / ↑ ↑"), 0, 0),
    "a . / . . / . . / b↓ b↓ / ↑ ↑",
  ],
  ["a plain cell not split", splitCellAt(tableOf("a b"), 0, 1), "a b"],
])("%s", (_what, table, expected) => expect(draw(table)).toBe(expected));

// The new column copies the width at the given index. A zero there falls back to the first width,
// so [500, 0] inserts 500, and if that is zero too, to 1440. A table without widths gets none.
test.each<[readonly number[] | undefined, number, readonly number[] | undefined]>([
  [[1000, 2000, 3000], 2, [1000, 2000, 3000, 3000]],
  [[500, 0], 1, [500, 500, 0]],
  [[0, 0], 1, [0, 1440, 0]],
  [undefined, 1, undefined],
])("a new column in a grid of %j before column %i gives %j", (columnWidths, column, expected) => {
  const table = { ...tableOf("a b c"), columnWidths };
  expect(addColumn(table, column, "before").columnWidths).toEqual(expected);
});

// The expected text ends with the row and column selected afterwards. Deleting column 1 of 2 moves
// the selection to column 0, and adding above or to the left moves it along with its cell.
test.each([
  ["addRowAbove", 0, 0, ". . / a b / c d 1,0"],
  ["addRowBelow", 0, 0, "a b / . . / c d 0,0"],
  ["addColumnLeft", 1, 1, "a . b / c . d 1,2"],
  ["addColumnRight", 1, 1, "a b . / c d . 1,1"],
  ["deleteRow", 1, 0, "a b 0,0"],
  ["deleteColumn", 0, 1, "a / c 0,0"],
  ["splitCell", 0, 0, "declined"],
  ["setBorders", 0, 0, "declined"],
])("%s with the cell %i,%i selected", (action, rowIndex, columnIndex, expected) => {
  const context = createTableContext(tableOf("a b / c d"), {
    tableIndex: 0,
    rowIndex,
    columnIndex,
  });
  const after = applyTableAction(context, action);
  const { selection } = after ?? context;
  // A declined action returns null, which passes through here and is shown as "declined" below.
  const shown = after && `${draw(after.table)} ${selection.rowIndex},${selection.columnIndex}`;
  expect(shown ?? "declined").toBe(expected);
});
