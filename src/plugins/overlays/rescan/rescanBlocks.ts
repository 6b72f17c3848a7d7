import type { Node } from "prosemirror-model";
import { findDifference } from "../../../layout/flow/findDifference";
import { sum } from "../../../model/sum";
import { collectText, type FlattenedText } from "../text/flattenText";
import type { TextRange } from "../text/textChange";

/** What was found in a document; null as long as nothing was scanned. */
interface FoundItems<Item> {
  items: readonly Item[];
  itemsDoc: Node | null;
}

type Scan<Item> = (text: FlattenedText) => readonly Item[] | Promise<readonly Item[]>;
type MoveItem<Item> = (item: Item, distance: number) => Item;

/**
 * Finds the items of `doc`, and scans for them only the top-level blocks that are new since
 * `itemsDoc`. The list stays the same when nothing has changed.
 */
export const rescanBlocks = <Item extends TextRange>(
  doc: Node,
  found: FoundItems<Item>,
  scan: Scan<Item>,
  moveItem?: MoveItem<Item>,
) => rescan(doc, found, findNewBlocks, scan, moveItem);

/** The same for words and names, which never reach over a line break: a whole book can stand in one block. */
export const rescanLines = <Item extends TextRange>(
  doc: Node,
  found: FoundItems<Item>,
  scan: Scan<Item>,
  moveItem?: MoveItem<Item>,
) => rescan(doc, found, findNewLines, scan, moveItem);

/** Neighbours that have taken the place of others, the first of which stood at `pos` as well. */
interface Replacement {
  pos: number;
  nodes: readonly Node[];
  /** Up to where the old ones reached in their document. */
  endBefore: number;
}

async function rescan<Item extends TextRange>(
  doc: Node,
  { items, itemsDoc }: FoundItems<Item>,
  findNew: (before: Node, after: Node) => Replacement,
  scan: Scan<Item>,
  moveItem: MoveItem<Item> = moveBy,
): Promise<readonly Item[]> {
  if (doc === itemsDoc) return items;
  const { nodes, pos, endBefore } = itemsDoc
    ? findNew(itemsDoc, doc)
    : { nodes: doc.children, pos: 0, endBefore: 0 };
  const text = collectText(nodes, pos);
  const found = text.combined === "" ? [] : await scan(text);
  if (!itemsDoc) return found;

  const distance = doc.content.size - itemsDoc.content.size;
  const before = items.filter((item) => item.to <= pos);
  const after = items.filter((item) => item.from >= endBefore);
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

function findNewBlocks(before: Node, after: Node): Replacement {
  const { start, end, endBefore } = findDifference(after.children, before.children);
  return {
    pos: measure(after.children.slice(0, start)),
    nodes: after.children.slice(start, end),
    endBefore: measure(before.children.slice(0, endBefore)),
  };
}

/** Of a block in which something was changed, only the lines between the line breaks around that. */
function findNewLines(before: Node, after: Node): Replacement {
  const blocks = findNewBlocks(before, after);
  const { pos, nodes } = blocks;
  const [block] = nodes;
  const old = before.nodeAt(pos);
  const isOne = nodes.length === 1 && old && blocks.endBefore === pos + old.nodeSize;
  if (!isOne || !block?.isTextblock || !old.isTextblock) return blocks;

  let { start, end, endBefore } = findDifference(block.children, old.children);
  while (start > 0 && !isLineBreak(block.children[start - 1])) start--;
  while (end < block.childCount && !isLineBreak(block.children[end])) {
    end++;
    endBefore++;
  }
  return {
    pos: pos + 1 + measure(block.children.slice(0, start)),
    nodes: block.children.slice(start, end),
    endBefore: pos + 1 + measure(old.children.slice(0, endBefore)),
  };
}

const isLineBreak = (node: Node | undefined) => node?.type.name === "hardBreak";

const measure = (nodes: readonly Node[]) => sum(nodes.map(({ nodeSize }) => nodeSize));
