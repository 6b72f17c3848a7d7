/*
 * Runs random commands on a table of nine cells and checks after each that the tables are whole
 * and that the letters are those lettersLeftBy foretold before the command ran. The letters are
 * compared sorted, since merging may move them. The selection ends as a cursor, so that typing the
 * next letter replaces nothing.
 */
import type { Node } from "prosemirror-model";
import { type EditorState, TextSelection } from "prosemirror-state";
import { CellSelection, TableMap } from "prosemirror-tables";
import { expect, test } from "vitest";
import { singletonManager } from "../schema";
import { getTableContext } from "./tableContext";
import { buildTableGrid, cellInColumn, lastRow, ownCells } from "./tableGrid";
import { drawnTable, stateAt } from "./testTables";

const RED = { style: "double", size: 8, color: { rgb: "FF0000" } };
const CALLS: readonly [string, ...unknown[]][] = [
  ["insertTable", 2, 3],
  ["addRowAbove"],
  ["addRowBelow"],
  ["addColumnLeft"],
  ["addColumnRight"],
  ["deleteRow"],
  ["deleteColumn"],
  ["deleteTable"],
  ["selectTable"],
  ["selectRow"],
  ["selectColumn"],
  ["mergeCells"],
  ["mergeCells"],
  ["splitCell"],
  ["setCellBorder", "left", RED, true],
  ["setOutsideTableBorders", RED],
  ["setTableBorderColor", "#00FF00"],
  ["distributeColumns"],
  ["autoFitContents"],
  ["toggleHeaderRow"],
  ["applyTableStyle", { styleId: "Grid", tableBorders: { insideH: RED } }],
];

test("tables stay whole, and no text goes but what a command was told to delete", () => {
  // One generator serves all rounds, so the draws of a round depend on the rounds before it, and a
  // failure is repeated from round 0.
  const random = randomNumbers(1);
  for (let round = 0; round < 40; round++) {
    let state = stateAt(drawnTable("a b c / d e f / g h i"), "a");
    for (let step = 0; step < 25; step++) {
      state = state.apply(state.tr.insertText("abcdefghijklmnopqrstuvwxyz"[step] ?? ""));
      state = state.apply(state.tr.setSelection(randomSelection(state.doc, random)));
      const [name, ...args] = CALLS[random(CALLS.length)] ?? ["selectTable"];
      const expected = lettersLeftBy(name, state);
      const story = `${name}, round ${round}, step ${step}`;
      let after = state;
      // A command that declines leaves "after" as it was. Transactions behind the first come from
      // plugins; a change of the document in them would mean that the command left something to
      // mend.
      singletonManager.getCommand(name)?.(...args)(state, (tr) => {
        const { state: next, transactions } = state.applyTransaction(tr);
        const repairs = transactions.slice(1).filter(({ docChanged }) => docChanged);
        expect(repairs, story).toEqual([]);
        after = next;
      });
      after.doc.check();
      after.doc.descendants((node) => {
        if (node.type.name !== "table") return;
        const { map, problems } = TableMap.get(node);
        expect([problems, map.includes(0)], story).toEqual([null, false]);
      });
      expect(letters(after.doc), story).toBe(expected);
      const cursor = TextSelection.near(after.selection.$from);
      state = after.apply(after.tr.setSelection(cursor));
    }
  }
});

const letters = (doc: Node) => [...doc.textContent].sort().join("");

function lettersLeftBy(name: string, state: EditorState): string {
  const context = getTableContext(state);
  if (!context.isInTable) return letters(state.doc);
  const { table, tablePos, rowIndex, columnIndex, rowCount, columnCount } = context;
  const grid = buildTableGrid(table, tablePos);
  const rows = Array.from({ length: rowCount }, (_, row) => row);
  const deleted: Record<string, () => (Node | undefined)[]> = {
    deleteTable: () => [table],
    // A cell goes only if it also ends in the row: with rowIdx 1 and rowspan 2 its last row is 2,
    // and its text must stay.
    deleteRow: () =>
      rowCount > 1
        ? ownCells(grid, rowIndex).flatMap((cell) => (lastRow(cell) === rowIndex ? cell.node : []))
        : [],
    // The Set counts a cell once that covers the column in several rows; one with a colspan above
    // 1 outlives the column.
    deleteColumn: () =>
      columnCount > 1
        ? [...new Set(rows.map((row) => cellInColumn(grid, row, columnIndex)))].flatMap((cell) =>
            cell?.colspan === 1 ? cell.node : [],
          )
        : [],
  };
  let left = letters(state.doc);
  for (const node of deleted[name]?.() ?? []) {
    // Takes out one match at a time, as a letter can occur twice in the document.
    for (const letter of node?.textContent ?? "") left = left.replace(letter, "");
  }
  return left;
}

/** A cursor somewhere or, every other time, cells around it. */
function randomSelection(doc: Node, random: (below: number) => number) {
  const cursor = TextSelection.near(doc.resolve(random(doc.content.size)));
  const { $from } = cursor;
  const depth = $from.depth - 1;
  if (random(2) || !/cell/.test($from.node(depth).type.spec.tableRole)) return cursor;
  const { map } = TableMap.get($from.node(depth - 2));
  // The map holds offsets from the start of the table's content, so that start is added. The
  // cursor's own cell can be drawn too.
  const other = $from.start(depth - 2) + (map[random(map.length)] ?? 1);
  return CellSelection.create(doc, $from.before(depth), other);
}

/** The same numbers in every run. */
function randomNumbers(seed: number) {
  let state = seed;
  return (below: number) => {
    // The seed must not be 0, or the state stays 0. From 1 it becomes 48271, and random(10) gives
    // 1.
    state = (state * 48271) % 2147483647;
    return state % below;
  };
}
