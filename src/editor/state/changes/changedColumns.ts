import type { Node } from "prosemirror-model";
import { TableMap } from "prosemirror-tables";
import type { MarkChange } from "../../../model/paragraph";
import { remember } from "../../../model/remember";

/**
 * For each cell of a table that came or went all those that did so with it, as in a column, from the first to the
 * last. The places count from the start of the table's content.
 */
export const changedColumnsOf = remember((table: Node): ReadonlyMap<number, readonly number[]> => {
  const { map, width } = TableMap.get(table);
  const columns = new Map<string, number[]>();
  const byCell = new Map<number, readonly number[]>();
  for (const [index, place] of map.entries()) {
    // The toolkit writes 0 where a row ends before the table does.
    const change: MarkChange | null = (place && table.nodeAt(place)?.attrs.markChange) || null;
    if (!change || byCell.has(place)) continue;
    const { author, date } = change.info;
    const name = JSON.stringify([index % width, change.type, author, date]);
    const column = columns.get(name) ?? [];
    column.push(place);
    columns.set(name, column);
    byCell.set(place, column);
  }
  return byCell;
});
