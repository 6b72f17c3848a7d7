import type { Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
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

/** The places of the rows in the range, and of the paragraphs whose ends lie there, but for those that can't go. */
export function findEnds(doc: Node, from: number, to: number): number[] {
  const places: number[] = [];
  doc.nodesBetween(from, to, (node, pos, parent, index) => {
    // A cell always has a last paragraph.
    const canGo = parent === doc || index < (parent?.childCount ?? 0) - 1;
    const isEndInside = pos + node.nodeSize <= to;
    if (node.type.name === "paragraph" && isEndInside && canGo) places.push(pos);
    if (node.type.name === "tableRow" && isEndInside && pos >= from) places.push(pos);
    return !node.isTextblock;
  });
  return places;
}

/** Like `changeText`, and quicker within one paragraph. */
export function changeRange(
  tr: Transaction,
  from: number,
  to: number,
  change: (part: Transform, from: number, to: number) => void,
): void {
  const $from = tr.doc.resolve(from);
  const isInParagraph = $from.parent.inlineContent && to <= $from.end();
  if (isInParagraph && !isLongParagraph($from.parent)) change(tr, from, to);
  else changeText(tr, from, to, change);
}
