import type { Node } from "prosemirror-model";
import { Selection } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import { changeText, isLongParagraph } from "../../schema/base/changeBlocks";

/** An inline node, or the part of a text that lies in the range asked for. */
export type InlineStretch = Readonly<{ node: Node; from: number; to: number }>;

export function inlineStretches(doc: Node, from: number, to: number): InlineStretch[] {
  const stretches: InlineStretch[] = [];
  doc.nodesBetween(from, to, (node, pos) => {
    if (!node.isInline || !node.isLeaf) return;
    const stretch = { node, from: Math.max(from, pos), to: Math.min(to, pos + node.nodeSize) };
    if (stretch.from < stretch.to) stretches.push(stretch);
  });
  return stretches;
}

export const textStretches = (doc: Node, from: number, to: number): InlineStretch[] =>
  inlineStretches(doc, from, to).filter(({ node }) => node.isText);

/** With the tabs and line breaks between the words. */
export const wordStretches = (doc: Node, from: number, to: number): InlineStretch[] =>
  inlineStretches(doc, from, to).filter(
    ({ node }) => node.isText || node.type.name === "tab" || node.type.name === "hardBreak",
  );

/** What a tracked change can take out as a whole: the places of rows, cells, page breaks and ends of paragraphs. */
export function findEnds(doc: Node, from: number, to: number): number[] {
  const places: number[] = [];
  doc.nodesBetween(from, to, (node, pos, parent, index) => {
    const isEndInside = pos + node.nodeSize <= to;
    // A cell always has a last paragraph.
    const isEnd = node.isTextblock && (parent === doc || index < (parent?.childCount ?? 0) - 1);
    const isInside = isEndInside && (isEnd || (!node.isTextblock && pos >= from));
    if (!isInside || !("markChange" in node.attrs)) return !node.isTextblock;
    places.push(pos);
    return false;
  });
  return places;
}

/** Like `changeText`, and quicker within one paragraph. */
export function changeRange(
  tr: Transform,
  from: number,
  to: number,
  change: (part: Transform, from: number, to: number) => void,
): void {
  const $from = tr.doc.resolve(from);
  const isInParagraph = $from.parent.inlineContent && to <= $from.end();
  if (isInParagraph && !isLongParagraph($from.parent)) change(tr, from, to);
  else changeText(tr, from, to, change);
}

/** The caret in the text at `pos`, or nearest to it. What is written in a deleted row would go with it. */
export function caretNear(doc: Node, pos: number): Selection {
  const $pos = doc.resolve(pos);
  for (let depth = 1; depth < $pos.depth; depth++) {
    const isDeletedRow = $pos.node(depth + 1).attrs.markChange?.type === "deletion";
    if ($pos.node(depth).type.name !== "table" || !isDeletedRow) continue;
    const behind = Selection.findFrom(doc.resolve($pos.after(depth)), 1, true);
    const before = Selection.findFrom(doc.resolve($pos.before(depth + 1)), -1, true);
    return behind ?? (before ? caretNear(doc, before.head) : Selection.near($pos));
  }
  return Selection.findFrom($pos, -1, true) ?? Selection.near($pos);
}
