import type { Node } from "prosemirror-model";
import { collectDocTextRange, type FlattenedText } from "../text/flattenText";
import type { TextRange } from "../text/textChange";

/** What was found in a document; null as long as nothing was scanned. */
interface FoundItems<Item> {
  items: readonly Item[];
  itemsDoc: Node | null;
}

/**
 * Finds the items of `doc`, and scans for them only the top-level blocks that are new since
 * `itemsDoc`. The list stays the same when nothing has changed.
 */
export async function rescanBlocks<Item extends TextRange>(
  doc: Node,
  { items, itemsDoc }: FoundItems<Item>,
  scan: (text: FlattenedText) => readonly Item[] | Promise<readonly Item[]>,
  moveItem: (item: Item, distance: number) => Item = moveBy,
): Promise<readonly Item[]> {
  if (doc === itemsDoc) return items;
  const same = itemsDoc ? countSameBlocks(itemsDoc, doc) : { head: 0, tail: 0 };
  const text = collectDocTextRange(doc, same.head, doc.childCount - 1 - same.tail);
  const found = text.combined === "" ? [] : await scan(text);
  if (!itemsDoc) return found;

  const start = measureBlocks(itemsDoc, 0, same.head);
  const end = itemsDoc.content.size - measureBlocks(itemsDoc, itemsDoc.childCount - same.tail);
  const distance = doc.content.size - itemsDoc.content.size;
  const before = items.filter((item) => item.to <= start);
  const after = items.filter((item) => item.from >= end);
  if (found.length === 0 && distance === 0 && before.length + after.length === items.length) {
    return items;
  }
  const moved = distance === 0 ? after : after.map((item) => moveItem(item, distance));
  return [...before, ...found, ...moved];
}

const moveBy = <Item extends TextRange>(item: Item, distance: number): Item => ({
  ...item,
  from: item.from + distance,
  to: item.to + distance,
});

/** How many blocks at the start and at the end are the very same nodes. */
function countSameBlocks(before: Node, after: Node): { head: number; tail: number } {
  const shorter = Math.min(before.childCount, after.childCount);
  let head = 0;
  while (head < shorter && before.child(head) === after.child(head)) head++;
  let tail = 0;
  while (
    tail < shorter - head &&
    before.child(before.childCount - 1 - tail) === after.child(after.childCount - 1 - tail)
  ) {
    tail++;
  }
  return { head, tail };
}

function measureBlocks(doc: Node, fromIdx: number, toIdx = doc.childCount): number {
  let size = 0;
  for (let index = fromIdx; index < toIdx; index++) size += doc.child(index).nodeSize;
  return size;
}
