/*
 * Calls `format` directly when the range lies within one node of inline content, its very end
 * included, and leaves other ranges to `formatRange`.
 */
import type { Transaction } from "prosemirror-state";
import type { Transform } from "prosemirror-transform";
import { formatRange } from "../schema/formatRange";

/** Like `formatRange`, and quicker within one paragraph. */
export function formatText(
  tr: Transaction,
  from: number,
  to: number,
  format: (part: Transform, from: number, to: number) => void,
): void {
  const $from = tr.doc.resolve(from);
  if ($from.parent.inlineContent && to <= $from.end()) format(tr, from, to);
  else formatRange(tr, from, to, format);
}
