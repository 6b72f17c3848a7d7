/*
 * Cuts a document range into its inline leaves, and applies a formatting function to a range. Both
 * work on absolute document positions.
 */
import type { Node } from "prosemirror-model";
import type { Transaction } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import { formatRange } from "../schema/formatRange";

/** An inline node, or the part of a text that lies in the range asked for. */
export type InlineStretch = Readonly<{ node: Node; from: number; to: number }>;

export function inlineStretches(doc: Node, from: number, to: number): InlineStretch[] {
  const stretches: InlineStretch[] = [];
  doc.nodesBetween(from, to, (node, pos) => {
    if (!node.isInline || !node.isLeaf) return;
    // Clips the node to the range: a text from 5 to 15 in the range 8 to 20 gives 8 to 15.
    const stretch = { node, from: Math.max(from, pos), to: Math.min(to, pos + node.nodeSize) };
    // An empty range inside a text still visits that text; its stretch has no length and is
    // dropped.
    if (stretch.from < stretch.to) stretches.push(stretch);
  });
  return stretches;
}

export const textStretches = (doc: Node, from: number, to: number): InlineStretch[] =>
  inlineStretches(doc, from, to).filter(({ node }) => node.isText);

/** Like `formatRange`, and quicker within one paragraph. */
export function formatText(
  tr: Transaction,
  from: number,
  to: number,
  format: (part: Transform, from: number, to: number) => void,
): void {
  const $from = tr.doc.resolve(from);
  // `to` must not pass the end of the paragraph in which `from` lies; otherwise the range is left
  // to `formatRange`.
  if ($from.parent.inlineContent && to <= $from.end()) format(tr, from, to);
  else formatRange(tr, from, to, format);
}
