import { createListCounters, nextListMarker } from "../../model/listMarkers";
import type { NumberingMap } from "../../model/numberingMap";
import type {
  FlowBlock,
  FlowListItem,
  FlowParagraphAttrs,
  ParagraphBlock,
  TableBlock,
} from "./flowBlock";

/** Gives list items their markers. It counts them, so they have to come in the document's order. */
export type ListCounter = (
  item: FlowListItem,
) => Pick<FlowParagraphAttrs, "listMarker" | "markerSuffix" | "markerFormatting">;

const BULLET = "•";

/**
 * Without `numbering` an item keeps the marker from the file, and those without one are counted
 * plainly; so are lists that the author has made and that the numbering does not know yet.
 */
export function createListCounter(numbering?: NumberingMap): ListCounter {
  const counters = createListCounters();
  const plainCounters = new Map<number, number[]>();
  return (item) => {
    const level = numbering?.getLevel(item.numId, item.level);
    if (numbering && level && isFromFile(item)) {
      const listMarker = nextListMarker(item, numbering, counters) ?? undefined;
      return { listMarker, markerSuffix: level.suffix, markerFormatting: level.rPr };
    }
    const listMarker = item.storedMarker ?? nextPlainMarker(item, plainCounters);
    return { listMarker, markerSuffix: undefined, markerFormatting: undefined };
  };
}

/** A list that was made here can bear a number under which the file has another list. */
const isFromFile = ({ isBullet, storedMarker }: FlowListItem) =>
  isBullet === undefined || storedMarker !== undefined;

function nextPlainMarker(
  { numId, level, isBullet }: FlowListItem,
  plainCounters: Map<number, number[]>,
): string {
  const counters = plainCounters.get(numId) ?? [];
  const count = (counters[level] ?? 0) + 1;
  // Where items above are missing, they count as if they were there.
  const upper = Array.from({ length: level }, (_, index) => counters[index] ?? 1);
  plainCounters.set(numId, [...upper, count]);
  return isBullet ? BULLET : formatNumberedMarker([...upper, count], level);
}

/** The numbers down to `level`, such as "3.2."; a level that has not been counted ends them. */
export function formatNumberedMarker(counters: readonly number[], level: number): string {
  const numbers = counters.slice(0, level + 1);
  const end = numbers.findIndex((number) => number <= 0);
  return `${(end === -1 ? numbers : numbers.slice(0, end)).join(".") || "1"}.`;
}

/** The block with its markers as they are now: a new one only when one of them is another. */
export function numberLists<Block extends FlowBlock>(block: Block, nextMarker: ListCounter): Block;
export function numberLists(block: FlowBlock, nextMarker: ListCounter): FlowBlock {
  if (block.kind === "paragraph") return numberParagraph(block, nextMarker);
  if (block.kind === "table") return numberTable(block, nextMarker);
  return block;
}

function numberParagraph(block: ParagraphBlock, nextMarker: ListCounter): ParagraphBlock {
  const { listItem, listMarker, markerSuffix, markerFormatting } = block.attrs ?? {};
  if (!listItem) return block;
  const marker = nextMarker(listItem);
  return marker.listMarker === listMarker &&
    marker.markerSuffix === markerSuffix &&
    marker.markerFormatting === markerFormatting
    ? block
    : { ...block, attrs: { ...block.attrs, ...marker } };
}

function numberTable(block: TableBlock, nextMarker: ListCounter): TableBlock {
  const rows = mapChanged(block.rows, (row) => {
    const cells = mapChanged(row.cells, (cell) => {
      const blocks = mapChanged(cell.blocks, (inner) => numberLists(inner, nextMarker));
      return blocks === cell.blocks ? cell : { ...cell, blocks };
    });
    return cells === row.cells ? row : { ...row, cells };
  });
  return rows === block.rows ? block : { ...block, rows };
}

/** Like `map`, but gives the list itself when every item stays. */
function mapChanged<Item>(items: Item[], change: (item: Item) => Item): Item[] {
  const next = items.map(change);
  return next.some((item, index) => item !== items[index]) ? next : items;
}

/** Whether the markers of the document depend on the block. */
export function holdsListItems(block: FlowBlock): boolean {
  if (block.kind === "paragraph") return block.attrs?.listItem !== undefined;
  if (block.kind !== "table") return false;
  return block.rows.some((row) => row.cells.some((cell) => cell.blocks.some(holdsListItems)));
}
