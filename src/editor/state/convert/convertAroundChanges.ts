import type { Node } from "prosemirror-model";
import type { ParagraphContent } from "../../../model/paragraph";
import { findSameStretches } from "../../../model/sameStretches";
import { takeApart } from "../../../model/strands";
import { sum } from "../../../model/sum";
import { measure } from "./compareContent";
import { isWriting } from "./inlineNodes";

/** So many nodes on either side of a change are converted with it, since new text takes after them. */
const NEIGHBOURS = 20;

/** Content as it was read, the nodes that showed it, and those in their place now. */
export interface Piece {
  content: readonly ParagraphContent[];
  before: readonly Node[];
  nodes: readonly Node[];
}

/**
 * Converts only those pieces of a paragraph in which something was changed: a whole book can stand in
 * one. All else is the very content that was read.
 */
export function convertAroundChanges(
  { content, before, nodes }: Piece,
  convert: (piece: Piece) => readonly ParagraphContent[],
): readonly ParagraphContent[] {
  if (before.length <= 2 * NEIGHBOURS) return convert({ content, before, nodes });
  const items = findItems(content, before);
  const findCut = (node: number, step: 1 | -1) => {
    let cut = node;
    while (items[cut] === undefined && cut >= 0 && cut < before.length) cut += step;
    return { node: cut, item: items[cut] ?? 0 };
  };
  const converted: (readonly ParagraphContent[])[] = [];
  let done = { item: 0, node: 0, present: 0 };
  const convertUpTo = (item: number, node: number, present: number) =>
    converted.push(
      convert({
        content: content.slice(done.item, item),
        before: before.slice(done.node, node),
        nodes: nodes.slice(done.present, present),
      }),
    );
  for (const { from, to, shift } of findSameStretches(before, nodes)) {
    const start = findCut(from + NEIGHBOURS, 1);
    const end = findCut(to - NEIGHBOURS, -1);
    if (start.node >= end.node) continue;
    convertUpTo(start.item, start.node, start.node + shift);
    converted.push(content.slice(start.item, end.item));
    done = { ...end, present: end.node + shift };
  }
  convertUpTo(content.length, before.length, nodes.length);
  return converted.flat();
}

const knownItems = new WeakMap<readonly ParagraphContent[], readonly (number | undefined)[]>();

/** By the index of a node the item of the content that begins with it, if one does. */
function findItems(content: readonly ParagraphContent[], before: readonly Node[]) {
  const known = knownItems.get(content);
  if (known) return known;
  const items: (number | undefined)[] = [];
  let node = 0;
  let length = 0;
  for (const [index, item] of content.entries()) {
    length += sum(takeApart([item]).map((strand) => measure(strand)));
    for (let next = before[node]; next && length > 0; next = before[++node]) {
      length -= isWriting(next) ? next.nodeSize : 1;
    }
    if (length === 0) items[node] = index + 1;
  }
  knownItems.set(content, items);
  return items;
}
