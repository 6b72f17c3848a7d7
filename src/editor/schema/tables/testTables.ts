import type { Node } from "prosemirror-model";
import { type EditorState, TextSelection } from "prosemirror-state";
import { CellSelection, TableMap } from "prosemirror-tables";
import { tableCellAttrs } from "../base/nodeAttrs";
import { schema } from "../schema";
import { p, stateOf } from "../testDocs";

// Small tables for tests, drawn as text: rows end with "/", and a name that stands several times is
// one cell that covers these places. The name is also the cell's text.

export function drawnTable(drawing: string): Node {
  const rows = drawing.split(" / ").map((row) => row.split(" "));
  const rowNodes = rows.map((row, index) => {
    const names = [...new Set(row)].filter((name) => !rows[index - 1]?.includes(name));
    const cells = names.map((name) => {
      const colspan = row.filter((one) => one === name).length;
      const rowspan = rows.filter((one) => one.includes(name)).length;
      return schema.node("tableCell", { colspan, rowspan }, p({}, name));
    });
    return schema.node("tableRow", null, cells);
  });
  return schema.node("table", null, rowNodes);
}

/** The drawing of a table. Empty cells are numbered; "-" stands where a row ends early. */
export function drawTable(table: Node): string {
  const empty: Node[] = [];
  return drawCells(table, (cell) => {
    if (!cell.textContent && !empty.includes(cell)) empty.push(cell);
    return cell.textContent || String(empty.indexOf(cell) + 1);
  });
}

/** The sides of every cell that have a line, by their first letters. */
export const drawBorders = (table: Node): string =>
  drawCells(table, (cell) => {
    const { top, bottom, left, right } = tableCellAttrs(cell).borders ?? {};
    const lines = Object.entries({ t: top, b: bottom, l: left, r: right }).filter(
      ([, border]) => border && border.style !== "none",
    );
    return lines.map(([letter]) => letter).join("");
  });

/** What `describe` says of the cell at each place of the table, or "-". */
export function drawCells(table: Node, describe: (cell: Node) => string | null): string {
  const { map, width, height } = TableMap.get(table);
  const drawn = map.map((pos) => {
    const cell = pos ? table.nodeAt(pos) : null;
    return (cell && describe(cell)) || "-";
  });
  const rows = Array.from({ length: height }, (_, row) =>
    drawn.slice(row * width, (row + 1) * width),
  );
  return rows.map((row) => row.join(" ")).join(" / ");
}

/** The cursor behind the text, or with "b…d" the cells from the one text to the other selected. */
export function stateAt(table: Node, place: string): EditorState {
  const state = stateOf("|", table);
  const [from = "", to] = place.split("…");
  const selection = to
    ? CellSelection.create(state.doc, cellWith(state.doc, from), cellWith(state.doc, to))
    : TextSelection.create(state.doc, cellWith(state.doc, from) + 2 + from.length);
  return state.apply(state.tr.setSelection(selection));
}

/** The position of the cell that begins with the text. */
function cellWith(doc: Node, text: string): number {
  let found = -1;
  doc.descendants((node, pos) => {
    if (node.text === text) found = pos - 2;
  });
  if (found < 0) throw new Error(`No cell has the text "${text}"`);
  return found;
}
