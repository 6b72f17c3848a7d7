import type { Node } from "prosemirror-model";
import type { ParagraphContent } from "../../../model/paragraph";
import { cutAroundChanges } from "../../../model/sameStretches";
import { takeApart } from "../../../model/strands";
import { sum } from "../../../model/sum";
import { measure } from "./compareContent";
import { isWriting } from "./inlineNodes";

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
  const items = findItems(content, before);
  const stretches = cutAroundChanges(before, nodes, (node) => items[node] !== undefined);
  return stretches.flatMap(({ isSame, from, to, present }) => {
    const start = from === 0 ? 0 : items[from];
    const part = content.slice(start, to === before.length ? undefined : items[to]);
    if (isSame) return part;
    return convert({
      content: part,
      before: before.slice(from, to),
      nodes: nodes.slice(...present),
    });
  });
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
